import { onBeforeUnmount, onMounted, type TemplateRef } from 'vue'
import { isCalm } from '@/core/util'

/** The last positions of pieces that are being moved, by id. */
const left = new Map<number, DOMRect>()

/** Animates a piece from its old place to the new one. */
export function useFlight(piece: TemplateRef<HTMLElement>, id: number) {
  onBeforeUnmount(() => {
    if (piece.value && !left.has(id)) left.set(id, piece.value.getBoundingClientRect())
    // Only an element that appears in the same update is the moved piece.
    queueMicrotask(() => left.delete(id))
  })
  onMounted(() => {
    const from = left.get(id)
    if (!piece.value || !from || isCalm()) return
    const { x, y } = piece.value.getBoundingClientRect()
    const start = { transform: `translate(${from.x - x}px, ${from.y - y}px)`, zIndex: 1 }
    piece.value.animate([start, { transform: 'none', zIndex: 1 }], { duration: 180, easing: 'ease-out' })
  })
}
