import { changeRecord, readRecord } from '@/core/storedRecord'

/** First-use guides that a pupil has seen on this device, one flag for each. */
export type GuideFlag =
  | 'answerSheet'
  | 'questionNum'
  | 'questionRaise'
  | 'wholeSubmit'
  | 'completeSubmit'
  | 'singleSubmit'
  | 'vocabularySlide'
  | 'articleSlide'
  | 'questionArea'
  | 'firstPage'
  | 'myZoneCount'
  | 'myZoneSetting'
  | 'workCenter'
  | 'taskReport'
  | 'gotoCorrect'
  | 'correctionReport'
  | 'classAchievement'
  | 'playList'
  | 'errList'
  | 'errBookSubject'
  | 'errBookBooks'
  | 'firstEnter'
  | 'micVideoCard'
  | 'micVideoSelecte'
  | 'micVideoOption'
  | 'micVideoList'
  | 'setting'
  | 'zoneAchive'
  | 'powerStar'
  | 'rankingList'

type GuideFlags = Partial<Record<GuideFlag, true>>

const KEY = 'modelIdentity'

export const hasGuideFlags = () => localStorage.getItem(KEY) !== null

export const readGuideFlags = () => readRecord<GuideFlags>(KEY)

export const setGuideFlags = (flags: GuideFlags) => changeRecord(KEY, flags)
