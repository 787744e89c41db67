/*
 * Takes the pupil's name, sex, birthday and class code, then creates the account, signs in and
 * joins the class. `nextStep` looks the class up and offers it; once it is accepted, `join` runs
 * `register` and `enrol` in that order. `account` and `isSignedIn` outlast a failed try, so the
 * next one resumes at the step that is missing. `isBusy` guards the whole course against second
 * taps and the back button.
 */
import { computed, reactive, watch } from 'vue'
import {
  classCodeService,
  type FoundClass,
  findClass,
  JOIN_REFUSALS,
  offerClass,
  refusalCode,
} from '@/common-components/classCode'
import { ask } from '@/common-components/dialogs/asking'
import { defaultClassOf, userInformationService } from '@/common-components/userInformationService'
import { contactCustomer } from '@/core/customerService'
import type { Failure } from '@/core/http'
import { loginService, userService } from '@/core/loginService'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { signInAs } from '@/core/pupil'
import { agree } from '@/core/session'
import { isEmpty } from '@/core/util'
import { device } from '@/platform/device'
import { doneOnce } from '../doneOnce'
import { type NewAccount, verifyTelephoneService } from '../verifyTelephoneService'
import { askToLeave } from './askToLeave'
import { briefNote } from './briefNote'

/** Step 4 of the registration: who the pupil is, and the class. It ends at home, signed in. */
export function improvePerInformationController() {
  const page = usePage<{ password: string; cellNumber: string }>()
  const { password, cellNumber } = page.data
  const { note, flash } = briefNote(page)
  const whileHere = page.latest()
  let account: NewAccount | undefined
  /** From then on only the class is missing. */
  let isSignedIn = false

  const events = reactive({
    note,
    classcode: '',
    username: '',
    sexType: '' as 'boy' | 'girl' | '',
    /** Milliseconds; 0 is a valid day. */
    birthday: null as number | null,
    choosesBirthday: false,
    /** True during a request: the form is disabled. */
    isBusy: false,
    isIncomplete: computed((): boolean => {
      const { classcode, username, sexType, birthday } = events
      return [classcode, username, sexType].some(isEmpty) || birthday === null
    }),

    chooseBirthday(birthday: number) {
      events.birthday = birthday
      events.choosesBirthday = false
    },

    async nextStep() {
      if (events.isIncomplete || events.isBusy) return
      events.isBusy = true
      const search = await whileHere(findClass(events.classcode, cellNumber))
      // Released before the class is offered; `join` takes the flag again once the pupil has
      // accepted.
      events.isBusy = false
      const found = await offerClass(search)
      if (found) join(found)
    },

    backPage() {
      if (events.isBusy) return
      if (isSignedIn) goHome()
      else askToLeave()
    },
  })

  async function join(found: FoundClass) {
    if (events.isBusy) return
    events.isBusy = true
    // `enrol` needs the `userId` that `register` has stored, and is skipped when that fails.
    if ((await register()) && (await enrol())) {
      // The registration counts as complete even if the default class cannot be saved.
      userInformationService.setDefaultClass(defaultClassOf(found)).catch(() => {})
      // After success `isBusy` stays true while the note is shown, so nothing can be sent before
      // home opens.
      flash('注册成功', 'success', goHome)
    } else events.isBusy = false
  }

  const newAccount = doneOnce(makeAccount, findAccount)

  async function register() {
    try {
      // Skips the request when an earlier try has already made the account and only signing in or
      // the class was missing.
      account ??= await newAccount()
    } catch (failure) {
      // A status of -1 is a lost answer, not a refusal, so no refusal text is shown for it.
      if ((failure as Failure).status !== -1) ask({ text: refusalText(failure), yes: '好' })
      return false
    }
    // The first step asked for the same agreements as the login page does.
    agree()
    isSignedIn ||= await signInAs(account.token, null, { username: cellNumber, password })
    return isSignedIn
  }

  async function makeAccount() {
    const { classcode, username, sexType, birthday } = events
    // The birthday goes out in whole seconds as a string: 1494028800000 ms becomes "1494028800".
    // `nextStep` has already refused a null birthday.
    const { data } = await verifyTelephoneService.registStudent({
      password,
      cellNumber,
      firstName: username.trim(),
      gender: sexType === 'girl' ? 2 : 1,
      date: String(Math.floor((birthday ?? 0) / 1000)),
      classCode: classcode,
    })
    return data
  }

  async function findAccount() {
    // A token for this number and password shows that the account exists. Without one the result
    // is null, and `doneOnce` registers on the next try.
    const token = await loginService.tokenOf(cellNumber, password)
    return token && { token, userId: (await userService.getUserOf(token)).data.userId }
  }

  async function enrol() {
    try {
      await classCodeService.joinNewClass({
        sessionCode: events.classcode,
        userId: (account as NewAccount).userId,
      })
      return true
    } catch (failure) {
      // The pupil is in the class already: only the answer to an earlier try was lost.
      if (refusalCode(failure) === 'REG000004') return true
      // Not awaited, so `join` can release the form while the question is still open.
      offerHelp()
      return false
    }
  }

  async function offerHelp() {
    if (!(await ask({ text: '账号已注册成功，班级加入失败，请联系客服', yes: '联系客服' }))) return
    contactCustomer()
    if (!device.isIPad) goHome()
  }

  async function goHome() {
    // If home does not open, the form becomes usable again instead of staying locked.
    if (!(await globalNavigator.resetToPage('pages/home'))) events.isBusy = false
  }

  // No way back during a request: its answer brings the token of the new account.
  page.onBackButton(() => {
    if (events.isBusy) return
    if (isSignedIn) goHome()
    else page.close()
  })
  watch(
    () => events.classcode,
    code => {
      // Typing "999%9" leaves "9999" in the field.
      events.classcode = code.replace(/[%#&]/g, '')
    },
  )
  return events
}

function refusalText(failure: unknown) {
  const code = refusalCode(failure)
  // The server's own message is shown only with the code "000000"; other codes use the shared
  // table, then the general text.
  const own = code === '000000' && (failure as Failure<{ message?: string }>).data?.message
  return own || JOIN_REFUSALS[code] || '注册失败，请联系客服'
}
