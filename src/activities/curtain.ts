import { reactive } from 'vue'
import { usePage } from '@/core/page'

export interface Point {
  x: number
  y: number
}

const AS_OPENED = 0.8
const ENLARGED = 1.2
/** Smallest and largest scale of a pinch. */
const [LEAST, MOST] = [1, 2]
/** Milliseconds: the longest pause within a double tap, and the wait before a single tap closes the picture. */
const DOUBLE_TAP = 300
const PATIENCE = 500

const getDistance = ([one, other]: Point[]) => Math.hypot(one.x - other.x, one.y - other.y)
const getMidpoint = ([one, other]: Point[]) => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 })

/** Keeps the picture from being moved beyond its own edge. */
function within(place: number, length: number, room: number) {
  const limit = Math.max(0, (length - room) / 2)
  return Math.min(limit, Math.max(-limit, place))
}

/** A picture that fingers enlarge and move. `sizeOf` tells its size when the scale is 1. */
export function useCurtain(close: () => void, sizeOf: () => { width: number; height: number }) {
  const page = usePage()
  let fingers: Point[] = []
  let pinch = { fingers, scale: AS_OPENED, x: 0, y: 0 }
  let isBig = false
  let tappedAt = 0
  let keepOpen: (() => void) | null = null

  function stay() {
    keepOpen?.()
    keepOpen = null
  }

  function place(scale: number, x: number, y: number) {
    const { width, height } = sizeOf()
    events.scale = scale
    events.x = within(x, scale * width, innerWidth)
    events.y = within(y, scale * height, innerHeight)
  }

  function tap() {
    const isSecond = Date.now() - tappedAt <= DOUBLE_TAP
    tappedAt = Date.now()
    if (!isSecond) {
      keepOpen ??= page.after(PATIENCE, close)
      return
    }
    stay()
    isBig = !isBig
    events.glides = true
    place(isBig ? ENLARGED : AS_OPENED, 0, 0)
  }

  /** Scales around the point between the fingers. */
  function enlarge(now: Point[]) {
    const scale = pinch.scale + getDistance(now) / (getDistance(pinch.fingers) || 1) - 1
    if (scale <= LEAST || scale >= MOST) return
    const middle = getMidpoint(pinch.fingers)
    const growth = scale / pinch.scale
    const moved = (from: number, room: number, old: number) =>
      from - room / 2 - (from - room / 2 - old) * growth
    place(scale, moved(middle.x, innerWidth, pinch.x), moved(middle.y, innerHeight, pinch.y))
  }

  const events = reactive({
    scale: AS_OPENED,
    x: 0,
    y: 0,
    /** A double tap is animated; while the picture follows the fingers it is not. */
    glides: false,

    touch(now: Point[]) {
      fingers = now
      if (now.length === 1) return tap()
      stay()
      const { scale, x, y } = events
      pinch = { fingers: now, scale, x, y }
    },

    move(now: Point[]) {
      stay()
      events.glides = false
      const before = fingers
      fingers = now
      if (now.length !== before.length) return
      if (now.length === 2) enlarge(now)
      else place(events.scale, events.x + now[0].x - before[0].x, events.y + now[0].y - before[0].y)
    },
  })
  return events
}
