import { oneAtATime } from './doubleTap'
import { transmit } from './http'
import { askAlert } from './notices'
import { finishWork } from './pupil'

/** Whether the app can be loaded again. The login page of a Wi-Fi does not count. */
async function isThere() {
  const url = new URL('index.html', document.baseURI).href
  const { data } = await transmit({ method: 'GET', url, params: { random: Math.random() } })
  return String(data).includes('id="app"')
}

/**
 * Offers a reload when a script did not load: after a release all have new names, and one that failed in an outage is
 * never requested again by the browser. The pupil's answers are sent first.
 */
export const offerNewStart = oneAtATime(async () => {
  if (!(await isThere())) return
  if (!(await askAlert('页面没有加载完整，重新打开后就能继续', ['稍后', '重新打开']))) return
  if (await finishWork()) location.reload()
})
