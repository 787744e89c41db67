import { computed, reactive, watch } from 'vue'
import { ask } from '@/common-components/dialogs/asking'
import type { Failure } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { isPhoneNumber } from '@/core/util'
import { verifyTelephoneService } from '../verifyTelephoneService'
import { briefNote } from './briefNote'

const WRONG_NUMBER = '手机号有误，请输入正确11位手机号'
const PICTURES_A_DAY = 10

/** Step 1 of the registration: a phone number, the letters of a picture, the agreements. */
export function verifyTelephoneController() {
  const page = usePage()
  const newestPicture = page.latest()
  const whileHere = page.latest()
  const { note, flash } = briefNote(page)

  const events = reactive({
    note,
    phone: '',
    telTip: '',
    code: '',
    codeImgUrl: '',
    isPictureComing: false,
    agreeProtocol: false,
    busy: false,
    /** True while something is missing. */
    isIncomplete: computed((): boolean => {
      const { phone, code, codeImgUrl, agreeProtocol } = events
      return !isPhoneNumber(phone) || code.length !== 4 || !codeImgUrl || !agreeProtocol
    }),

    checkPhone() {
      if (events.phone && !isPhoneNumber(events.phone)) events.telTip = WRONG_NUMBER
    },

    async refreshCode() {
      const number = events.phone
      const isMeant = () => number === events.phone
      events.isPictureComing = true
      try {
        const { data } = await newestPicture(verifyTelephoneService.getCodeImgResourceId(number))
        if (isMeant()) {
          events.codeImgUrl = `data:image/png;base64,${data.image}`
          tellPicturesLeft(PICTURES_A_DAY - data.count)
        }
      } catch (failure) {
        if (isMeant()) refused(failure as Failure<{ returnMsg?: string }>)
      }
      events.isPictureComing = false
    },

    async nextStep() {
      if (events.isIncomplete || events.busy) return
      events.busy = true
      const { phone: telephone, code, refreshCode } = events
      try {
        await whileHere(verifyTelephoneService.verifyTelephone({ mobilePhoneNo: telephone, code }))
        const data = { telephone, refreshCode }
        if (await globalNavigator.pushPage('pages/registSteps/verifyMessageCode', { data })) events.code = ''
      } catch (failure) {
        if ((failure as Failure).status !== -1) flash('验证码有误', 'warning')
      }
      events.busy = false
    },

    openProtocol: () => globalNavigator.pushPage('pages/userProtocol'),
    openPrivacy: () => globalNavigator.pushPage('pages/userPrivacyProtection'),
  })

  function tellPicturesLeft(left: number) {
    if (left === 0) ask({ text: '字母验证码今日刷新次数已用尽', yes: '好' })
    else if (left < 3) ask({ text: `字母验证码今日还剩下${left}次刷新机会`, yes: '好' })
  }

  function refused({ data }: Failure<{ returnMsg?: string }>) {
    if (data?.returnMsg !== 'Create_Toomany_Times') return
    events.codeImgUrl = ''
    ask({ text: '您的刷新过于频繁，已被系统禁止刷新，请明日再试~', yes: '好' })
  }

  watch(
    () => events.phone,
    number => {
      events.telTip = number.length === 11 && !isPhoneNumber(number) ? WRONG_NUMBER : ''
      events.codeImgUrl = ''
      events.code = ''
      if (isPhoneNumber(number)) events.refreshCode()
    },
  )
  return events
}
