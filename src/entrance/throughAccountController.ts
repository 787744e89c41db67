import { reactive } from 'vue'
import { root, type User } from '@/core/appState'
import type { Failure } from '@/core/http'
import { type FoundStudent, userService } from '@/core/loginService'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { belongTo } from '@/core/ownKeys'
import { usePage } from '@/core/page'
import { finishWork } from '@/core/pupil'
import { storeToken, type TokenRecord } from '@/core/session'
import { dropData } from '@/core/usage'
import { isEmpty } from '@/core/util'

/** The token for another pupil's account can't be renewed, but only complete token records are restored. */
const NO_REFRESH_TOKEN = 'none'

/** Finds a pupil and enters the app with that pupil's data. */
export function throughAccountController() {
  const page = usePage()
  const newestSearch = page.latest()
  const whileHere = page.latest()
  let entering = false

  const events = reactive({
    inputStudentName: '',
    studentData: [] as FoundStudent[],
    selectStudentItem: null as FoundStudent | null,
    isSelectOption: false,
    inputChange,
    selectStudent,
    sureEnter,
  })

  async function inputChange() {
    events.isSelectOption = false
    events.selectStudentItem = null
    try {
      events.studentData = await newestSearch(search(events.inputStudentName))
    } catch (failure) {
      tellFailure(failure, '网络缓慢')
    }
  }

  function selectStudent(student: FoundStudent) {
    events.selectStudentItem = student
    events.isSelectOption = true
    events.inputStudentName = `${student.firstName}(${student.userName})`
  }

  async function sureEnter() {
    const student = events.selectStudentItem
    if (!student || entering) return
    entering = true
    const { userId, userName } = student
    try {
      const { data } = await whileHere(userService.getThroughAccess({ userId, username: userName }))
      await enter({ ...data, refresh_token: NO_REFRESH_TOKEN }, userName)
    } catch (failure) {
      tellFailure(failure, refusalText(failure as Failure<{ code?: string; message?: string }>))
    }
    entering = false
  }

  async function enter(token: TokenRecord, username: string) {
    const answer = await whileHere(userService.getUserOf(token)).catch((failure: Failure) => failure)
    if (answer.status !== 200 || !answer.data) return tellFailure(answer, '获取用户信息失败')
    if (!(await finishWork())) return

    const user = answer.data as User
    storeToken(token, sessionStorage)
    belongTo(user)
    sessionStorage.setItem('username', username)
    Object.assign(dropData, { userid: user.ubuserId, username: user.username })
    root.user = user
    await globalNavigator.resetToPage('pages/home')
  }

  return events
}

async function search(queryKey: string) {
  if (isEmpty(queryKey)) return []
  return (await userService.getThroughStudent({ endPoint: 'STUDENT_APP', queryKey })).data
}

function refusalText({ status, data }: Failure<{ code?: string; message?: string }>) {
  if (data?.code === '000000') return data.message ?? ''
  return status ? '只能穿透到学生账号' : '穿透失败'
}
