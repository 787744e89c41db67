import { findPupil, newPupil, SAMPLE_CLASSES, type SampleClass } from '../samplePupils'
import type { Family } from '../state'
import { holderOf, isCodeOf, PURPOSE } from './codes'

const WRONG_CLASSES_A_DAY = 5

const classOf = (code: string): (SampleClass & { closed?: boolean; full?: boolean }) | undefined =>
  SAMPLE_CLASSES.find(each => each.code === code)

function classRefusal(code: string) {
  const found = classOf(code)
  if (!found) return 'REG000002'
  if (found.closed) return 'REG000003'
  if (found.full) return 'REG000005'
}

/** New accounts, and the classes that pupils join by a teacher's code. */
export const registration: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/register')
  const proved = new Set<string>()
  const wrongClasses = new Map<string, number>()

  api.get('/checkMessageCode', c => {
    const { phoneNumber = '', code = '' } = c.req.query()
    if (!isCodeOf(state, phoneNumber, PURPOSE.registration, code)) {
      return c.json({ code: 'CODE_IS_WRONG' }, 400)
    }
    const holder = holderOf(state, phoneNumber)
    if (holder) return c.json({ code: 'ALREADY_BIND_A_USER', user: holder.user.fullName }, 400)
    proved.add(phoneNumber)
    return c.json({})
  })

  api.get('/getValidateSession', c => {
    const { code = '', cellnumber = '' } = c.req.query()
    const wrong = wrongClasses.get(cellnumber) ?? 0
    if (wrong >= WRONG_CLASSES_A_DAY) return c.json({ code: 'REG000001' }, 400)
    const found = classOf(code)
    if (!found) {
      wrongClasses.set(cellnumber, wrong + 1)
      return c.json({ limit: wrong + 1 })
    }
    const { school, schoolId, grade, className, globalSessionId, city, closed } = found
    const record = {
      schoolName: school,
      grade,
      className,
      code,
      globalSessionId,
      city,
      organization: schoolId,
    }
    return c.json({ allow: !closed, limit: wrong, ...record })
  })

  api.post('/studentRegister', async c => {
    const { password, firstName, gender, cellNumber, date, classCode } = await c.req.json()
    if (!proved.has(cellNumber)) return c.json({ code: '000000', message: '手机号还没有通过验证' }, 400)
    if (findPupil(state.pupils, cellNumber)) {
      return c.json({ code: '000000', message: '此手机号已经注册过账号' }, 400)
    }
    const refusal = classRefusal(classCode)
    if (refusal) return c.json({ code: refusal }, 400)
    const pupil = newPupil(state.pupils, {
      password,
      firstName,
      fullName: firstName,
      gender,
      cellNumber,
      birth: Number(date) * 1000,
    })
    return c.json({ token: state.sessions.open(pupil), userId: pupil.user.userId })
  })

  app.post('/api/cms-infra/v1/sec/enrollInClass', async c => {
    const { sessionCode } = await c.req.json<{ sessionCode: string }>()
    const { classList } = c.get('pupil').user
    const isInside = classList.some(({ code }) => code === sessionCode)
    const refusal = isInside ? 'REG000004' : classRefusal(sessionCode)
    if (refusal) return c.json({ code: refusal }, 400)
    classList.push(classOf(sessionCode) as SampleClass)
    return c.json({})
  })
}
