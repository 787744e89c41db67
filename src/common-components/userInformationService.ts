import type { ClassRecord, DefaultClass } from '@/core/appState'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'

/** How far the pupil has come; "--" until the server has said it. */
export interface RankData {
  experienceLevel: number | string
  experienceValue: number | string
  /** Where the next level begins. */
  nextExperienceValue: number | string
}

/** Dates are seconds since 1970. */
interface ExperienceRow {
  generatedDate: number
  experienceName: string
  experienceValue: number
}

interface CoinRow {
  generatedDate: number
  eventDesc: string
  tolvaneCoins: number
}

export interface AchievementRow {
  achievementName: string
  achievementDesc: string
  achievementImageUrl: string
  experienceValue: number
  completedCount: number
  totalCount: number
  /** 0 not begun, 1 under way, 2 obtained. */
  status: number
  completed?: boolean
  completedTime?: number
}

interface ClassMate {
  profileImagePath: string | null
  fullName: string
  username: string
}

interface PageAsked {
  pageNo: number
  pageSize: number
}

export const defaultClassOf = ({
  globalSessionId,
  school,
  grade,
  className,
  isMoreClass,
}: ClassRecord): DefaultClass => ({
  globalSessionId,
  schoolName: school,
  gradeName: grade,
  className,
  isMoreClass,
})

/** What the platform keeps of a pupil beside the user record. */
export const userInformationService = {
  /** The app goes by the record of `userService` instead. */
  getUser: () => http.get(urlOf('appStudentBasePath', '/sec/getPersonalInfo')),

  getClassList: (identity: string) =>
    http.list(urlOf('appStudentExtendPath', '/sec/users/sessions', { identity })),

  /** Empty while none was chosen. */
  getDefaultClass: () =>
    http.get<Partial<DefaultClass> | null>(
      urlOf('appStudentExtendPath', '/sec/users/defaultGlobalSessionId'),
    ),

  setDefaultClass: (chosen: DefaultClass) =>
    http.post(urlOf('appStudentExtendPath', '/sec/users/defaultGlobalSessionId'), chosen),

  /** The first 200; no class is that large. */
  getClassStudents: (globalSessionId: number) =>
    http.page<ClassMate>(
      urlOf('appStudentExtendPath', '/sec/users/classStudents', {
        page: 1,
        pageSize: 200,
        identity: 'student',
        globalSessionId,
      }),
    ),

  getClassExperienceRankList: (globalSessionId: number) =>
    http.list(urlOf('appStudentExtendPath', '/sec/users/experience/rank', { globalSessionId })),

  getExperienceLog: (page: PageAsked) =>
    http.page<ExperienceRow>(urlOf('awardExtendPath', '/sec/getExperienceLog', { ...page })),

  getTolvanecoins: (page: PageAsked) =>
    http.page<CoinRow>(
      urlOf('awardExtendPath', '/sec/users/tolvaneCoinsLog', { identity: 'student', ...page }),
    ),

  /** Type 1 is all of them, 2 those that the pupil doesn't have yet. */
  achievement: (param: PageAsked & { type: 1 | 2 }) =>
    http.page<AchievementRow>(urlOf('awardExtendPath', '/sec/users/achievement', { ...param }), {
      leftOut: { experienceValue: 0, completedCount: 0, totalCount: 0, status: 0 },
    }),

  gender: (param: { gender: 'male' | 'female' }) =>
    http.put(urlOf('appStudentExtendPath', '/sec/users/gender'), param),

  /** Takes seconds since 1970. */
  editBirthday: (param: { birth: number }) =>
    http.put(urlOf('appStudentExtendPath', '/sec/users/updataBirth', param), param),

  getUserAwardInfo: () =>
    http.get<RankData>(urlOf('appStudentExtendPath', '/sec/users/awardinfos'), {
      // Behind the last level there is no next one.
      leftOut: { experienceLevel: 0, experienceValue: 0, nextExperienceValue: '--' },
    }),

  /** Whether parents have bound their account to this pupil's. */
  getBoundWechat: (userId: number | string) =>
    http.get<{ result?: boolean }>(urlOf('weChatFamilyPath', '/sec/accountBind', { userId })),

  /** For the QR code by which parents bind their account. */
  getQrCodeTicket: (pupil: { userId: number; userName: string; firstName: string }) =>
    http.get<{ ticket: string }>(urlOf('weChatFamilyPath', '/getTempQRSceneTicket', pupil)),
}
