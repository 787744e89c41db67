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
  /** The pupil has been told that the network is gone; the next answer ends this. */
  offline: false,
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

/** Each outage brings one alert to close. What else fails meanwhile says so in passing. */
export function tellOutage(text = '网络异常~,操作失败') {
  if (notices.offline) return showToast(text)
  notices.offline = true
  showAlert('提示', text)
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
