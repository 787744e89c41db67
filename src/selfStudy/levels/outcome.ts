/** How a result compares with the pupil's earlier ones. */
export type Outcome = 'first' | 'record' | 'none'

/** Undefined until the earlier best has loaded. A tie is no record. */
export function outcomeOf(isFirst: boolean, isBetter: boolean | undefined): Outcome | undefined {
  if (isFirst) return 'first'
  if (isBetter === undefined) return undefined
  return isBetter ? 'record' : 'none'
}
