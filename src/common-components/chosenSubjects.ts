import { changeRecord, readRecord } from '@/core/storedRecord'

const KEY = 'subject'

export interface Subject {
  /** 1 English, 2 mathematics, 3 Chinese. */
  homeworkSubjectId: number
  title: string
}

type Chosen = Partial<Record<'errorBook' | 'microVideo', Subject>>

/** The subject that the pupil last looked at in each of these rooms. */
export const chosenSubjects = () => readRecord<Chosen>(KEY)

export const rememberSubject = (room: keyof Chosen, subject: Subject) =>
  changeRecord(KEY, { [room]: subject })
