const KEY = 'subject'

export interface Subject {
  /** 1 English, 2 mathematics, 3 Chinese. */
  homeworkSubjectId: number
  title: string
}

type Chosen = Partial<Record<'errorBook' | 'microVideo', Subject>>

/** The subject that the pupil last looked at in each of these rooms. */
export function chosenSubjects(): Chosen {
  try {
    return Object(JSON.parse(localStorage.getItem(KEY) ?? ''))
  } catch {
    return {}
  }
}

export function rememberSubject(room: keyof Chosen, subject: Subject) {
  localStorage.setItem(KEY, JSON.stringify({ ...chosenSubjects(), [room]: subject }))
}
