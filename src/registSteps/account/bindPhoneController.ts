/*
 * Collects a phone number and the four-character code sent to it, and has the server either bind
 * the number or put it in place of the former one. `nextStep` checks the input and runs `bind`,
 * which posts through `send` and then brings the remembered login and the local user record into
 * line. `channel` selects the request, the refusal texts and the page that follows. Success ends
 * in `goOn`, failure in `refuse`.
 */
import { computed, reactive, watch } from 'vue'
import { root } from '@/core/appState'
import { oneAtATime } from '@/core/doubleTap'
import type { Failure } from '@/core/http'
import { userService } from '@/core/loginService'
import { loadingModal, showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { rememberedLogin, rememberLogin } from '@/core/session'
import { isEmpty } from '@/core/util'
import { doneOnce } from '../doneOnce'
import { type GateData, passGate } from '../gate/gate'
import { codeButton, phoneProblem } from '../sendCode'
import { SMS } from '../verifyTelephoneService'
import { bindPhoneService } from './accountServices'

interface BindPhoneData extends Partial<GateData> {
  /** Opened after the login, in the settings of a pupil with a number, or of one without. */
  channel: 'personalInfoPage' | 'modifyPhonePage' | ''
}

/**
 * Keys are the `message` values of the server's refusal; `other` serves every message without an
 * entry.
 */
const BINDING = {
  ALREADY_BIND_A_USER: '此手机号已经绑定过用户',
  INVALID_CODE_OR_CODE_EXPIRED: '验证码无效或者已失效',
  other: '服务器连接错误',
}
const CHANGE = {
  ALREADY_BIND_A_USER: '手机号已经绑定过用户',
  INVALID_CODE_OR_CODE_EXPIRED_FOR_BIND: '手机号的验证码无效或者过期',
  other: '服务器错误,请联系客服',
}

/** Binds a phone number to the account, or replaces the old one. */
export function bindPhoneController() {
  const page = usePage<BindPhoneData>()
  const { channel, oldPassword, user } = page.data
  const isChange = channel === 'modifyPhonePage'
  const button = codeButton(page, SMS.binding)

  const events = reactive({
    button,
    tel: '',
    code: '',
    /** The server has refused this input; nothing is sent again before it changes. */
    refused: false,
    isIncomplete: computed((): boolean => events.refused || isEmpty(events.tel) || events.code.length !== 4),

    sendcode() {
      const problem = phoneProblem(events.tel)
      if (problem) showAlert('提示', problem)
      else button.send(events.tel)
    },

    nextStep: oneAtATime(async () => {
      // Covers `refused` too, so a rejected change cannot be repeated until `tel` or `code` is
      // edited.
      if (events.isIncomplete) return
      const problem = phoneProblem(events.tel)
      if (problem) return showAlert('提示', problem)
      try {
        await loadingModal.during(bind())
        showAlert('提示', '手机号绑定成功')
        goOn()
      } catch (failure) {
        refuse(failure as Failure<{ message?: string }>)
      }
    }),
  })

  // On the way from login to home `root.user` is null, so the user handed on by the page before
  // has to serve.
  const record = root.user ?? user
  const former = record?.cellNumber ?? ''

  // After a lost answer the second function compares the number on the server with the typed one.
  // A match gives true and nothing is posted again; `|| null` turns a mismatch into the null that
  // `doneOnce` reads as "not done".
  const send = doneOnce<unknown>(
    () => {
      const { tel, code } = events
      if (!isChange) return bindPhoneService.bindPhone({ cellNumber: tel, code })
      return bindPhoneService.unbindAndBindPhone({
        oldCellNumber: former,
        newCellNumber: tel,
        newCellCode: code,
      })
    },
    async () => (await userService.getUser()).data.cellNumber === events.tel || null,
  )

  async function bind() {
    // Has to come first: when it throws, the remembered login and the record keep the former
    // number.
    await send()
    if (isChange) await renameLogin(former, events.tel)
    if (record) record.cellNumber = events.tel
  }

  function refuse({ status, data }: Failure<{ message?: string }>) {
    // No answer came, which is not a refusal: the input stays as it is for another try.
    if (status === -1) return
    const texts: Record<string, string> = isChange ? CHANGE : BINDING
    showAlert('提示', texts[data?.message ?? ''] ?? texts.other)
    // A change keeps the typed input but locks it; a first binding drops only the code and frees
    // the button for a new one.
    if (isChange) events.refused = true
    else {
      events.code = ''
      button.ready()
    }
  }

  function goOn() {
    if (channel !== 'personalInfoPage') page.close()
    else if (!user?.changePasswordOnLogon) passGate(user)
    else page.replaceBy('pages/personalCenter/reModifyPwd', { data: { oldPassword, user } })
  }

  watch(
    () => [events.tel, events.code],
    () => {
      events.refused = false
    },
  )
  return events
}

/** Also changes the remembered login: signing in with the old number again and again would lock the account. */
async function renameLogin(former: string, now: string) {
  const { username, password } = await rememberedLogin()
  // A pupil who signs in with some other name keeps that name.
  if (username === former) await rememberLogin(now, password)
}
