interface Size {
  width: number
  height: number
}

interface Point {
  x: number
  y: number
}

const GAP = 12
/** Marks have empty margins, which may lie beyond the edge of the screen. */
const MARGIN = 0.15

const within = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most))

/**
 * Lays the mark over the thing and the caption below it, or above where the screen ends.
 * `hotSpot` is the part of the mark's width at which its ring stands.
 */
export function placeGuide(screen: Size, thing: Point, mark: Size, caption: Size, hotSpot = 0.5) {
  const markTop = within(thing.y - mark.height / 2, 0, screen.height - mark.height - GAP)
  const below = markTop + mark.height + GAP
  const overhang = mark.width * MARGIN
  const left = within(thing.x - mark.width * hotSpot, -overhang, screen.width - mark.width + overhang)
  const fits = below + caption.height + GAP <= screen.height
  return {
    mark: { left, top: markTop },
    caption: {
      left: within(thing.x - caption.width / 2, GAP, screen.width - caption.width - GAP),
      top: fits ? below : Math.max(GAP, markTop - caption.height - GAP),
    },
  }
}

/** The middle of what the pupil sees of the thing; without one, the upper part of the screen. */
export function middleOf(things: Iterable<Element>, screen: DOMRect): Point {
  for (const thing of things) {
    const { left, right, top, bottom, width } = thing.getBoundingClientRect()
    const x = (left + right) / 2 - screen.left
    // The pages beside this one in the carousel have the same things.
    if (!width || x < 0 || x > screen.width) continue
    return { x, y: (Math.max(top, screen.top) + Math.min(bottom, screen.bottom)) / 2 - screen.top }
  }
  return { x: screen.width / 2, y: screen.height * 0.3 }
}
