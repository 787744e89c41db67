/** How a result compares with the pupil's earlier ones. */
export type Outcome = 'first' | 'record' | 'none'

/** Nothing is said before the earlier best has arrived. A tie is no record. */
export function outcomeOf(isFirst: boolean, isBetter: boolean | undefined): Outcome | undefined {
  if (isFirst) return 'first'
  if (isBetter === undefined) return undefined
  return isBetter ? 'record' : 'none'
}
