import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, type Ref, reactive, ref, shallowRef } from 'vue'

type Box = Readonly<Ref<HTMLElement | null>>

/** Pixels that a finger has to move before its direction counts. */
const SLOP = 6

/** The one row that is open, in whatever list. */
const openRow = shallowRef<symbol>()

/**
 * A swipe to the left pushes the row aside, off the button that lies to its right. While a row is open, the
 * next touch on any row only closes it: that touch clicks nothing but the button.
 */
export function useSwipeToDelete(row: Box, button: Box) {
  const id = Symbol()
  const isOpen = computed(() => openRow.value === id)
  const shift = ref(0)
  const duration = ref(0)
  let start: PointerEvent | undefined
  let closes = false

  const width = () => button.value?.offsetWidth ?? 0
  const isOnButton = ({ target }: Event) => button.value?.contains(target as Node)

  function close() {
    openRow.value = undefined
  }

  function letGo(milliseconds: number) {
    start = undefined
    shift.value = 0
    duration.value = milliseconds
  }

  useEventListener(row, 'pointerdown', event => {
    if (!event.isPrimary || isOnButton(event)) return
    closes = openRow.value !== undefined
    close()
    start = closes ? undefined : event
  })

  useEventListener(row, 'pointermove', event => {
    if (!start || !event.isPrimary) return
    const x = event.clientX - start.clientX
    const y = event.clientY - start.clientY
    if (!shift.value && Math.hypot(x, y) < SLOP) return
    if (Math.abs(x) <= Math.abs(y)) return letGo(300)
    row.value?.setPointerCapture(event.pointerId)
    duration.value = 0
    shift.value = Math.min(0, Math.max(x, -width()))
  })

  useEventListener(row, 'pointerup', event => {
    if (!start || !event.isPrimary) return
    const opens = shift.value < 0 && shift.value <= -width() / 2
    if (opens) openRow.value = id
    letGo(opens ? 300 : 150)
  })

  // The browser has taken this touch to scroll the list.
  useEventListener(row, 'pointercancel', () => {
    closes = false
    letGo(300)
  })

  useEventListener(
    row,
    'click',
    event => {
      if (!isOnButton(event) && (closes || isOpen.value)) event.stopPropagation()
      closes = false
    },
    { capture: true },
  )

  onScopeDispose(() => {
    if (isOpen.value) close()
  })

  return reactive({ isOpen, shift, duration, close })
}
