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

/** All that it takes to play a level on another time. */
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
  /** Hands the level in. */
  save: (seconds: number) => Promise<Result>
  /** Says so; the page closes. */
  saveFailed: (failure: unknown) => void
  /** Tells whether the pupil sees the result. */
  saved: (result: Result) => boolean | Promise<boolean>
  /** The list below has to load again. */
  left: () => void
  /**
   * For levels that are left and handed in with a network only; tells whether the action ran. Their last answer
   * is kept, too, and can be given again.
   */
  gate?: (action: () => unknown) => Promise<boolean | undefined>
}

/** Long enough to see the face, and to read the right answer. */
const RIGHT = 1000
const WRONG = 2000

/**
 * A level against the clock. `game` is the page's own state, filled here: with what was kept of an earlier
 * visit, else with a fresh game.
 */
export function useTimedLevel<Game extends TimedGame, Result>(game: Game, rules: Rules<Game, Result>) {
  const page = usePage()
  const { progress } = rules
  /** Every answer is known: whatever becomes of the way to the server, it costs the pupil no time. */
  let isSolved = false

  const level = reactive({
    phase: 'loading' as 'loading' | 'playing' | 'finishing' | 'done',
    seconds: 0,
    feedback: undefined as Feedback | undefined,
    get answerData(): TimedGame['answerData'] {
      return game.answerData
    },
    /** Nothing can be seen of the level. */
    get isWaiting(): boolean {
      return this.phase === 'loading' || (this.phase === 'finishing' && !this.feedback)
    },
    // A question that is left open must not keep the gate closed.
    returnPage: () => (level.phase === 'loading' ? exit() : gate(() => void leave())),
  })

  async function gate(action: () => unknown) {
    if (rules.gate) return rules.gate(action)
    await action()
    return true
  }

  /**
   * Every way out but the one to the result. The pupil may have come from a level that was won just now, and the
   * server may have a result whose answer was lost.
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
      // Beside another app the pupil still sees the level, but not below another page or a notice.
      const isSeen = document.visibilityState === 'visible' && page.isInFront.value
      if (isSeen && !isSolved) level.seconds++
    })
  }

  function keep() {
    game.answerData.duration = level.seconds
    progress.write(game)
  }

  /** Covers the page for a moment. */
  const tell = (feedback: Feedback, milliseconds = feedback.isCorrect ? RIGHT : WRONG) =>
    new Promise<void>(read => {
      level.feedback = feedback
      page.after(milliseconds, () => {
        level.feedback = undefined
        read()
      })
    })

  /** After the last right answer. A finished game is no progress: nobody could play it on. */
  async function finish(last?: Feedback) {
    level.phase = 'finishing'
    // At once: the app may be closed before the pupil has read what is said about it.
    if (rules.gate) keep()
    if (last) await tell(last)
    isSolved = true
    if (!(await gate(handIn))) level.phase = 'playing'
  }

  /** Goes on without the page: what the server has must not be played again. */
  async function handIn() {
    try {
      const result = await rules.save(level.seconds)
      progress.clear()
      if (!page.isOpen || !(await rules.saved(result))) exit()
    } catch (failure) {
      if (page.isOpen) rules.saveFailed(failure)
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
