import { reactive } from 'vue'
import { useAfterBreak } from '@/core/afterBreak'
import { broadcast } from '@/core/broadcast'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { explainLock, explainPause } from '../explaining'
import { closeFailed } from '../failures'
import { type GameLevel, type GameLevels, selfStudyService, type TypeCode } from '../selfStudyService'
import { gameOf, openRanking } from './games'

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
    stageData: undefined as GameLevels | undefined,
    isLoading: true,
    /** The map did not reload after a level, so it is out of date. */
    failed: false,
    load,
    toExplain: () => globalNavigator.pushPage(game.pathOf(game.rulesPage)),
    toExam,
    toLevelRank,
  })

  async function update() {
    const { textbookId, typeCode, cityId } = page.data
    const { data } = await newest(selfStudyService.getStageData(textbookId, typeCode, cityId))
    if (data?.level?.length) events.stageData = data
    else if (!events.stageData) closeFailed(page, undefined, '该游戏下暂无关卡')
  }

  async function load() {
    Object.assign(events, { isLoading: true, failed: false })
    try {
      await update()
    } catch (failure) {
      // A map that was loaded before stays open, so that the pupil can retry.
      events.failed = Boolean(events.stageData)
      if (!events.failed) {
        page.close()
        tellFailure(failure, '关卡加载失败，请稍后再试')
      }
    }
    events.isLoading = false
  }

  /** After a break the pupil may go on at once: a map that doesn't reload is still right. */
  function renew(isNewDay: boolean) {
    if (!events.stageData || events.isLoading || events.failed) return load()
    // Levels can be won once a day.
    if (isNewDay) for (const level of events.stageData.level) level.isAllowTodayPlay = true
    return update().catch(failure => console.debug('The map stays as it is', reasonOf(failure)))
  }

  function toExam(stageItem: GameLevel) {
    if (!stageItem.isUnLocked) return explainLock(stageItem)
    if (!stageItem.isAllowTodayPlay) return explainPause()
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
  useAfterBreak(page, renew)
  page.onBackButton(returnPrePage)
  load()
  return events
}
