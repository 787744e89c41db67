const EMPTY = 'images/selfStudy/reading/bg_empty.png'

/**
 * Takes the place of a picture that didn't load; a text catches the errors of its pictures on their way down.
 * There it stays small, so that the text is still what the pupil sees first.
 */
export function showEmptyPicture({ target }: Event) {
  if (!(target instanceof HTMLImageElement) || target.src.endsWith(EMPTY)) return
  target.src = EMPTY
  if (target.closest('.server-text')) target.style.maxWidth = '120px'
}
