const EMPTY = 'images/selfStudy/reading/bg_empty.png'

/**
 * Replaces a picture in a text that did not load. Error events don't bubble, so listen with `capture`. The replacement
 * is small, so that the pupil still sees the words first.
 */
export function showEmptyPicture({ target }: Event) {
  if (!(target instanceof HTMLImageElement) || target.src.endsWith(EMPTY)) return
  target.src = EMPTY
  target.style.maxWidth = '120px'
}
