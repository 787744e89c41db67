import { reactive, watch } from 'vue'
import { pageNotices } from '@/common-components/dialogs/pageNotices'
import { contactCustomer } from '@/core/customerService'
import type { Failure } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { showToast } from '@/core/notices'
import { usePage } from '@/core/page'
import { backToLogin } from '@/core/pupil'
import { isTooOften, type OwnWords, secondsLeft, sendFailureText } from '../sendCode'
import { SMS, verifyTelephoneService } from '../verifyTelephoneService'

const WAIT = 59

/** Step 2 of the registration: the phone gets a code, and the fourth digit sends it off. */
export function verifyMessageCodeController() {
  const page = usePage<{ telephone: string; refreshCode: () => void }>()
  const { telephone, refreshCode } = page.data
  const notices = pageNotices(page)
  /** A code may be typed before the server has said that it was sent. */
  const whileHere = <T>(answer: Promise<T>) => page.latest()(answer)
  const { left, start } = secondsLeft(page)

  const events = reactive({
    notices,
    telephone,
    second: left,
    code: '',
    /** True while a code is on trial: what is typed meanwhile doesn't count. */
    isCheckCode: false,
    sending: false,

    async resend() {
      if (await send(data => data?.devMsg)) start(WAIT)
    },

    contactCustomer() {
      start(0)
      contactCustomer()
    },

    backPage() {
      notices.ask('返回后注册将中断，是否确认返回？', [{ label: '否' }, { label: '是', press: startAnew }])
    },
  })

  async function send(own?: OwnWords) {
    if (events.sending) return false
    events.sending = true
    try {
      await whileHere(verifyTelephoneService.sendMessage(telephone, SMS.registration))
      return true
    } catch (failure) {
      const text = sendFailureText(failure, own)
      if (isTooOften(failure)) showToast(text)
      else offerHelp(text)
      return false
    } finally {
      events.sending = false
    }
  }

  function startAnew() {
    page.close()
    refreshCode()
  }

  function offerHelp(text: string) {
    notices.ask(text, [
      { label: '联系客服', press: events.contactCustomer },
      { label: '返回', press: page.close },
    ])
  }

  async function check() {
    events.isCheckCode = true
    try {
      await whileHere(verifyTelephoneService.verifyMessageCode(telephone, events.code))
      await globalNavigator.pushPage('pages/registSteps/setPassword', { data: { cellNumber: telephone } })
      unlock()
    } catch (failure) {
      refused(failure as Failure<{ code?: string; user?: string }>)
    }
    events.code = ''
  }

  function unlock() {
    events.isCheckCode = false
  }

  function refused({ status, data: { code, user } = {} }: Failure<{ code?: string; user?: string }>) {
    if (code === 'CODE_IS_WRONG') return notices.flash('验证码无效', 'warning', unlock)
    unlock()
    // Whoever has no network has been told, and types the code once more.
    if (status === -1) return
    if (code !== 'ALREADY_BIND_A_USER') return offerHelp('哎呀，出错了，数据未同步，请联系客服')
    notices.ask(`此手机号已注册，注册的账号姓名为【${user}】，请确认是否是自己账号`, [
      { label: '否，换号码', press: page.close },
      { label: '是，去登录', press: backToLogin },
    ])
  }

  watch(
    () => events.code,
    code => {
      if (code.length === 4) check()
    },
  )
  start(WAIT)
  send()
  return events
}
