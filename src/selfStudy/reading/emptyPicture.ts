const EMPTY = 'images/selfStudy/reading/bg_empty.png'

/** Takes the place of a picture that didn't load; a text catches the errors of its pictures on their way down. */
export function showEmptyPicture({ target }: Event) {
  if (target instanceof HTMLImageElement && !target.src.endsWith(EMPTY)) target.src = EMPTY
}
