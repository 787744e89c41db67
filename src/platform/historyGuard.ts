// A browser's back button would leave the app: spare history entries above its own take the presses instead.
// There are several because browsers skip entries that were added without a touch: a pupil may press back
// a few times in a row.
const SPARES = 8

const depth = (): number | undefined => history.state?.guard

function refill() {
  if (depth() === undefined) history.replaceState({ ...history.state, guard: 0 }, '')
  for (let next = (depth() ?? 0) + 1; next <= SPARES; next++) history.pushState({ guard: next }, '')
}

/** `press` hears every press of the browser's back button; when it returns false the browser leaves. */
export function guardHistory(press: () => boolean) {
  let before = depth()
  const touched = () => {
    refill()
    before = depth()
  }
  const moved = () => {
    const now = depth()
    const isBack = now !== undefined && before !== undefined && now < before
    before = now
    if (!isBack) return
    if (!press()) leavePage()
    else if (now === 0) touched()
  }
  const gestures = ['pointerup', 'keydown'] as const
  for (const gesture of gestures) addEventListener(gesture, touched, true)
  addEventListener('popstate', moved)
  return () => {
    for (const gesture of gestures) removeEventListener(gesture, touched, true)
    removeEventListener('popstate', moved)
  }
}

export function leavePage() {
  history.go(-(depth() ?? 0) - 1)
}
