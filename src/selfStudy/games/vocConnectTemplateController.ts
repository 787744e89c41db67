import { reactive } from 'vue'
import { usePage } from '@/core/page'
import { shuffle } from '@/core/util'
import { useJudged } from '../levels/judged'
import type { GameLevel } from '../selfStudyService'
import { useGameLevel } from './gameLevel'
import { type Chip, judge, playable, type SentenceGame } from './sentences'

/** Sentences to be translated by putting their pieces in order. */
export function vocConnectTemplateController() {
  const page = usePage<GameLevel>()

  const game: SentenceGame = reactive({
    vocConnectDealData: undefined,
    answerData: {
      answerSelf: [],
      questionTotalCount: page.data.contentCount,
      questionCorrectCount: 0,
      duration: 0,
    },
    matchingSentenceQuestionList: [],
  })

  const { level, keep, tell, finish } = useGameLevel(game, {
    fresh({ matchingSentenceQuestionList: sentences = [] }) {
      const [vocConnectDealData, ...rest] = shuffle([...sentences])
      return vocConnectDealData && { vocConnectDealData, matchingSentenceQuestionList: rest }
    },
    playable,
  })

  const { shown, hold } = useJudged(level, () => ({
    sentence: game.vocConnectDealData,
    answerSelf: game.answerData.answerSelf,
  }))

  const isPlaced = ({ optionId }: Chip) => shown.value.answerSelf.some(placed => placed.optionId === optionId)

  const events = reactive({
    level,
    get sentence() {
      return shown.value.sentence
    },
    get answerSelf() {
      return shown.value.answerSelf
    },
    isPlaced,
    /** All pieces are placed, and the feedback to the sentence before has gone. */
    get canCheck(): boolean {
      const pieces = game.vocConnectDealData?.questionOptions
      return level.phase === 'playing' && !level.feedback && Boolean(pieces?.every(isPlaced))
    },
    itemOptions: (chip: Chip) => void game.answerData.answerSelf.push(chip),
    itemSelfAnswer: (place: number) => void game.answerData.answerSelf.splice(place, 1),
    check,
  })

  /** Stores the next sentence before the pupil has read the feedback: the app may be closed meanwhile. */
  function check() {
    const { vocConnectDealData: sentence, answerData, matchingSentenceQuestionList: pool } = game
    if (!sentence || !events.canCheck) return
    hold()
    const { isCorrect, translation } = judge(answerData.answerSelf)
    if (!isCorrect) pool.push(sentence)
    else {
      answerData.questionCorrectCount++
      const { questionCorrectCount, questionTotalCount } = answerData
      if (questionCorrectCount === questionTotalCount || !pool.length) return finish({ isCorrect })
    }
    game.vocConnectDealData = pool.shift()
    answerData.answerSelf = []
    keep()
    tell(isCorrect ? { isCorrect } : { isCorrect, content: translation, questionText: sentence.questionText })
  }

  return events
}
