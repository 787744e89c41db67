import type { Article } from '@/common-components/questions/records'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'

interface ReadingLevelKey {
  textbookId: number
  articleThemeId: number
  levelId: number
}

/** A level has an article and three steps: word cards, article practice, vocabulary practice. */
export interface ReadingLevel extends ReadingLevelKey {
  levelName: string
  articleTitle: string
  difficultyLevel: string
  wordCount: number
  /** Its cover; empty for that of the theme. */
  resourceId: string
  /** The best result so far; nothing until the level was passed. */
  starCount?: number | null
  isUnlocked: boolean
  /** False once the level was passed today. */
  isAllowTodayPlay: boolean
  /** What unlocks it: stars of the level before, and of all together. */
  preLevelScore: number
  totalScore: number
  /** The newest result of each step. */
  wordCard: boolean
  articleCorrectPercent: number | null
  /** Whole seconds. */
  vocabularyTimeCost: number | null
  isWordCardAllowPlay: boolean
  isArticleAllowPlay: boolean
  isWordPracticeAllowPlay: boolean
}

export interface ReadingLevels {
  chineseName: string
  englishName: string
  totalStarCount: number
  schedule: string
  levelCount: number
  levels: ReadingLevel[]
}

/** A new word of an article. All texts are markup. */
export interface Word {
  questionId: number
  /** What it means. */
  questionText: string
  /** The first one is the word itself. */
  questionOptions: { optionText: string }[]
  /** Two sentences with the word. */
  metaData1: string | null
  metaData2: string | null
  /** Its other forms: "went&gone". */
  metaData3: string | null
  /** How it is pronounced. */
  metaData4: string
  audioUuid: string
}

export interface WordQuestion {
  questionId: number
  questionText: string
  questionOptions: { optionId: number; optionText: string; isCorrect: boolean }[]
}

export interface ReadingQuestions {
  wordPreviewQuestionList?: Word[]
  /** The first one is the article of the level. */
  readingQuestionList?: Article[]
  wordPracticeQuestionList?: WordQuestion[]
}

/** What a step is opened with. */
export interface StepData extends ReadingLevel {
  includeTestTheme: boolean
  /** Its place among the levels of the theme. */
  currentIndex: number
  levelCount: number
}

export interface SavedLevel {
  levelId: number
  /** Of this attempt, and the best so far. */
  lastStarCount: number
  starCount: number
  articleCorrectPercent: number
  vocabularyTimeCost: number
}

type Result = Partial<Pick<SavedLevel, 'articleCorrectPercent' | 'vocabularyTimeCost'>>

const address = (path: string, query?: [string, unknown][]) => urlOf('selfStudyBasePath', path, query)

export const selfStudyReadingService = {
  getReadingLevelList: (theme: Omit<ReadingLevelKey, 'levelId'>) =>
    http.get<ReadingLevels>(
      address('/sec/article/getThemeLevels', [
        ['textbookId', theme.textbookId],
        ['articleThemeId', theme.articleThemeId],
      ]),
    ),

  getReadingQuestionsData: (level: ReadingLevelKey) =>
    http.get<{ matchingReadingQuestions?: ReadingQuestions }>(
      address('/sec/getLevelQuestions', [
        ['textbookId', level.textbookId],
        ['articleThemeId', level.articleThemeId],
        ['levelId', level.levelId],
      ]),
    ),

  /** `tabIndex` is the number of the step that was completed. */
  saveReadingTemplateData(tabIndex: 1 | 2 | 3, level: StepData, result: Result = {}) {
    const step = {
      articleCorrectPercent: 0,
      vocabularyTimeCost: 0,
      ...result,
      tabIndex,
      textbookId: level.textbookId,
      articleThemeId: level.articleThemeId,
      levelId: level.levelId,
      includeTestTheme: level.includeTestTheme,
    }
    const leftOut = { lastStarCount: 0, starCount: 0, articleCorrectPercent: 0, vocabularyTimeCost: 0 }
    return http.post<SavedLevel>(address('/sec/saveLevelData'), step, { leftOut })
  },
}
