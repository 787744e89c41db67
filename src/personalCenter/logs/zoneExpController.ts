import { type RankData, userInformationService } from '@/common-components/userInformationService'
import { usePage } from '@/core/page'
import { lineOf, useLog } from './logLines'

/** "--" is a value that home hasn't loaded yet, so the difference is unknown, too. */
const difference = (one: number | string, other: number | string = 0) =>
  [one, other].includes('--') ? ' -- ' : Number(one) - Number(other)

/** How far the pupil has come, and by what. */
export function zoneExpController() {
  const { experienceLevel, experienceValue, nextExperienceValue } = usePage<RankData>().data
  return {
    myPersonData: {
      currentLevel: difference(experienceLevel),
      nextLevel: difference(experienceLevel, -1),
      totalExperienceValue: difference(experienceValue),
      chaseValue: difference(nextExperienceValue, experienceValue),
    },
    list: useLog(userInformationService.getExperienceLog, row =>
      lineOf(row.generatedDate, row.experienceName, row.experienceValue),
    ),
  }
}
