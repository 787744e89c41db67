export const middle = numbers => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)]
export const inMilliseconds = time => `${Math.round(time)} ms`
export const inKilobytes = bytes => `${Math.round(bytes / 1000)} kB`
/** How many times as long as the same phone needs for something with nothing of ours in it: machines differ. */
export const times = (time, bare) => `${(time / bare).toFixed(2)} ×`
