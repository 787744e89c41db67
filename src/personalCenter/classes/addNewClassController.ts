import { reactive } from 'vue'
import {
  classCodeService,
  type FoundClass,
  findClass,
  offerClass,
  problemOf,
  refusalCode,
} from '@/common-components/classCode'
import { ask } from '@/common-components/dialogs/asking'
import { root, type User } from '@/core/appState'
import { broadcast } from '@/core/broadcast'
import { usePage } from '@/core/page'
import { makeDefault } from './defaultClass'

/** Lets a pupil join a class by the code that its teacher hands out. */
export function addNewClassController() {
  const page = usePage()
  const whileHere = page.latest()
  const { cellNumber, userId } = root.user as User

  const events = reactive({
    newClassCode: '',
    isBusy: false,

    async addNewClass() {
      if (!events.newClassCode || events.isBusy) return
      events.isBusy = true
      const search = await whileHere(findClass(events.newClassCode, cellNumber))
      events.isBusy = false
      const found = await offerClass(search)
      if (found) await join(found)
      else if (search.isOver) page.close()
    },
  })

  async function join(found: FoundClass) {
    events.isBusy = true
    try {
      await classCodeService.joinNewClass({ sessionCode: events.newClassCode, userId })
      welcome(found)
    } catch (failure) {
      // The pupil is in the class already, but the answer to an earlier try was lost: home has to load it.
      if (refusalCode(failure) === 'REG000004') broadcast('refresh_user_auth')
      const problem = problemOf(failure)
      if (problem) ask({ text: problem, yes: '好' })
    }
    events.isBusy = false
  }

  async function welcome(found: FoundClass) {
    const classes = root.user?.classList ?? []
    if (root.user) root.user.classList = [...classes, found]
    // Home loads the complete record of the class.
    broadcast('refresh_user_auth')
    if (!classes.length) {
      setDefault(found)
      await ask({ text: '加入班级成功！', yes: '好' })
    } else {
      const text = '新班级加入成功，请确认是否将新加入的班级设置为排行榜默认班级'
      if (await ask({ text, no: '否', yes: '是' })) setDefault(found)
    }
    page.close()
  }

  async function setDefault(found: FoundClass) {
    if (await makeDefault(found)) broadcast('refresh_user_auth')
  }

  return events
}
