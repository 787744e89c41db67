import { reactive } from 'vue'
import { broadcast } from '@/core/broadcast'
import { usePage } from '@/core/page'

/** Asks where a virtual prize goes; the sheet that opened the page takes the number. */
export function telPhoNumController() {
  const page = usePage()
  const events = reactive({
    telphoneNumber: '',
    finish() {
      broadcast('inputTelPhoNum', events.telphoneNumber.replace(/\D/g, ''))
      page.close()
    },
  })
  return events
}
