import { listen } from '@/core/broadcast'
import { keptKeys } from './player/saves/savedRecord'
import { unfinishedKeys } from './player/saves/unfinished'

/** Settles once nothing is brought home any more. */
let atHome: Promise<unknown> = Promise.resolve()

listen('signedIn', () => {
  // The player's code is loaded only when something waits.
  if (!keptKeys().length && !unfinishedKeys().length) return
  const work = import('./bringHome').then(({ bringHome }) => bringHome())
  atHome = Promise.allSettled([atHome, work])
})
listen('signingOut', lastWork => void lastWork.push(atHome))
