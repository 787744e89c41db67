interface Size {
  width: number
  height: number
}

interface Box extends Size {
  left: number
  top: number
}

/** Between the control and its ring. */
const ROOM = 6
/** Between the ring and the caption, and around all of it. */
const GAP = 12

const within = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most))

/** The hole around the control, as far as this is on the screen, and the caption near it. */
export function placeGuide(screen: Size, control: Box, caption: Size, hand?: Size) {
  const left = within(control.left - ROOM, 0, screen.width)
  const top = within(control.top - ROOM, 0, screen.height)
  const right = within(control.left + control.width + ROOM, left, screen.width)
  const bottom = within(control.top + control.height + ROOM, top, screen.height)
  const middle = (left + right) / 2

  // A hand is drawn in the middle of what it moves on, with the caption below it.
  const around = hand
    ? { top: (top + bottom - hand.height) / 2, bottom: (top + bottom + hand.height) / 2 }
    : { top, bottom }
  const fitsBelow = around.bottom + GAP + caption.height + GAP <= screen.height
  return {
    hole: { left, top, width: right - left, height: bottom - top },
    caption: {
      left: within(middle - caption.width / 2, GAP, screen.width - caption.width - GAP),
      top: fitsBelow ? around.bottom + GAP : Math.max(GAP, around.top - GAP - caption.height),
    },
  }
}
