import { type DialogOptions, selfStudyDialog } from '@/common-components/dialogs/promiseDialogs'

/** Tells whether the pupil confirmed. Only the buttons answer: this dialog has no cross. */
export const ask = (question: DialogOptions) => selfStudyDialog.ask({ closeIcon: true, ...question })

/** Says why something can't be done now. */
export const explain = (dialog_content: string, dialog_title = '') =>
  ask({ dialog_title, dialog_content, dialog_sure: '知道了' })

export const askToLeave = () =>
  ask({
    dialog_content: '确定退出吗？<br> 退出后将保留本关进度',
    dialog_sure: '确定',
    dialog_cancel: '取消',
  })
