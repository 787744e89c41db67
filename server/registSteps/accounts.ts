import type { Context } from 'hono'
import type { Pupil } from '../samplePupils'
import type { Family } from '../state'
import { holderOf, isCodeOf, PURPOSE } from './codes'

const passwordProblem = (password: string) =>
  /^(?=.*\d)(?=.*[a-z]).{8,20}$/i.test(password) ? null : { code: '0140003', usrMessage: '新密码不符合规范' }

/** What pupils change of their own accounts: phone number, password, picture, default class. */
export const accounts: Family = (app, state) => {
  const phones = app.basePath('/api/app-student/v2/sec')
  const profile = app.basePath('/api/user-profile/v1')
  const pictures = new Map<string, File>()

  function bind(pupil: Pupil, phone: string, code: string, wrongCode: string) {
    if (!isCodeOf(state, phone, PURPOSE.binding, code)) return { message: wrongCode }
    if (holderOf(state, phone)) return { message: 'ALREADY_BIND_A_USER' }
    pupil.user.cellNumber = phone
  }

  phones.post('/bindPhone', async c => {
    const { cellNumber, code } = await c.req.json()
    const refusal = bind(c.get('pupil'), cellNumber, code, 'INVALID_CODE_OR_CODE_EXPIRED')
    return refusal ? c.json(refusal, 400) : c.json({})
  })

  phones.post('/unbindAndBindPhone', async c => {
    const { newCellNumber, newCellCode } = await c.req.json()
    const refusal = bind(c.get('pupil'), newCellNumber, newCellCode, 'INVALID_CODE_OR_CODE_EXPIRED_FOR_BIND')
    return refusal ? c.json(refusal, 400) : c.json({})
  })

  async function changePassword(c: Context) {
    const { newPwd, oldPwd } = await c.req.json()
    const pupil = c.get('pupil')
    if (pupil.password !== oldPwd) return c.json({ code: '0140001', usrMessage: '原密码不正确' }, 400)
    const problem = passwordProblem(newPwd)
    if (problem) return c.json(problem, 400)
    pupil.password = newPwd
    pupil.user.changePasswordOnLogon = false
    return c.json(state.sessions.open(pupil))
  }
  profile.put('/sec/passwordsStudent', changePassword)
  phones.post('/changePasswordDirectly', changePassword)

  profile.put('/passwords/forgotStudent', async c => {
    const { cellNumber, code, newPwd } = await c.req.json()
    const pupil = holderOf(state, cellNumber)
    if (!pupil || !isCodeOf(state, cellNumber, PURPOSE.reset, code)) {
      return c.json({ code: '0140002', usrMessage: '验证码无效或者已失效' }, 400)
    }
    const problem = passwordProblem(newPwd)
    if (problem) return c.json(problem, 400)
    pupil.password = newPwd
    return c.json({})
  })

  profile.get('/sec/users/defaultGlobalSessionId', c => c.json(c.get('pupil').defaultClass ?? {}))

  profile.post('/sec/users/defaultGlobalSessionId', async c => {
    c.get('pupil').defaultClass = await c.req.json()
    return c.json({})
  })

  app.post('/api/zcommon/v1/sec/resources/image', async c => {
    const { file } = await c.req.parseBody()
    if (!(file instanceof File)) return c.json({ message: 'There is no file.' }, 400)
    const id = `head-${pictures.size + 1}`
    pictures.set(id, file)
    c.get('pupil').user.profileImagePath = `/resources/image/${id}`
    return c.json({ id })
  })

  app.get('/api/zcommon/v1/sec/resources/image/:id', async c => {
    const file = pictures.get(c.req.param('id'))
    return file ? c.body(await file.arrayBuffer(), 200, { 'Content-Type': file.type }) : c.notFound()
  })
}
