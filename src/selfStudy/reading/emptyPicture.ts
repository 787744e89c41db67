const EMPTY = 'images/selfStudy/reading/bg_empty.png'

/**
 * Takes the place of a picture that a text has lost; the text catches its errors on their way down. It stays
 * small, so that the words are still what the pupil sees first.
 */
export function showEmptyPicture({ target }: Event) {
  if (!(target instanceof HTMLImageElement) || target.src.endsWith(EMPTY)) return
  target.src = EMPTY
  target.style.maxWidth = '120px'
}
