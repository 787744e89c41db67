import { reactive } from 'vue'
import { globalNavigator } from '@/core/navigator'

export const DIALOG_STATUS = {
  DIALOG_EXIST: 1,
  DIALOG_SUCCESS: 3,
  DIALOG_CLOSE_SUCCESS: 5,
  DIALOG_HIDDEN: 6,
} as const

export interface DialogOptions {
  /** Markup in the test players' dialog, plain text in the games'. */
  dialog_title?: string
  dialog_content?: string
  dialog_sure?: string
  /** No caption, no cancel button. */
  dialog_cancel?: string
  /** True: no close cross. */
  closeIcon?: boolean
  /** On an open dialog: replace its texts instead of leaving them. */
  cover?: boolean
  /** "needPop": the device's back button also closes the page below. */
  type?: string
}

type Notify = (status: number) => void

interface Call {
  resolve: () => void
  reject: () => void
  notify: Notify
}

/**
 * A question to the pupil that any page can ask. The promise of `show` resolves with the confirm button and
 * rejects with the cancel button; the caller then hides the dialog. `notify` hears of an open dialog and of
 * the close cross.
 */
function promiseDialog() {
  let call: Call | undefined
  let onBack: string | undefined
  const state = reactive({ visible: false, texts: {} as DialogOptions })

  return {
    state,

    show(options: DialogOptions, notify: Notify = () => {}) {
      const { cover, type, ...texts } = options
      onBack = type
      const answer = new Promise<void>((resolve, reject) => {
        call = { resolve, reject, notify }
      })
      if (!state.visible) Object.assign(state, { texts, visible: true })
      else if (cover) state.texts = { ...texts, dialog_title: state.texts.dialog_title }
      else queueMicrotask(() => notify(DIALOG_STATUS.DIALOG_EXIST))
      return answer
    },

    async hide() {
      if (!state.visible) return DIALOG_STATUS.DIALOG_HIDDEN
      state.visible = false
      return DIALOG_STATUS.DIALOG_SUCCESS
    },

    clickBtnSure: () => call?.resolve(),
    clickBtnCancel: () => call?.reject(),

    clickBtnClose() {
      state.visible = false
      call?.notify(DIALOG_STATUS.DIALOG_CLOSE_SUCCESS)
    },

    pressBack() {
      state.visible = false
      if (onBack === 'needPop') globalNavigator.popPage()
    },
  }
}

export type PromiseDialog = ReturnType<typeof promiseDialog>

/** Asks in the test players and their reports. */
export const templateDialog = promiseDialog()
/** Asks in the self-study games. */
export const selfStudyDialog = promiseDialog()
