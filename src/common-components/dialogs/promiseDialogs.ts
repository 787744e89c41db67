import { computed, reactive, shallowRef } from 'vue'
import { globalNavigator, type Page } from '@/core/navigator'

export const DIALOG_STATUS = {
  DIALOG_EXIST: 1,
  DIALOG_SUCCESS: 3,
  DIALOG_CLOSE_SUCCESS: 5,
  DIALOG_HIDDEN: 6,
} as const

export interface DialogOptions {
  /** Markup is drawn, as far as it is harmless. */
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
  const asked = shallowRef<{ by: Page | undefined }>()
  const state = reactive({
    /** A question waits while another page covers the one that asked, and goes with it. */
    visible: computed(() => asked.value !== undefined && asked.value.by === globalNavigator.topPage),
    texts: {} as DialogOptions,
  })

  function close() {
    call = asked.value = undefined
  }

  const dialog = {
    state,

    /**
     * Tells whether the pupil confirmed; by then the question has gone. The close cross answers nothing, only
     * `notify` hears of it.
     */
    async ask(question: DialogOptions, notify?: Notify) {
      const isConfirmed = await dialog.show(question, notify).then(
        () => true,
        () => false,
      )
      await dialog.hide()
      return isConfirmed
    },

    show(options: DialogOptions, notify: Notify = () => {}) {
      const { cover, type, ...texts } = options
      onBack = type
      const answer = new Promise<void>((resolve, reject) => {
        call = { resolve, reject, notify }
      })
      if (!state.visible) {
        state.texts = texts
        asked.value = { by: globalNavigator.topPage }
      } else if (cover) state.texts = { ...texts, dialog_title: state.texts.dialog_title }
      else queueMicrotask(() => notify(DIALOG_STATUS.DIALOG_EXIST))
      return answer
    },

    async hide() {
      const wasVisible = state.visible
      close()
      return wasVisible ? DIALOG_STATUS.DIALOG_SUCCESS : DIALOG_STATUS.DIALOG_HIDDEN
    },

    clickBtnSure: () => call?.resolve(),
    clickBtnCancel: () => call?.reject(),

    clickBtnClose() {
      const { notify } = call ?? {}
      close()
      notify?.(DIALOG_STATUS.DIALOG_CLOSE_SUCCESS)
    },

    pressBack() {
      close()
      if (onBack === 'needPop') globalNavigator.popPage()
    },
  }
  return dialog
}

export type PromiseDialog = ReturnType<typeof promiseDialog>

/** Asks in the test players and their reports. */
export const templateDialog = promiseDialog()
/** Asks in the self-study games. */
export const selfStudyDialog = promiseDialog()
