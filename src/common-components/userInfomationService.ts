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

export const defaultClassOf = ({
  globalSessionId,
  school,
  grade,
  className,
  isMoreClass,
}: Omit<ClassRecord, 'schoolId'>): DefaultClass => ({
  globalSessionId,
  schoolName: school,
  gradeName: grade,
  className,
  isMoreClass,
})

/** What the platform keeps of a pupil beside the user record. */
export const userInfomationService = {
  /** Empty while none was chosen. */
  getDefaultClass: () =>
    http.get<Partial<DefaultClass> | null>(
      urlOf('appStudentExtendPath', '/sec/users/defaultGlobalSessionId'),
    ),

  setDefaultClass: (chosen: DefaultClass) =>
    http.post(urlOf('appStudentExtendPath', '/sec/users/defaultGlobalSessionId'), chosen),

  gender: (param: { gender: 'male' | 'female' }) =>
    http.put(urlOf('appStudentExtendPath', '/sec/users/gender'), param),

  /** Takes seconds since 1970. */
  editBirthday: (param: { birth: number }) =>
    http.put(urlOf('appStudentExtendPath', '/sec/users/updataBirth', param), param),

  getUserAwardInfo: () => http.get<RankData>(urlOf('appStudentExtendPath', '/sec/users/awardinfos')),

  /** Whether parents have bound their account to this pupil's. */
  getUserBindedWechat: (userId: number | string) =>
    http.get<{ result?: boolean }>(urlOf('weChatFamilyPath', '/sec/accountBind', { userId })),
}
