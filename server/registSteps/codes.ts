import type { Family, State } from '../state'
import { codePicture, randomLetters } from './codePicture'

/** What a text message is for. */
export const PURPOSE = { registration: 1, reset: 2, binding: 3 }

const PICTURES_A_DAY = 10
const MESSAGES_A_MINUTE = 3

/** Whether the phone was sent this code for this purpose. */
export function isCodeOf({ codes }: State, phone: string, purpose: number, code: string) {
  const sent = codes.get(phone)
  return sent?.purpose === purpose && sent.message === code
}

export const holderOf = ({ pupils }: State, phone: string) =>
  pupils.find(({ user }) => user.cellNumber === phone)

/** Codes in pictures and text messages. They are printed, since no real message is sent. */
export const codes: Family = (app, state) => {
  const api = app.basePath('/api/cms-infra/v1')
  const pictures = new Map<string, number>()
  const messages = new Map<string, number[]>()

  function keep(phone: string, change: { picture?: string; message?: string; purpose?: number }) {
    state.codes.set(phone, { ...state.codes.get(phone), ...change })
  }

  api.get('/register/graphicCode', c => {
    const phone = c.req.query('phoneNumber') ?? ''
    const count = (pictures.get(phone) ?? 0) + 1
    if (count > PICTURES_A_DAY) return c.json({ returnMsg: 'Create_Toomany_Times' }, 400)
    pictures.set(phone, count)
    const picture = randomLetters()
    keep(phone, { picture })
    console.log(`Picture code for ${phone}: ${picture}`)
    return c.json({ image: codePicture(picture), count })
  })

  api.post('/register/checkGraphicCode', async c => {
    const { mobilePhoneNo = '', code = '' } = await c.req.json<Record<string, string>>()
    const isRight = state.codes.get(mobilePhoneNo)?.picture === code.toUpperCase()
    return isRight ? c.json({}) : c.json({ code: 'CODE_IS_WRONG' }, 400)
  })

  api.get('/sendMessage', c => {
    const phone = c.req.query('phoneNumber') ?? ''
    const purpose = Number(c.req.query('ubUserSMSConfigId'))
    if (!/^1[3-9]\d{9}$/.test(phone)) return c.json({ code: '非法手机号' }, 400)
    if (purpose === PURPOSE.reset && !holderOf(state, phone)) {
      return c.json({ code: 'NO_SUCH_USER', message: '此手机号没有绑定账号' }, 400)
    }
    const recent = (messages.get(phone) ?? []).filter(time => Date.now() - time < 60_000)
    if (recent.length >= MESSAGES_A_MINUTE) return c.json({ code: '业务限流', devMsg: '业务限流' }, 400)
    messages.set(phone, [...recent, Date.now()])
    const message = String(Math.floor(Math.random() * 10_000)).padStart(4, '0')
    keep(phone, { message, purpose })
    console.log(`Text message to ${phone}: ${message}`)
    return c.json({})
  })
}
