import { keep } from '@/core/storedRecord'
import type { TypeCode } from '../selfStudyService'

/** Stores the progress of a level until its result is on the server. */
export interface Progress<Kept> {
  read(): Kept | undefined
  write(kept: Kept): void
  clear(): void
}

type Entry = Record<string, unknown>

/** Older versions of the app may have stored anything. */
function readEntries(key: string): Entry[] {
  try {
    const entries = JSON.parse(localStorage.getItem(key) ?? '')
    return Array.isArray(entries) ? entries.map(Object) : []
  } catch {
    return []
  }
}

/** The entry with this id; it is created if it is missing. */
function entryIn(entries: Entry[], name: string, id: unknown) {
  const known = entries.find(entry => entry[name] === id)
  if (known) return known
  const made = { [name]: id }
  entries.push(made)
  return made
}

/** A record of nothing but empty fields means the same as none. */
const isKept = (kept: unknown) => Object.values(Object(kept)).some(value => value != null)

function progressIn<Kept>(key: string, field: string, levelOf: (entries: Entry[]) => Entry): Progress<Kept> {
  /** The list is read anew each time: another page may have written it meanwhile. */
  function write(kept: unknown) {
    const entries = readEntries(key)
    levelOf(entries)[field] = kept
    keep(key, JSON.stringify(entries))
  }
  return {
    read() {
      const kept = levelOf(readEntries(key))[field]
      return isKept(kept) ? (kept as Kept) : undefined
    },
    write,
    clear: () => write({}),
  }
}

const GAME_KEYS = {
  MATCHING_WORD: 'vocabularyEliminateTemplateData_',
  MATCHING_SENTENCE: 'vocabularyConnectTemplateData_',
}

export function gameProgress<Game>(level: { typeCode: TypeCode; textbookId: number; levelId: number }) {
  return progressIn<Game>(GAME_KEYS[level.typeCode] + level.textbookId, 'templateData', entries =>
    entryIn(entries, 'levelId', level.levelId),
  )
}

/** Progress is stored for the article and the vocabulary of a level, not for its word cards. */
export function readingProgress<Step>(
  step: 'articleExamTemplateData' | 'vocExamTemplate',
  level: { textbookId: number; articleThemeId: number; levelId: number },
) {
  // The spelling is part of the storage key since the first version.
  return progressIn<Step>(`selfStudyReadingTemlateData_${level.textbookId}`, step, entries => {
    const theme = entryIn(entries, 'articleThemeId', level.articleThemeId)
    const levels = Array.isArray(theme.levelList) ? theme.levelList : []
    theme.levelList = levels
    return entryIn(levels, 'levelId', level.levelId)
  })
}
