import { rootConfig } from '@/core/config'
import { type ReadingTheme, type ReadingThemes, selfStudyService } from './selfStudyService'

/** All reading themes of a textbook, in the order of study. */
export async function loadThemes(textbookId: number): Promise<ReadingThemes> {
  const { data } = await selfStudyService.getThemeListData(textbookId, rootConfig.includeTestTheme)
  const themes = [...(data.themes ?? [])].sort((one, other) => one.sequenceNum - other.sequenceNum)
  return { ...data, themes }
}

export const SHOWN = 4

/** The few themes around the place that the pupil has reached. */
export function themesShown(themes: ReadingTheme[]) {
  if (!themes[SHOWN - 1]?.unlocked) return themes.slice(0, SHOWN)
  const open = themes.filter(({ unlocked }) => unlocked)
  const locked = themes.filter(({ unlocked }) => !unlocked).slice(0, 2)
  return [...open.slice(locked.length - SHOWN), ...locked]
}
