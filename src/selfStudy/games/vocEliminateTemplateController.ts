import { reactive } from 'vue'
import { usePage } from '@/core/page'
import type { GameLevel } from '../selfStudyService'
import { useGameLevel } from './gameLevel'
import {
  answerable,
  cardIn,
  choose,
  deal,
  isCleared,
  judge,
  playable,
  type Slot,
  type WordGame,
} from './words'

/** Milliseconds, long enough to read the right answer. */
const MISSED = 1500
/** Milliseconds until the last pair has vanished. */
const VANISHING = 300

/** Words and their meanings, to be found in pairs, five pairs at a time. */
export function vocEliminateTemplateController() {
  const page = usePage<GameLevel>()

  const game: WordGame = reactive({
    vocEliminateDealData: { questionList: [], questionOptionList: [] },
    answerData: { questionTotalCount: page.data.contentCount, questionCorrectCount: 0, duration: 0 },
    matchingWordQuestions: { questionList: [], questionOptionList: [] },
  })

  const { level, keep, tell, finish } = useGameLevel(game, {
    fresh({ matchingWordQuestions }) {
      const pool = matchingWordQuestions && answerable(matchingWordQuestions)
      if (!pool?.questionList.length) return undefined
      game.answerData.questionTotalCount = pool.questionList.length
      return deal(pool)
    },
    playable,
  })

  function itemChoice<Card extends { isActive?: boolean }>(side: Slot<Card>[], card: Card) {
    if (level.phase !== 'playing' || level.feedback) return
    choose(side, card)
    const judged = judge(game)
    if (!judged) return
    if (!judged.isCorrect) tell(judged, MISSED)
    if (!isCleared(game.vocEliminateDealData)) return
    page.after(VANISHING, game.matchingWordQuestions.questionList.length ? next : finish)
  }

  function next() {
    Object.assign(game, deal(game.matchingWordQuestions))
    keep()
  }

  const column = <Card extends { isActive?: boolean }>(side: Slot<Card>[], textOf: (card: Card) => string) =>
    side.map(slot => {
      const card = cardIn(slot)
      return card && { text: textOf(card), isActive: card.isActive, choose: () => itemChoice(side, card) }
    })

  return reactive({
    level,
    /** Words on the left, meanings on the right. One that has gone leaves its place empty. */
    get columns() {
      const { questionList, questionOptionList } = game.vocEliminateDealData
      return [
        column(questionList, ({ questionText }) => questionText),
        column(questionOptionList, ({ optionText }) => optionText),
      ]
    },
  })
}
