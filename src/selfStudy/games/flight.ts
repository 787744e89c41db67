import { onBeforeUnmount, onMounted, type TemplateRef } from 'vue'
import { isCalm } from '@/core/util'

/** Where the pieces were that are being put elsewhere. */
const left = new Map<number, DOMRect>()

/** A piece that leaves one place for another flies there, so that the eye can follow it. */
export function useFlight(piece: TemplateRef<HTMLElement>, id: number) {
  onBeforeUnmount(() => {
    if (piece.value && !left.has(id)) left.set(id, piece.value.getBoundingClientRect())
    // What comes under this id later on comes anew.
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
