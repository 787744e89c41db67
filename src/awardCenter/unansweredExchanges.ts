import { OWN } from '@/core/ownKeys'
import { changeRecord, readRecord } from '@/core/storedRecord'

/** Prizes that this pupil may have paid for already, by id. They outlive their pages, and the run of the app. */
const KEY = `${OWN}unansweredExchanges`

export const isUnanswered = (prizeId: number) => Boolean(readRecord<Record<number, boolean>>(KEY)[prizeId])

export const markUnanswered = (prizeId: number, isWaiting: boolean) =>
  changeRecord(KEY, { [prizeId]: isWaiting })

/** The records tell what became of every exchange. */
export const forgetUnanswered = () => localStorage.removeItem(KEY)
