import { colour as c } from './style.mjs'

/** A whole picture. `box` is the part of the drawing that it shows, when that is not its size in pixels. */
export const picture = (width, height, content, box = `0 0 ${width} ${height}`) => ({
  width,
  height,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${box}">${content}</svg>`,
})

export const at = (x, y, size, content, turn = 0) =>
  `<g transform="translate(${x} ${y}) scale(${size})${turn ? ` rotate(${turn})` : ''}">${content}</g>`

export const stroke = (d, colour, width) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** A coloured square that stands for one thing among others: a workbook, a kind of message. */
export const tile = (fill, content) =>
  picture(240, 240, `<rect width="240" height="240" rx="52" fill="${fill}"/>${at(120, 120, 1.25, content)}`)

/** Lettering, for pictures that become PNG only: a pupil's device may lack the font. */
export const words = (x, y, size, text, { fill = c.text, anchor = 'middle', weight = 700 } = {}) => `
  <text x="${x}" y="${y}" font-family="Noto Sans CJK SC" font-weight="${weight}" font-size="${size}" text-anchor="${anchor}"
    fill="${fill}" ${size > 40 ? `stroke="${fill}" stroke-width="${size / 28}" stroke-linejoin="round"` : ''}>${text}</text>`

const starShape = 'M0-20 6-8 19-6 10 4 12 17 0 11-12 17-10 4-19-6-6-8Z'

export const star = (x, y, size, fill = c.star, turn = 0) =>
  at(
    x,
    y,
    size,
    `<path d="${starShape}" fill="${fill}" stroke="${fill}" stroke-width="6" stroke-linejoin="round"/>`,
    turn,
  )

export const cloud = (x, y, size, fill = c.white) =>
  at(
    x,
    y,
    size,
    `<path d="M-44 20a18 18 0 0 1 2-36 28 28 0 0 1 52-8 22 22 0 0 1 34 20 12 12 0 0 1-2 24Z" fill="${fill}"/>`,
  )

/** Water from `top` down to `bottom`, over the whole width, with crests `length` apart. */
export const water = (width, top, bottom, length, shift, fill) => {
  const height = length / 10
  const crests = Math.ceil((width + shift) / length)
  return `<path fill="${fill}" d="M${-shift} ${top}${`q${length / 4} ${-height} ${length / 2} 0t${length / 2} 0`.repeat(crests)}V${bottom}H${-shift}Z"/>`
}

/** Small stars and paper snips to both sides above a middle, for joy. */
export const confetti = (radiusX, radiusY) =>
  [c.star, c.right, c.wrong, c.blue, c.star, c.right, c.wrong, c.star]
    .map((fill, i) => {
      const angle = Math.PI * (1.08 + i * 0.08 + (i > 3 ? 0.28 : 0))
      const far = i % 2 ? 1 : 0.84
      const x = Math.round(Math.cos(angle) * radiusX * far)
      const y = Math.round(Math.sin(angle) * radiusY * far)
      return i % 3 === 0
        ? star(x, y, 0.6, fill, i * 20)
        : `<rect x="${x - 5}" y="${y - 8}" width="10" height="16" rx="4" fill="${fill}" transform="rotate(${i * 40} ${x} ${y})"/>`
    })
    .join('')

/** A book that stands open towards the reader, its middle at 0,0. */
export const openBook = (cover = c.wrong) => `
  <path fill="${cover}" d="M0 34C-24 22-50 20-74 26a6 6 0 0 1-8-6V-26a8 8 0 0 1 8-8h148a8 8 0 0 1 8 8v46a6 6 0 0 1-8 6C50 20 24 22 0 34Z"/>
  <path fill="${c.white}" d="M0 22C-22 10-46 8-70 12v-52c24-4 48 0 70 12 22-12 46-16 70-12v52C46 8 22 10 0 22Z"/>
  <path fill="none" stroke="${c.line}" stroke-width="5" stroke-linecap="round" d="M0-26v44M-56-24q22-1 42 8M-56-8q22-1 42 8M56-24q-22-1-42 8M56-8q-22-1-42 8"/>`

export const sleepLetters = `
  <path fill="none" stroke="${c.blue}" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"
    d="M76-78h20L76-54h20M108-112h14l-14 18h14"/>`
