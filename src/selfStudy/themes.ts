import type { ReadingTheme } from './selfStudyService'

const SHOWN = 4

const inOrder = (themes: ReadingTheme[]) => themes.sort((one, other) => one.sequenceNum - other.sequenceNum)

/**
 * The few themes around the place that the pupil has reached. While that is near the beginning, the list itself
 * is put in order, for the page that shows it whole.
 */
export function themesShown(themes: ReadingTheme[]) {
  if (themes.length < SHOWN) return themes
  if (!themes[SHOWN - 1].unlocked) return inOrder(themes).slice(0, SHOWN)
  const locked = inOrder(themes.filter(({ unlocked }) => !unlocked)).slice(0, 2)
  if (!locked.length) return themes.slice(-SHOWN)
  const open = inOrder(themes.filter(({ unlocked }) => unlocked))
  return [...open.slice(locked.length - SHOWN), ...locked]
}
