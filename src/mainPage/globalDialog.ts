import { reactive } from 'vue'
import { reasonOf } from '@/core/http'
import { loginService, type PopupNotice } from '@/core/loginService'
import { globalNavigator } from '@/core/navigator'
import { keep } from '@/core/storedRecord'
import { isEmpty } from '@/core/util'
import type { OverlayRow } from './overlays'

const KEY = 'getGlobalDialog_Id'

/** A notice from the platform, which every device shows once. */
export function globalDialog(overlays: OverlayRow) {
  const events = reactive({
    notice: {} as PopupNotice,
    initGlobalDialog,
    close: () => overlays.close('globalDialog'),
    open,
  })

  async function initGlobalDialog() {
    try {
      const { data } = await loginService.getGlobalDialog(1)
      // Old servers answer with the text "null" or "undefined".
      if (!data || typeof data === 'string' || data._id === localStorage.getItem(KEY)) return
      keep(KEY, data._id)
      events.notice = data
      overlays.open('globalDialog')
    } catch (failure) {
      console.debug('no notice', reasonOf(failure))
    }
  }

  function open() {
    const { _id: messageId, messageContent } = events.notice
    events.close()
    if (!isEmpty(messageContent))
      globalNavigator.pushPage('pages/messageCenter/detailMessage', { data: { messageId } })
  }

  return events
}
