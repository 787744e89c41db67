import { broadcast } from '@/core/broadcast'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { gameProgress, type Progress } from '../levels/progress'
import { type TimedGame, useTimedLevel } from '../levels/timedLevel'
import { type GameLevel, type GameQuestions, selfStudyService } from '../selfStudyService'
import { gameOf } from './games'

/** The data of the result page: the level as it was before, with this attempt. */
export interface GameResult extends GameLevel {
  starCount: number
  isFirst: boolean
  /** Milliseconds. */
  newTimeCost: number
}

/** Both limits are included; if they are equal, three stars win. */
export function starsFor(
  seconds: number,
  { minTimeCost, maxTimeCost }: Pick<GameLevel, 'minTimeCost' | 'maxTimeCost'>,
) {
  if (seconds <= minTimeCost) return 3
  return seconds >= maxTimeCost ? 1 : 2
}

interface Start<Game> {
  /** A fresh game of the questions that the server has sent. */
  fresh: (questions: GameQuestions) => Partial<Game> | undefined
  /** What can be continued of a stored game; undefined when it was finished. */
  playable: (kept: Game) => Game | undefined
}

/** One level of either game, from its questions to the page of its result. */
export function useGameLevel<Game extends TimedGame>(start: Game, { fresh, playable }: Start<Game>) {
  const page = usePage<GameLevel>()
  const stored = gameProgress<Game>(page.data)

  const progress: Progress<Game> = {
    ...stored,
    read() {
      const kept = stored.read()
      try {
        return kept && playable(kept)
      } catch (error) {
        console.debug('What was kept can’t be played', error)
      }
    },
  }

  return useTimedLevel(start, {
    progress,
    load: async () => fresh((await selfStudyService.getTemplateData(page.data)).data),

    async save(seconds) {
      const { typeCode, textbookId, levelId } = page.data
      const starCount = starsFor(seconds, page.data)
      // The clock counts whole seconds; random milliseconds make it rare that pupils share a place in the ranking.
      const timeCost = seconds * 1000 + Math.round(Math.random() * 999)
      await selfStudyService.saveTemplateData({ typeCode, textbookId, levelId, starCount, timeCost })
      return { starCount, newTimeCost: timeCost }
    },
    saveFailed: () => showAlert('提示', '哎呀出错了，请重新进入继续答题'),

    async saved(result) {
      const data: GameResult = { ...page.data, ...result, isFirst: !page.data.timeCost }
      return Boolean(await page.replaceBy(gameOf(page).pathOf('gameResult'), { data }))
    },
    left: () => broadcast('updateStage'),
  })
}
