import { reactive } from 'vue'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'
import { askToLeave } from '../explaining'
import { closeFailed } from '../failures'
import type { Progress } from './progress'

/** What the pupil is told about an answer. */
export interface Feedback {
  isCorrect: boolean
  /** The right answer, as markup. */
  content?: string
  questionText?: string
}

/** The state that is stored to continue a level later. */
export interface TimedGame {
  answerData: {
    questionTotalCount: number
    questionCorrectCount: number
    /** Seconds, as last kept. */
    duration: number
  }
}

interface Rules<Game, Result> {
  progress: Progress<Game>
  /** A fresh game; nothing, or a failure, when there is none to play. */
  load: () => Promise<Partial<Game> | undefined>
  /** Sends the result. */
  save: (seconds: number) => Promise<Result>
  /** Tells the pupil; the page closes afterwards. */
  saveFailed: (failure: unknown) => void
  /** Shows the result, and returns whether that has worked. */
  saved: (result: Result) => boolean | Promise<boolean>
  /** The page has closed without a result: the list below has to reload. */
  left: () => void
  /**
   * Runs an action only with a network, and returns whether it ran: for levels that can't be left or sent offline.
   * With a gate the last answer is stored, too, and can be repeated.
   */
  gate?: (action: () => unknown) => Promise<boolean | undefined>
}

/** Milliseconds, long enough to see the picture, and to read the right answer. */
const RIGHT = 1000
const WRONG = 2000

/**
 * A level against the clock. `game` is the page's own state, filled here: with what was kept of an earlier
 * visit, else with a fresh game.
 */
export function useTimedLevel<Game extends TimedGame, Result>(game: Game, rules: Rules<Game, Result>) {
  const page = usePage()
  const { progress } = rules
  /** All questions are answered: the clock stops, however long it takes to send the result. */
  let isSolved = false

  const level = reactive({
    phase: 'loading' as 'loading' | 'playing' | 'finishing' | 'done',
    seconds: 0,
    feedback: undefined as Feedback | undefined,
    get answerData(): TimedGame['answerData'] {
      return game.answerData
    },
    /** The spinner covers the level. */
    get isWaiting(): boolean {
      return this.phase === 'loading' || (this.phase === 'finishing' && !this.feedback)
    },
    // `void`, since the gate would stay busy until the pupil has answered the question.
    returnPage: () => (level.phase === 'loading' ? exit() : gate(() => void leave())),
  })

  async function gate(action: () => unknown) {
    if (rules.gate) return rules.gate(action)
    await action()
    return true
  }

  /**
   * Closes the page without a result. The list below reloads all the same: the level before may have been won just
   * now, and the server may have a result whose answer was lost.
   */
  function exit() {
    page.close()
    rules.left()
  }

  function closeEmpty(failure?: unknown) {
    closeFailed({ after: page.after, close: exit }, failure)
  }

  async function open() {
    try {
      const found = progress.read() ?? (await page.latest()(rules.load()))
      if (isEmpty(found)) return closeEmpty()
      Object.assign(game, found)
    } catch (failure) {
      return closeEmpty(failure)
    }
    const { duration, questionCorrectCount, questionTotalCount } = game.answerData
    isSolved = questionCorrectCount === questionTotalCount
    level.seconds = duration
    level.phase = 'playing'
    page.every(1000, () => {
      // The clock also runs in split screen, but not in the background, nor below another page or an alert.
      const isSeen = document.visibilityState === 'visible' && page.isInFront.value
      if (isSeen && !isSolved) level.seconds++
    })
  }

  function keep() {
    game.answerData.duration = level.seconds
    progress.write(game)
  }

  /** Shows feedback above the page for a moment. */
  const tell = (feedback: Feedback, milliseconds = feedback.isCorrect ? RIGHT : WRONG) =>
    new Promise<void>(read => {
      level.feedback = feedback
      page.after(milliseconds, () => {
        level.feedback = undefined
        read()
      })
    })

  /** After the last right answer. Only a level with a gate stores it: other finished games can't be continued. */
  async function finish(last?: Feedback) {
    level.phase = 'finishing'
    // Before the feedback, since the app may be closed meanwhile.
    if (rules.gate) keep()
    if (last) await tell(last)
    isSolved = true
    if (!(await gate(handIn))) level.phase = 'playing'
  }

  /** Also goes on when the page has closed, to clear the progress of a level that the server has. */
  async function handIn() {
    try {
      const result = await rules.save(level.seconds)
      progress.clear()
      if (!page.isOpen || !(await rules.saved(result))) exit()
    } catch (failure) {
      rules.saveFailed(failure)
      exit()
    }
    level.phase = 'done'
  }

  async function leave() {
    if (!(await askToLeave())) return
    if (level.phase === 'playing') keep()
    exit()
  }

  page.onBackButton(level.returnPage)
  open()
  return { level, keep, tell, finish }
}

export type TimedLevel = ReturnType<typeof useTimedLevel>['level']
