import { reactive, watch } from 'vue'
import { ask } from '@/common-components/dialogs/asking'
import { contactCustomer } from '@/core/customerService'
import type { Failure } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { showToast } from '@/core/notices'
import { usePage } from '@/core/page'
import { backToLogin } from '@/core/pupil'
import { isTooOften, type OwnWords, secondsLeft, sendFailureText } from '../sendCode'
import { SMS, verifyTelephoneService } from '../verifyTelephoneService'
import { briefNote } from './briefNote'

const WAIT = 59

/** Step 2 of the registration: the phone gets a code, and the fourth digit sends it off. */
export function verifyMessageCodeController() {
  const page = usePage<{ telephone: string; refreshCode: () => void }>()
  const { telephone, refreshCode } = page.data
  const { note, flash } = briefNote(page)
  /** A `latest()` for each request: checking a code must not drop the answer to sending it. */
  const whileHere = <T>(answer: Promise<T>) => page.latest()(answer)
  const { left, start } = secondsLeft(page)

  const events = reactive({
    note,
    telephone,
    second: left,
    code: '',
    /** True while a code is checked: typing changes nothing meanwhile. */
    isCheckCode: false,
    sending: false,

    async resend() {
      if (await send(data => data?.devMsg)) start(WAIT)
    },

    contactCustomer() {
      start(0)
      contactCustomer()
    },

    async backPage() {
      if (await ask({ text: '返回后注册将中断，是否确认返回？', no: '否', yes: '是' })) startAnew()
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
      // A missing network has been reported already: the pupil may try again at once.
      if ((failure as Failure).status === -1) start(0)
      else if (isTooOften(failure)) showToast(text)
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

  async function offerHelp(text: string) {
    const goesBack = await ask({ text, no: '联系客服', yes: '返回' })
    if (goesBack) page.close()
    else if (goesBack === false) events.contactCustomer()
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

  async function refused({ status, data: { code, user } = {} }: Failure<{ code?: string; user?: string }>) {
    if (code === 'CODE_IS_WRONG') return flash('验证码无效', 'warning', unlock)
    unlock()
    // A missing network has been reported already.
    if (status === -1) return
    if (code !== 'ALREADY_BIND_A_USER') return offerHelp('哎呀，出错了，数据未同步，请联系客服')
    const isOwn = await ask({
      text: `此手机号已注册，注册的账号姓名为【${user}】，请确认是否是自己账号`,
      no: '否，换号码',
      yes: '是，去登录',
    })
    if (isOwn) backToLogin()
    else if (isOwn === false) page.close()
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
