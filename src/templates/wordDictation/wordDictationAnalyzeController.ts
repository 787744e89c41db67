import { reactive } from 'vue'
import { usePage } from '@/core/page'
import { analysedHomework, type PhotoItem } from './analysedHomework'

const SECOND = 1000
const PAUSE = 6

/** The platform reads the photographs of a dictation. */
export function wordDictationAnalyzeController() {
  const page = usePage<PhotoItem>()
  const { nextPage, goOn } = analysedHomework(page)

  const events = reactive({
    close: () => page.close(),
    /** The platform is asked once in seven seconds. */
    isPausing: false,
    updateTime: 0,
    noresult: false,

    async updateStatus() {
      if (events.isPausing) return
      Object.assign(events, { isPausing: true, updateTime: PAUSE, noresult: true })
      page.after(2 * SECOND, () => {
        events.noresult = false
      })
      const end = page.every(SECOND, () => {
        if (events.updateTime > 0) events.updateTime--
        else {
          end()
          events.isPausing = false
        }
      })
      // A missing network has been reported, and the pupil may ask again.
      await goOn(await nextPage().catch(() => undefined))
    },
  })
  return events
}
