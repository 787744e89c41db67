import type { ReadingLevel, SavedLevel, Word, WordQuestion } from '../../src/selfStudy/reading/readingService'
import type { ReadingTheme } from '../../src/selfStudy/selfStudyService'
import type { Pupil } from '../samplePupils'
import type { Family, ReadingResult, State } from '../state'
import { READING_THEMES, type SampleLevel } from './readingThemes'
import { SERIES } from './textbooks'

const FRESH: ReadingResult = {
  wordCard: false,
  articleCorrectPercent: null,
  vocabularyTimeCost: null,
  starCount: 0,
}
/** Every pupil has passed the first level, on another day. */
const PASSED: ReadingResult = {
  wordCard: true,
  articleCorrectPercent: 67,
  vocabularyTimeCost: 75,
  starCount: 2,
}

const today = () => new Date().toDateString()

const starsFor = (percent: number, seconds: number) => {
  if (percent < 50) return 1
  return percent >= 80 && seconds <= 60 ? 3 : 2
}

/** Ids tell the place: textbook, theme, level. */
const idIn = (outer: number, index: number) => outer * 100 + index + 1
const indexOf = (id: number) => (id % 100) - 1

const wordCountOf = (html = '') =>
  html
    .replace(/<[^>]*>/g, ' ')
    .split(/\s+/)
    .filter(Boolean).length

const wordsOf = (level: SampleLevel, levelId: number): Word[] =>
  level.words.map(({ word, sound, meaning, recording, forms, examples }, index) => ({
    questionId: idIn(levelId, index),
    questionText: meaning,
    questionOptions: [{ optionText: word }],
    metaData1: examples[0] ?? null,
    metaData2: examples[1] ?? null,
    metaData3: forms,
    metaData4: `/${sound}/`,
    audioUuid: recording,
  }))

/** Asks for the meaning of a word and for the word of a meaning in turn. The place of the right option changes. */
const practiceOf = ({ words }: SampleLevel, levelId: number): WordQuestion[] =>
  words.map(({ word, meaning }, index) => {
    const asksMeaning = index % 2 === 0
    const first = (2 * index + 1) % words.length
    return {
      questionId: idIn(levelId, index),
      questionText: asksMeaning
        ? `<span style="font-size:12px">“${word}” 是什么意思？</span>`
        : `哪一个表示“${meaning}”？`,
      questionOptions: [...words.slice(first), ...words.slice(0, first)].map((option, place) => ({
        optionId: place + 1,
        optionText: asksMeaning ? option.meaning : option.word,
        isCorrect: option.word === word,
      })),
    }
  })

function reachedBy(state: State, pupil: Pupil, levelId: number) {
  const known = state.readingResults.get(pupil)?.get(levelId)
  const isFirst = indexOf(levelId) === 0 && indexOf(Math.floor(levelId / 100)) === 0
  return known ?? (isFirst ? PASSED : FRESH)
}

const starsIn = (state: State, pupil: Pupil, themeId: number) =>
  READING_THEMES[indexOf(themeId)].levels.map(
    (_, index) => reachedBy(state, pupil, idIn(themeId, index)).starCount,
  )

const sum = (numbers: number[]) => numbers.reduce((total, each) => total + each, 0)

/** With all textbooks together. */
export const readingStars = (state: State, pupil: Pupil) =>
  sum(
    SERIES.flatMap(({ homeworkTextbooks }) => homeworkTextbooks).flatMap(({ textbookId }) =>
      READING_THEMES.flatMap((_, index) => starsIn(state, pupil, idIn(textbookId, index))),
    ),
  )

