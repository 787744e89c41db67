import { reactive } from 'vue'
import { broadcast } from '@/core/broadcast'
import { isRefusal, reasonOf } from '@/core/http'
import { launch } from '@/core/launch'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'
import { type DetailMessage, detailMessageService } from './services'

interface DetailData {
  messageId: string
  /** Somebody else's message: opening it doesn't mark it as read. */
  studentShare?: boolean
}

const WITHOUT_TIME = 5

/** The first value in the address of the page, whatever its name. */
const idInAddress = () => [...new URLSearchParams(location.hash.split('?')[1]).values()][0] ?? ''

/** Shows one message. Opened by its address, the page has no way back. */
export function detailMessageController() {
  const page = usePage<DetailData | undefined>()
  const newest = page.latest()
  const isAlone = !page.data?.messageId
  const messageId = String(page.data?.messageId || idInAddress())
  const ask =
    isAlone || page.data?.studentShare
      ? detailMessageService.reviewMessage
      : detailMessageService.detailMessage

  const events = reactive({
    isAlone,
    detailMessage: null as DetailMessage | null,
    time: '',
    failed: false,
    /** The server refused the message, since nobody is signed in. */
    isRefused: false,
    load,
    enter,
  })

  async function load() {
    events.failed = false
    try {
      const { data } = await newest(ask(messageId))
      if (isEmpty(data)) throw new Error('The message is empty')
      events.detailMessage = data
      events.time = Number(data.messagePushType) === WITHOUT_TIME ? '' : data.realSendTime
    } catch (failure) {
      console.debug('No message', reasonOf(failure))
      events.isRefused = isAlone && isRefusal(failure)
      events.failed = true
    }
  }

  /** Leads to the app below. If the pupil has to sign in there, the message opens again afterwards. */
  function enter() {
    if (events.isRefused) launch.urlSchemeData = `app://detailMessage?id=${encodeURIComponent(messageId)}`
    page.close()
  }

  if (isAlone) page.onBackButton(() => {})
  else page.untilGone(() => broadcast('refreshMessageList', { _id: messageId, num: 1 }))
  load()
  return events
}
