import { reactive } from 'vue'

interface Alert {
  title: string
  text: string
}

/** What the host page shows above every screen. */
export const notices = reactive({
  alerts: [] as Alert[],
  toast: '',
  loading: false,
})

/** A short notice; several stand in a row and are read one after another. */
export function showAlert(title: string, text: string) {
  notices.alerts.push({ title, text })
}

let toastTimer: ReturnType<typeof setTimeout> | undefined

export function showToast(text: string, milliseconds = 2000) {
  notices.toast = text
  clearTimeout(toastTimer)
  toastTimer = setTimeout(() => {
    notices.toast = ''
  }, milliseconds)
}

/** The full-screen overlay of long requests. */
export const loadingModal = {
  get visible() {
    return notices.loading
  },
  show() {
    notices.loading = true
  },
  hide() {
    notices.loading = false
  },
}
