export const middle = numbers => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)]
export const inMilliseconds = time => `${Math.round(time)} ms`
export const inKilobytes = bytes => `${Math.round(bytes / 1000)} kB`
/** A time as a multiple of what the same phone needs without our code, since machines differ. */
export const times = (time, bare) => `${(time / bare).toFixed(2)} ×`
