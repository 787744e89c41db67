import { colour as c } from './style.mjs'

/** Version 3 with correction level M: up to 42 characters, of which about 15% may be unreadable. */
const SIZE = 29
const DATA = 44
const CORRECTION = 26
/** The format bits, which name the correction level and the mask. */
const FORMAT = 0b101010000010010

function times(a, b) {
  let product = 0
  for (let bit = 7; bit >= 0; bit--) {
    product = (product << 1) ^ ((product >> 7) * 0x11d)
    product ^= ((b >> bit) & 1) * a
  }
  return product
}

function correctionOf(data) {
  let factors = [1]
  for (let degree = 0, root = 1; degree < CORRECTION; degree++, root = times(root, 2)) {
    const next = [...factors, 0]
    for (const [index, factor] of factors.entries()) next[index + 1] ^= times(factor, root)
    factors = next
  }
  const rest = Array(CORRECTION).fill(0)
  for (const byte of data) {
    const first = byte ^ rest.shift()
    rest.push(0)
    for (const index of rest.keys()) rest[index] ^= times(factors[index + 1], first)
  }
  return rest
}

/** The length, the text as bytes, and the two padding bytes in turn. */
function dataOf(text) {
  const bytes = [...new TextEncoder().encode(text)]
  const bits = [4, bytes.length >> 4, bytes.length & 15, ...bytes.flatMap(byte => [byte >> 4, byte & 15]), 0]
  const data = Array.from(
    { length: bits.length / 2 },
    (_, index) => (bits[2 * index] << 4) | bits[2 * index + 1],
  )
  for (let index = 0; data.length < DATA; index++) data.push(index % 2 ? 0x11 : 0xec)
  return data
}

/** A code that telephones read, `width` pixels wide with its white edge. */
export function qrCode(text, width) {
  const data = dataOf(text)
  const stream = [...data, ...correctionOf(data)]
  const fixed = new Map()
  const fix = (x, y, dark) => fixed.set(y * SIZE + x, Boolean(dark))

  for (let i = 0; i < SIZE; i++) {
    fix(6, i, i % 2 === 0)
    fix(i, 6, i % 2 === 0)
  }
  const square = (middleX, middleY, reach, light) => {
    for (let y = -reach; y <= reach; y++) {
      for (let x = -reach; x <= reach; x++) {
        const inside = middleX + x >= 0 && middleX + x < SIZE && middleY + y >= 0 && middleY + y < SIZE
        if (inside) fix(middleX + x, middleY + y, !light.includes(Math.max(Math.abs(x), Math.abs(y))))
      }
    }
  }
  for (const [x, y] of [
    [3, 3],
    [SIZE - 4, 3],
    [3, SIZE - 4],
  ])
    square(x, y, 4, [2, 4])
  square(SIZE - 7, SIZE - 7, 2, [1])

  for (let i = 0; i < 15; i++) {
    const bit = (FORMAT >> i) & 1
    if (i < 8) fix(8, i < 6 ? i : i + 1, bit)
    else fix(i === 8 ? 7 : 14 - i, 8, bit)
    if (i < 8) fix(SIZE - 1 - i, 8, bit)
    else fix(8, SIZE - 15 + i, bit)
  }
  fix(8, SIZE - 8, true)

  // The bits go up and down through pairs of columns, from the right.
  let bit = 0
  let path = ''
  const draw = (x, y) => {
    path += `M${x} ${y}h1v1h-1Z`
  }
  for (let right = SIZE - 1; right > 0; right -= 2) {
    if (right === 6) right = 5
    for (let step = 0; step < SIZE; step++) {
      const y = (right + 1) & 2 ? step : SIZE - 1 - step
      for (const x of [right, right - 1]) {
        if (fixed.has(y * SIZE + x)) continue
        const dark = (stream[bit >> 3] >> (7 - (bit & 7))) & 1
        bit++
        if (Boolean(dark) !== ((x + y) % 2 === 0)) draw(x, y)
      }
    }
  }
  for (const [place, dark] of fixed) if (dark) draw(place % SIZE, Math.floor(place / SIZE))
  return `<path transform="scale(${width / (SIZE + 8)}) translate(4 4)" fill="${c.text}" shape-rendering="crispEdges" d="${path}"/>`
}
