export interface Point {
  x: number
  y: number
}

/** Where the picture lies, and how large it is. */
interface View extends Point {
  scale: number
}

const LEAST = 1 / 3
const MOST = 5

export const WHOLE: View = { x: 0, y: 0, scale: 1 }

const middle = ([one, other]: Point[]) => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 })
const distance = ([one, other]: Point[]) => Math.hypot(one.x - other.x, one.y - other.y)

/** One finger moves the picture, two zoom it. */
export function follow(view: View, before: Point[], now: Point[]): View {
  if (before.length === 1) {
    return { ...view, x: view.x + now[0].x - before[0].x, y: view.y + now[0].y - before[0].y }
  }
  const wanted = (view.scale * distance(now)) / (distance(before) || 1)
  const scale = Math.min(MOST, Math.max(LEAST, wanted))
  const [from, to] = [middle(before), middle(now)]
  const growth = scale / view.scale
  return { x: to.x - (from.x - view.x) * growth, y: to.y - (from.y - view.y) * growth, scale }
}
