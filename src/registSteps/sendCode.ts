import { reactive, ref } from 'vue'
import type { Failure } from '@/core/http'
import { tellFailure } from '@/core/notices'
import type { PageLife } from '@/core/page'
import { isEmpty, isPhoneNumber } from '@/core/util'
import { verifyTelephoneService } from './verifyTelephoneService'

type Refusal = Failure<{ code?: string; message?: string; devMsg?: string }>

const REFUSALS: Record<string, string> = {
  ALREADY_BIND_A_USER: '此手机号已经绑定过用户',
  INVALID_CODE_OR_CODE_EXPIRED: '验证码无效或者已失效',
  业务限流: '验证码发得太频繁，请稍后再试',
}

/** Too many messages were sent, but the code of an earlier one may still work. */
export const isTooOften = (failure: unknown) => (failure as Refusal).data?.code === '业务限流'

/** What is wrong with a phone number; nothing when it is valid. */
export function phoneProblem(tel: string) {
  if (isEmpty(tel)) return '请输入电话号码'
  if (!isPhoneNumber(tel)) return '请输入正确的电话号码'
}

/** Picks the server's own text for a refusal that has none here. */
export type OwnWords = (data: Refusal['data']) => string | undefined

/** Why no text message was sent. */
export function sendFailureText(failure: unknown, own: OwnWords = () => undefined) {
  const { status, data } = failure as Refusal
  if (status === 400 && data?.code === '非法手机号') return '非法手机号！'
  return REFUSALS[data?.code ?? ''] || own(data) || '系统错误，请联系客服'
}

/** A countdown by two clocks, since timers stop in the background, and the time of the phone may be changed. */
export function secondsLeft(page: PageLife) {
  const left = ref(0)
  let stop = () => {}

  function start(seconds: number) {
    const begin = [Date.now(), performance.now()]
    left.value = seconds
    stop()
    stop = page.every(1000, () => {
      const passed = Math.max(Date.now() - begin[0], performance.now() - begin[1])
      left.value = Math.max(0, Math.round(seconds - passed / 1000))
      if (!left.value) stop()
    })
  }

  return { left, start }
}

const WAIT = 60

/** The button beside a field for the code: sends one, then rests for a minute. */
export function codeButton(page: PageLife, purpose: number, own?: OwnWords) {
  const { left, start } = secondsLeft(page)
  const newest = page.latest()
  const button = reactive({
    left,
    busy: false,
    ready: () => start(0),
    async send(phoneNumber: string) {
      if (button.busy || button.left) return
      button.busy = true
      try {
        await newest(verifyTelephoneService.sendMessage(phoneNumber, purpose))
        start(WAIT)
      } catch (failure) {
        tellFailure(failure, sendFailureText(failure, own))
      }
      button.busy = false
    },
  })
  return button
}
