import { OWN } from '@/core/ownKeys'
import { changeRecord, readRecord } from '@/core/storedRecord'

/** Ids of prizes whose exchange got no answer: the pupil may have paid already. Survives a restart of the app. */
const KEY = `${OWN}unansweredExchanges`

export const isUnanswered = (prizeId: number) => Boolean(readRecord<Record<number, boolean>>(KEY)[prizeId])

export const markUnanswered = (prizeId: number, isWaiting: boolean) =>
  changeRecord(KEY, { [prizeId]: isWaiting })

/** For when the pupil sees the records, which show what became of every exchange. */
export const forgetUnanswered = () => localStorage.removeItem(KEY)
