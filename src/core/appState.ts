import { reactive } from 'vue'

export interface ClassRecord {
  globalSessionId: number
  className: string
  grade: string
  school: string
  /** Unset for a class that was just joined, until the user record is loaded again. */
  schoolId?: number
  isMoreClass?: boolean
}

export interface DefaultClass {
  globalSessionId: number
  schoolName: string
  gradeName: string
  className: string
  isMoreClass?: boolean
}

export interface User {
  userId: number
  /** The learner id that homework, reports and awards go by. */
  ubuserId: number
  username: string
  firstName: string
  fullName: string
  cellNumber: string
  gender: number
  /** Milliseconds since 1970; the pupil sets it once. */
  birth: number | null
  profileImagePath: string
  provinceId: number
  provinceName: string
  cityId: number
  changePasswordOnLogon: boolean
  eduyunVerified: boolean
  classList: ClassRecord[]
  /** The class whose homework shows first. */
  classDft?: DefaultClass | null
}

/** What every screen may read of the running app. */
export const root = reactive({
  user: null as User | null,
  registrationID: '',
})
