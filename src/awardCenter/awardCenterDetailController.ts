import { reactive } from 'vue'
import { usePage } from '@/core/page'
import { chooseCountDialogController } from './chooseCountDialogController'
import { changeWish } from './prizes'
import { awardDetailService, awardService, type Offer } from './services'

/** One prize, which the pupil may wish for or exchange for coins. */
export function awardCenterDetailController() {
  const page = usePage<{ awardId: number }>()
  const newest = page.latest()

  async function load(): Promise<void> {
    const { awardId } = page.data
    events.failed = false
    try {
      const answers = Promise.all([
        awardDetailService.getAwardDetail(awardId),
        awardService.currentTolvanecoines(),
      ])
      const [{ data: prize }, { data: balance }] = await newest(answers)
      if (!prize || balance?.tolvaneCoins === undefined) throw new Error('The shop sent an empty record')
      events.offer = { prize, tolvaneCoins: balance.tolvaneCoins }
    } catch {
      events.failed = !events.offer
    }
  }

  const events = reactive({
    offer: null as Offer | null,
    failed: false,
    load,
    /** Opens only from a prize that is there. */
    sheet: chooseCountDialogController((): Offer => events.offer as Offer, load),
    toCollect: changeWish,
  })
  load()
  return events
}
