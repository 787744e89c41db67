import { expect, test } from 'vitest'
import { clockText, timeFilter } from './times'

test.each([
  [45_000, '45秒'],
  [45_517, '45秒517'],
  [500, '0秒500'],
  [60_000, '1分00秒'],
  [65_007, '1分05秒7'],
  [3_725_000, '1小时02分05秒'],
  [36_000_000, '10小时00分00秒'],
  [0, ''],
  [undefined, ''],
])('%s ms took %s', (milliseconds, text) => expect(timeFilter(milliseconds)).toBe(text))

test.each([
  [0, '0秒'],
  [59, '59秒'],
  [60, '1分00秒'],
  [3599, '59分59秒'],
  [3600, '1小时00分00秒'],
])('after %s s the clock shows %s', (seconds, text) => expect(clockText(seconds)).toBe(text))
