import { reactive } from 'vue'
import { broadcast } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { explain } from '../asking'
import { type GameLevel, selfStudyService, type TypeCode } from '../selfStudyService'
import { gameOf, openRanking } from './games'

interface StageData {
  /** From the top of the map to its foot. */
  level: GameLevel[]
  unlockedCount: number
  allLevelCount: number
}

interface StagePage {
  textbookId: number
  cityId?: number
  typeCode: TypeCode
}

/** The map of a game's levels. */
export function gameStageController() {
  const page = usePage<StagePage>()
  const game = gameOf(page)
  const newest = page.latest()

  const events = reactive({
    game,
    stageData: undefined as StageData | undefined,
    isLoading: true,
    returnPrePage,
    toExplain: () => globalNavigator.pushPage(game.pathOf(game.rulesPage)),
    toExam,
    toLevelRank,
  })

  async function load() {
    const { textbookId, typeCode, cityId } = page.data
    events.isLoading = true
    try {
      const { data } = await newest(selfStudyService.getStageData<StageData>(textbookId, typeCode, cityId))
      events.stageData = data
      events.isLoading = false
    } catch (failure) {
      page.close()
      tellFailure(failure, '关卡加载失败，请稍后再试')
    }
  }

  function toExam(stageItem: GameLevel) {
    const { isUnLocked, isAllowTodayPlay, preLevelScore, totalScore } = stageItem
    if (!isUnLocked) {
      return explain(
        `上一关卡达到<b>${preLevelScore}</b>颗星且总星数达到<b>${totalScore}</b>颗方可解锁下一关`,
        '解锁条件',
      )
    }
    if (!isAllowTodayPlay) return explain('本关卡今日已成功闯关，若想重新闯此关卡，请明日再来')
    globalNavigator.pushPage(game.pathOf('template'), { data: stageItem })
  }

  function toLevelRank(stageItem: GameLevel) {
    if (stageItem.maxScoreUserId || stageItem.maxScoreUserIconUrl) openRanking(stageItem)
  }

  function returnPrePage() {
    page.close()
    broadcast('updateCountInfo')
  }

  page.on('updateStage', load)
  page.onBackButton(returnPrePage)
  load()
  return events
}