/** The graded articles of every textbook, and how far each pupil has read. */
export const selfStudyReading: Family = (app, state) => {
  const api = app.basePath('/api/self-study/v1/sec')

  const scheduleOf = (stars: number[]) => `${stars.filter(Boolean).length}/${stars.length}`

  api.get('/article/getThemeLists', c => {
    const textbookId = Number(c.req.query('textbookId'))
    const stars = READING_THEMES.map((_, index) => starsIn(state, c.get('pupil'), idIn(textbookId, index)))
    const themes = READING_THEMES.map(
      ({ chineseName, englishName, picture, unlockStarCount }, index): ReadingTheme => ({
        articleThemeId: idIn(textbookId, index),
        textbookId,
        chineseName,
        englishName,
        unlocked: stars.slice(0, index).every(before => sum(before) >= unlockStarCount),
        unlockStarCount,
        sequenceNum: index + 1,
        schedule: scheduleOf(stars[index]),
        totalStarCount: sum(stars[index]),
        resourceId: picture,
      }),
    )
    return c.json({
      themes,
      unLockedThemeCount: themes.filter(({ unlocked }) => unlocked).length,
      totalThemeCount: themes.length,
      starCount: sum(stars.flat()),
    })
  })

  api.get('/article/getThemeLevels', c => {
    const textbookId = Number(c.req.query('textbookId'))
    const articleThemeId = Number(c.req.query('articleThemeId'))
    const { chineseName, englishName, levels } = READING_THEMES[indexOf(articleThemeId)]
    const stars = starsIn(state, c.get('pupil'), articleThemeId)
    return c.json({
      chineseName,
      englishName,
      totalStarCount: sum(stars),
      schedule: scheduleOf(stars),
      levelCount: levels.length,
      levels: levels.map(({ difficulty, article: { Article } }, index): ReadingLevel => {
        const levelId = idIn(articleThemeId, index)
        const { passedOn, ...reached } = reachedBy(state, c.get('pupil'), levelId)
        const preLevelScore = index && 1
        const totalScore = index && 2 * index - 1
        const isUnlocked = !index || (stars[index - 1] >= preLevelScore && sum(stars) >= totalScore)
        const isAllowTodayPlay = passedOn !== today()
        const isOpen = isUnlocked && isAllowTodayPlay
        return {
          ...reached,
          levelId,
          textbookId,
          articleThemeId,
          levelName: `第${index + 1}关`,
          articleTitle: Article?.ArticleTitle ?? '',
          difficultyLevel: difficulty,
          wordCount: wordCountOf(Article?.ArticleText),
          resourceId: '',
          isUnlocked,
          isAllowTodayPlay,
          preLevelScore,
          totalScore,
          isWordCardAllowPlay: isOpen,
          isArticleAllowPlay: isOpen && reached.wordCard,
          isWordPracticeAllowPlay: isOpen && reached.articleCorrectPercent !== null,
        }
      }),
    })
  })

  api.get('/getLevelQuestions', c => {
    const levelId = Number(c.req.query('levelId'))
    const level = READING_THEMES[indexOf(Math.floor(levelId / 100))].levels[indexOf(levelId)]
    return c.json({
      matchingReadingQuestions: {
        wordPreviewQuestionList: wordsOf(level, levelId),
        readingQuestionList: [level.article.Article],
        wordPracticeQuestionList: practiceOf(level, levelId),
      },
    })
  })

  api.post('/saveLevelData', async c => {
    const pupil = c.get('pupil')
    const { levelId, tabIndex, articleCorrectPercent, vocabularyTimeCost } = await c.req.json<
      SavedLevel & { tabIndex: number }
    >()
    const reached = { ...reachedBy(state, pupil, levelId) }
    const levels = state.readingResults.get(pupil) ?? new Map<number, ReadingResult>()
    state.readingResults.set(pupil, levels.set(levelId, reached))
    const lastStarCount = starsFor(articleCorrectPercent, vocabularyTimeCost)
    if (tabIndex === 1) reached.wordCard = true
    if (tabIndex === 2) reached.articleCorrectPercent = articleCorrectPercent
    if (tabIndex === 3) {
      Object.assign(reached, { vocabularyTimeCost, passedOn: today() })
      reached.starCount = Math.max(reached.starCount, lastStarCount)
    }
    return c.json({
      levelId,
      lastStarCount,
      starCount: reached.starCount,
      articleCorrectPercent,
      vocabularyTimeCost,
    })
  })
}
