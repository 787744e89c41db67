import { reactive, watch } from 'vue'
import { broadcast } from '@/core/broadcast'
import { usePage } from '@/core/page'

const LONGEST = 11

/** Address books write "+86 138 0000 0002". */
function contactNumber(text: string) {
  const digits = text.replace(/\D/g, '')
  return (digits.length > LONGEST ? digits.replace(/^(00)?86/, '') : digits).slice(0, LONGEST)
}

/** Asks where a virtual prize goes; the sheet that opened the page takes the number. */
export function telPhoNumController() {
  const page = usePage()
  const events = reactive({
    phone: '',
    finish() {
      broadcast('inputTelPhoNum', contactNumber(events.phone))
      page.close()
    },
  })
  // Shows at once what will be sent. `post`, since the field has to render the typed text before it can replace it.
  watch(
    () => events.phone,
    text => {
      events.phone = contactNumber(text)
    },
    { flush: 'post' },
  )
  return events
}
