import { computed, reactive, watch } from 'vue'
import { contactCustomer } from '@/core/customerService'
import { oneAtATime } from '@/core/doubleTap'
import type { Failure } from '@/core/http'
import { loginService } from '@/core/loginService'
import { loadingModal, showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { backToLogin } from '@/core/pupil'
import { dropData } from '@/core/usage'
import { isEmpty, isPhoneNumber } from '@/core/util'
import { credentials } from '@/platform/credentials'
import { doneOnce } from '../doneOnce'
import { obeysPasswordRule } from '../passwordRule'
import { codeButton, phoneProblem } from '../sendCode'
import { SMS } from '../verifyTelephoneService'
import { modifyPwdService, passwordRefusal } from './accountServices'

const EMPTY = { tel: '', code: '', password: '' }

/** Sets a new password for whoever can read the messages of the bound phone. */
export function forgetPasswordController() {
  const page = usePage()
  const button = codeButton(page, SMS.reset, data => data?.message || data?.devMsg)

  const events = reactive({
    ...EMPTY,
    button,
    /** The server has refused this input; nothing is sent again before it changes. */
    refused: false,
    isIncomplete: computed((): boolean => {
      const { tel, code, password, refused } = events
      return refused || isEmpty(tel) || isEmpty(code) || !obeysPasswordRule(password)
    }),
    toHelp: contactCustomer,

    sendcode() {
      if (isEmpty(events.tel)) showAlert('提示', '请输入手机号')
      else if (!isPhoneNumber(events.tel)) showAlert('提示', '无效的手机号码')
      else button.send(events.tel)
    },

    nextStep: oneAtATime(async () => {
      if (events.isIncomplete) return
      const problem = phoneProblem(events.tel)
      if (problem) return showAlert('提示', problem)
      try {
        await loadingModal.during(reset())
        await signInAnew()
      } catch (failure) {
        refuse(failure as Failure)
      }
    }),
  })

  /** The server takes each code only once. */
  const reset = doneOnce<unknown>(
    () => {
      const { tel, code, password } = events
      return modifyPwdService.forgetPwd({ cellNumber: tel, code, newPwd: password })
    },
    () => loginService.tokenOf(events.tel, events.password),
  )

  /** Forgets the old password: signing in with it again and again would lock the account. */
  async function signInAnew() {
    await credentials.forget()
    showAlert('提示', '新密码修改成功，请用新密码进行登录')
    backToLogin()
  }

  function refuse(failure: Failure) {
    // A missing network has been reported already.
    if (failure.status === -1) return
    const text = passwordRefusal(failure)
    showAlert('提示', text ?? '密码修改失败')
    if (text) events.refused = true
    else {
      Object.assign(events, EMPTY)
      button.ready()
    }
  }

  watch(
    () => [events.tel, events.code, events.password],
    () => {
      events.refused = false
    },
  )
  dropData.action = 'LOGIN'
  return events
}
