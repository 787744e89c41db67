import { textsOf } from './judge'
import type { Device, Stage } from './stage'

/** What the pupil reads when a photograph or a recording has failed. */
const FAILURES =
  /照片没有上传成功|网络异常,请重试|没有得到评分|错误码|用户未作答|现在退出可能会丢失|听写的照片没有提交成功/

/** What the pupil reads on the devices, and what that means for the answers that have not arrived. */
export function reading(stage: Stage, isReopened: boolean) {
  const { world, judge, say } = stage
  /** The alerts that the pupil has seen. */
  const alerts: string[] = []
  /** Photographs and recordings, which take a while before they are answers. */
  const slow = new Set<string>()
  const isSlow = (name: string) => slow.has(name)
  /** Photographs of whose failure the pupil has not heard. */
  const untold = new Set<string>()

  function hearOfFailure(index: number, text = '') {
    if (!FAILURES.test(text)) return
    untold.clear()
    stage.devices[index].untoldSince = Number.POSITIVE_INFINITY
    judge.excuse(index, 'told', isSlow)
  }

  /** The device keeps refused answers for the next visit, but not those that a changed test has at other places. */
  function hearOfRefusal(device: Device) {
    Object.assign(device, { isRefused: false, told: device.refused, waitsForVisit: true })
    if (!isReopened || stage.isChanged) judge.excuse(device.index, 'told')
  }

  /** Reads what the app says. */
  function listen(device: Device) {
    const { app, index } = device
    const texts =
      app?.notices.alerts.splice(0).map(({ text, answered }) => {
        answered?.(true)
        return text
      }) ?? []
    if (texts.length) device.touchedAt = world.now
    for (const toast of app?.toasts.splice(0) ?? []) {
      say(`shows "${toast}"`, index)
      // The pupil sees which answers have been replaced.
      const shown = app?.test && textsOf(app.test.submitData)
      if (/另一台设备上/.test(toast) && shown)
        judge.excuse(index, 'told', (name, text) => Boolean(shown[name]) && shown[name] !== text)
    }
    alerts.push(...texts.filter(text => !FAILURES.test(text)))
    const asked = app?.question.value?.text
    for (const text of asked ? [...texts, asked] : texts) {
      say(`says "${text}"`, index)
      hearOfFailure(index, text)
      if (/提交失败|作业已提交|没有交上去|没有权限/.test(text)) hearOfRefusal(device)
    }
  }

  return { alerts, slow, isSlow, untold, listen, hearOfFailure, hearOfRefusal }
}
