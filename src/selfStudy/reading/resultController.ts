import { broadcast } from '@/core/broadcast'
import { usePage } from '@/core/page'
import { outcomeOf } from '../levels/outcome'
import { useOnlineGate } from '../online'
import type { SavedLevel, StepData } from './readingService'

/** What the pupil has won in a level. The page knows the level as it was before. */
export function readingResultController() {
  const page = usePage<StepData & { saveResponse: SavedLevel }>()
  const { saveResponse, starCount, currentIndex, levelCount } = page.data
  const whenOnline = useOnlineGate()

  const close = (next?: number) =>
    whenOnline(() => {
      page.close()
      broadcast('updateLevelListData', next)
    })
  const backBtn = () => close()
  page.onBackButton(backBtn)

  return {
    saveResponse,
    outcome: outcomeOf(!starCount, saveResponse.lastStarCount > (starCount ?? 0)),
    isLast: currentIndex + 1 === levelCount,
    nextGo: () => close(saveResponse.levelId),
  }
}
