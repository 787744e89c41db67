import { reactive } from 'vue'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'
import { lifecycle } from '@/platform/lifecycle'
import { isMultiWindow } from '@/platform/multiWindow'
import { closeFailed } from '../failures'
import type { Progress } from './progress'
import { askToLeave } from '../asking'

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
  /** Says so; the page has closed. */
  saveFailed: (failure: unknown) => void
  saved: (result: Result) => unknown
  /** The list below has to load again. */
  left: () => void
  /**
   * For levels that are left and handed in with a network only. Their last answer is kept, too, and can be
   * given again.
   */
  gate?: (action: () => unknown) => Promise<void>
}

/** Long enough to see the face, and to read the right answer. */
const RIGHT = 1000
const WRONG = 2000

/**
 * A level against the clock. `game` is the page's own state, filled here: with what was kept of an earlier
 * visit, else with a fresh game.
 */
export function timedLevel<Game extends TimedGame, Result>(game: Game, rules: Rules<Game, Result>) {
  const page = usePage()
  const { progress, gate = async action => void (await action()) } = rules
  let isAway = false

  const level = reactive({
    phase: 'loading' as 'loading' | 'playing' | 'finishing' | 'done',
    seconds: 0,
    feedback: undefined as Feedback | undefined,
    get answerData(): TimedGame['answerData'] {
      return game.answerData
    },
    /** Nothing can be seen of the level: the clock stands, too. */
    get isWaiting(): boolean {
      return this.phase === 'loading' || (this.phase === 'finishing' && !this.feedback)
    },
    // A question that is left open must not keep the gate closed.
    returnPage: () => (level.phase === 'loading' ? page.close() : gate(() => void leave())),
  })

  async function open() {
    try {
      const found = progress.read() ?? (await page.latest()(rules.load()))
      if (isEmpty(found)) return closeFailed(page, undefined)
      Object.assign(game, found)
    } catch (failure) {
      return closeFailed(page, failure)
    }
    level.seconds = game.answerData.duration
    level.phase = 'playing'
    page.every(1000, () => {
      if (!isAway && !level.isWaiting && level.phase !== 'done') level.seconds++
    })
  }

  /** Beside another app the pupil still sees the level; and where the device can't tell, the clock runs on. */
  async function pauseInBackground() {
    if (await isMultiWindow().catch(() => true)) return
    page.untilGone(lifecycle.onPause(() => (isAway = true)))
    page.untilGone(lifecycle.onResume(() => (isAway = false)))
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
    await gate(handIn)
    // Nothing went out without a network.
    if (level.phase === 'finishing') level.phase = 'playing'
  }

  /** Goes on without the page: what the server has must not be played again. */
  async function handIn() {
    try {
      const result = await rules.save(level.seconds)
      progress.clear()
      if (page.isOpen) await rules.saved(result)
      else rules.left()
    } catch (failure) {
      if (!page.isOpen) return
      page.close()
      rules.saveFailed(failure)
    } finally {
      level.phase = 'done'
    }
  }

  async function leave() {
    if (!(await askToLeave())) return
    if (level.phase === 'playing') keep()
    rules.left()
    page.close()
  }

  page.onBackButton(level.returnPage)
  pauseInBackground()
  open()
  return { level, keep, tell, finish }
}

export type TimedLevel = ReturnType<typeof timedLevel>['level']
