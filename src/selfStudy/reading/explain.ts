import { selfStudyDialog } from '@/common-components/promiseDialogs'

/** Tells why something is closed. The text may hold markup. */
export function explain(dialog_content: string, dialog_title?: string) {
  selfStudyDialog
    .show({ dialog_title, dialog_content, dialog_sure: '知道了', closeIcon: true })
    .then(selfStudyDialog.hide)
}
