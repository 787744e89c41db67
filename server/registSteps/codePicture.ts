import { crc32, deflateSync } from 'node:zlib'

/** Letters that can't be confused, five points wide and seven high. */
const LETTERS: Record<string, string> = {
  A: '01110 10001 10001 11111 10001 10001 10001',
  C: '01111 10000 10000 10000 10000 10000 01111',
  E: '11111 10000 10000 11110 10000 10000 11111',
  H: '10001 10001 10001 11111 10001 10001 10001',
  K: '10001 10010 10100 11000 10100 10010 10001',
  L: '10000 10000 10000 10000 10000 10000 11111',
  P: '11110 10001 10001 11110 10000 10000 10000',
  T: '11111 00100 00100 00100 00100 00100 00100',
  X: '10001 10001 01010 00100 01010 10001 10001',
  Y: '10001 10001 01010 00100 00100 00100 00100',
}

const LENGTH = 4
const POINT = 4
const WIDTH = 122
const HEIGHT = 44
const PAPER = 0xee
const INK = 0x44

export function randomLetters() {
  const all = Object.keys(LETTERS)
  return Array.from({ length: LENGTH }, () => all[Math.floor(Math.random() * all.length)]).join('')
}

function chunk(type: string, content: Uint8Array) {
  const named = Buffer.concat([Buffer.from(type), content])
  const whole = Buffer.alloc(named.length + 8)
  whole.writeUInt32BE(content.length)
  named.copy(whole, 4)
  whole.writeUInt32BE(crc32(named), named.length + 4)
  return whole
}

/** The four letters as a grey PNG, each a little higher or lower than the one before. */
export function codePicture(code: string) {
  // Each line of a PNG starts with the number of its filter: 0 is none.
  const points = Buffer.alloc((WIDTH + 1) * HEIGHT, PAPER)
  for (let y = 0; y < HEIGHT; y++) points[y * (WIDTH + 1)] = 0
  for (const [place, letter] of [...code].entries()) {
    const top = 6 + Math.floor(Math.random() * 8)
    for (const [row, line] of LETTERS[letter].split(' ').entries()) {
      for (const [column, dot] of [...line].entries()) {
        if (dot === '0') continue
        for (let y = 0; y < POINT; y++) {
          const start = (top + row * POINT + y) * (WIDTH + 1) + 1 + 8 + place * 28 + column * POINT
          points.fill(INK, start, start + POINT)
        }
      }
    }
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(WIDTH)
  header.writeUInt32BE(HEIGHT, 4)
  header[8] = 8
  const signature = Buffer.from('89504e470d0a1a0a', 'hex')
  const chunks = [chunk('IHDR', header), chunk('IDAT', deflateSync(points)), chunk('IEND', Buffer.alloc(0))]
  return Buffer.concat([signature, ...chunks]).toString('base64')
}
