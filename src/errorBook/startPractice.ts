import { ref } from 'vue'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { openPlayer } from '@/common-components/homework/playerPage'
import { oneAtATime } from '@/core/doubleTap'
import { globalNavigator } from '@/core/navigator'

/** What is practised: 1 a filtered list, 2 all that went wrong, 3 a unit, 4 one kind of reading, 5 the favourites. */
type Practice = Pick<
  LaunchItem,
  | 'subjectId'
  | 'unitIdList'
  | 'assessmentOwnerIdList'
  | 'assessmentQuestionTaxonomyTypeList'
  | 'questionTypeIdList'
  | 'questionTypeId'
  | 'isFavoured'
  | 'isCorrect'
  | 'orderBy'
> & { feature: 1 | 2 | 3 | 4 | 5 }

/** The player is still loading; the tapped button shows dots. */
export const isStarting = ref(false)

export const startPractice = oneAtATime(async (practice: Practice) => {
  isStarting.value = true
  const data: LaunchItem = { channel: 'errorBook', prePage: 'errorBook', ...practice }
  await openPlayer(practice, player => globalNavigator.pushPage(player, { data }))
  isStarting.value = false
})
