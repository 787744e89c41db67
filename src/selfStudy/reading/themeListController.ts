import { reactive } from 'vue'
import { broadcast } from '@/core/broadcast'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { explain } from '../explaining'
import { useOnlineGate } from '../online'
import type { ReadingTheme, ReadingThemes } from '../selfStudyService'
import { loadThemes } from '../themes'

/** All reading themes of a textbook. The page is opened with them. */
export function readingThemeListController() {
  const page = usePage<ReadingThemes>()
  const newest = page.latest()
  const whenOnline = useOnlineGate()

  const events = reactive({
    list: page.data,
    failed: false,
    getReadingThemeService,

    enterLevel: (theme: ReadingTheme) =>
      whenOnline(() => {
        if (theme.unlocked) {
          return globalNavigator.pushPage('pages/selfStudy/reading/levelList', { data: theme })
        }
        void explain(`以上主题均达到<b>${theme.unlockStarCount}</b>颗星才能解锁本主题`, '解锁条件')
      }),
  })

  async function getReadingThemeService() {
    const [{ textbookId }] = events.list.themes
    events.failed = false
    try {
      events.list = await newest(loadThemes(textbookId))
    } catch (failure) {
      console.debug('The themes did not come', reasonOf(failure))
      events.failed = true
    }
  }
  page.on('updateThemeList', getReadingThemeService)

  page.untilGone(() => {
    broadcast('updateCountInfo')
    broadcast('updateMainPageThemeList')
  })
  return events
}
