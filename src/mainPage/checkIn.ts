import { computed, reactive } from 'vue'
import { root } from '@/core/appState'
import { oneAtATime } from '@/core/doubleTap'
import { type Failure, reasonOf } from '@/core/http'
import { loadingModal, showToast } from '@/core/notices'
import { freshRecord, report } from '@/core/usage'
import type { OverlayRow } from './overlays'
import { type CheckInDay, type CheckInWeek, checkInServices } from './services'

const NO_COINS = '补签失败！Tolvane币不足，完成作业可获取'

/** The pupil checks in once a day; a missed day of the week can be made up for with coins. */
export function weeklyCheckIn(overlays: OverlayRow) {
  const events = reactive({
    checkInList: null as CheckInWeek | null,
    checkInDone: computed((): boolean => !events.checkInList?.userDatas.some(({ status }) => status === 0)),
    checkInToday: computed((): boolean => {
      const { userDatas = [], weekDay } = events.checkInList ?? {}
      return !userDatas.some(day => day.weekDay === weekDay && day.status === 0)
    }),
    /** The missed day that the pupil is asked about. */
    clickCheckInWeekDay: null as number | null,
    checkIfOpenCheckIn,
    openCheckInDialog: oneAtATime(openCheckInDialog),
    closeCheckIn,
    handleCheckIn,
    consumeCoinRemindCancle,
    consumeCoinRemindConfirm,
  })
  const saveOnce = oneAtATime(saveCheckIn)

  async function getCheckList() {
    const { data } = await checkInServices.getCheckList(root.user?.userId ?? 0)
    events.checkInList = data
  }

  async function checkIfOpenCheckIn() {
    try {
      await getCheckList()
      if (!events.checkInToday) overlays.open('checkIn')
    } catch (failure) {
      console.debug('no check-ins', reasonOf(failure))
    }
  }

  async function openCheckInDialog() {
    report(freshRecord('CHECKIN'))
    try {
      await loadingModal.during(getCheckList())
      overlays.open('checkIn')
    } catch (failure) {
      console.debug('no check-ins', reasonOf(failure))
    }
  }

  function closeCheckIn() {
    events.clickCheckInWeekDay = null
    overlays.close('checkIn')
  }

  /** Without a day it is today. */
  function handleCheckIn(day?: CheckInDay) {
    const today = events.checkInList?.weekDay ?? 0
    if (!day) saveOnce(today)
    else if (day.status === 0 && day.weekDay < today) events.clickCheckInWeekDay = day.weekDay
  }

  function consumeCoinRemindCancle() {
    events.clickCheckInWeekDay = null
  }

  function consumeCoinRemindConfirm() {
    const day = events.clickCheckInWeekDay
    events.clickCheckInWeekDay = null
    if (day) saveOnce(day)
  }

  async function saveCheckIn(day: number) {
    const week = events.checkInList
    if (!week) return
    try {
      const { data } = await loadingModal.during(checkInServices.saveCheckIn(week, day))
      events.checkInList = data
      if (events.checkInDone) showToast('Tolvane币+10 一分耕耘一分收获，恭喜完成本周连续登录！')
      else showToast(day === data.weekDay ? '签到成功！' : '补签成功！')
    } catch (failure) {
      const { message } = (failure as Failure<{ message?: string }>).data ?? {}
      if (day === week.weekDay) showToast('签到失败，请重试！')
      else showToast(message === NO_COINS ? message.replace('！', '！ ') : '补签失败，请重试！')
    }
  }

  return events
}
