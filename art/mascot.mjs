import { colour as c } from './style.mjs'

/*
 * The mascot is a young narwhal whose tusk is a pencil. It sits upright, about 240 wide and 250 high,
 * with its middle at 0,0 and the ground at y = 80.
 */

const shut = d => `<path d="${d}" fill="none" stroke="${c.text}" stroke-width="6" stroke-linecap="round"/>`

const openEye = (x, y = -6) => `
  <ellipse cx="${x}" cy="${y}" rx="11" ry="13" fill="${c.text}"/>
  <circle cx="${x + 3}" cy="${y - 4}" r="4.5" fill="${c.white}"/>`

const eyes = {
  open: openEye(-36) + openEye(36),
  up: openEye(-28, -14) + openEye(44, -14),
  glad: shut('M-47-2q11-14 22 0') + shut('M25-2q11-14 22 0'),
  asleep: shut('M-47-6q11 11 22 0') + shut('M25-6q11 11 22 0'),
}

const mouths = {
  smile: shut('M-10 8q10 10 20 0'),
  laugh: `<path d="M-15 6h30c1 24-31 24-30 0Z" fill="${c.text}"/><path d="M-9 19c4-6 14-6 18 0-4 6-14 6-18 0Z" fill="${c.wrong}"/>`,
  unsure: shut('M-10 13q5-7 10-2t10-3'),
  sad: shut('M-10 15q10-10 20 0'),
  breath: `<ellipse cx="0" cy="12" rx="5" ry="6" fill="${c.text}"/>`,
}

/** The pencil stands on 0,0 and points up; `broken` has lost its tip. */
export const pencil = ({ broken = false } = {}) => `
  <path d="M-12 6V-44H12V6Z" fill="${c.star}"/>
  <path d="M-12-6 12-20v12L-12 6ZM-12-30 12-44v12L-12-18Z" fill="${c.amber}"/>
  ${
    broken
      ? `<path d="M-12-44-9-56-4-51 1-60 5-52 9-57 12-44Z" fill="${c.wood}" stroke="${c.wood}" stroke-linejoin="round"/>`
      : `<path d="M-12-44-3-71q3-6 6 0L12-44Z" fill="${c.wood}"/><path d="M-6-62-3-71q3-6 6 0l3 9Z" fill="${c.text}"/>`
  }`

const raised = side => `
  <path transform="translate(${side * 68} 2) scale(${side} 1) rotate(-50)" fill="${c.deep}"
    d="M-6-14C20-22 50-16 62 0c5 8 0 13-8 13C34 14 12 18-6 14Z"/>`

const resting = side => `
  <path transform="scale(${side} 1)" fill="${c.blue}" d="M82.6 22.9C80.1 37.8 74 49.7 64.9 58.7 57 65 48 68 41 67c-9-1-10-9-4-13 9-6 13-13 13-24Z"/>`

const tail = `
  <path fill="${c.deep}" d="M-6 80C-66 84-122 76-126 32c0-9 14-9 16 0 5 18 30 24 60 18Z"/>
  <path fill="${c.deep}" d="M-120 44c-18 0-31-13-33-30-1-8 5-11 12-8 10 5 17 11 21 19 4-8 11-14 21-19 7-3 13 0 12 8-2 17-15 30-33 30Z"/>`

const speckles = `<path d="M-46-46h.1M-30-58h.1M-28-42h.1" stroke="${c.deep}" stroke-width="8" stroke-linecap="round"/>`

const brows = `<path d="M-48-24l16-7M48-24l-16-7" stroke="${c.text}" stroke-width="5" stroke-linecap="round"/>`

/** What the moods are made of; `up` names the raised flippers: -1 left, 1 right. */
const moods = {
  calm: { eyes: 'open', mouth: 'smile', up: [] },
  waving: { eyes: 'open', mouth: 'laugh', up: [1] },
  cheering: { eyes: 'glad', mouth: 'laugh', up: [-1, 1] },
  thinking: { eyes: 'up', mouth: 'unsure', up: [] },
  sad: { eyes: 'open', mouth: 'sad', up: [], extra: brows, broken: true },
  sleeping: { eyes: 'asleep', mouth: 'breath', up: [] },
}

const outline = 'M0-80C50-80 84-44 84 6S52 80 0 80-84 56-84 6-50-80 0-80Z'

/** The blue rim keeps the pale belly apart from a white page. */
const body = `
  <path fill="${c.blue}" d="${outline}"/>
  <path fill="${c.sky}" d="M-75.7 44C-50 22 50 22 75.7 44 63 68.2 36.4 80 0 80S-63 68.2-75.7 44Z"/>
  <path fill="none" stroke="${c.blue}" stroke-width="5" d="${outline}"/>`

const cheeks = `<path d="M-62 14h8M54 14h8" stroke="${c.blush}" stroke-width="14" stroke-linecap="round"/>`

/**
 * `wears` is drawn over the face, `hat` over the foot of the pencil. One that is `peeking` over an edge has
 * its flippers there, and its tail high enough to be seen whole.
 */
export const mascot = (mood = 'calm', { wears = '', hat = '', peeking = false } = {}) => {
  const m = moods[mood]
  return `
  ${peeking ? `<g transform="translate(0 -34)">${tail}</g>` : tail}${m.up.map(raised).join('')}
  <g transform="translate(0 -74) rotate(8)">${pencil(m)}</g>
  ${body}${hat || speckles}${cheeks}${eyes[m.eyes]}${mouths[m.mouth]}${m.extra ?? ''}${wears}
  ${[-1, 1]
    .filter(side => !peeking && !m.up.includes(side))
    .map(resting)
    .join('')}`
}

/** The head alone, plain enough to be read at 32 pixels: the product mark, without its pencil. */
export const mark = `${body}
  <path d="M-32-4v2M32-4v2" stroke="${c.text}" stroke-width="24" stroke-linecap="round"/>
  <path d="M-28-8h.1M36-8h.1" stroke="${c.white}" stroke-width="9" stroke-linecap="round"/>
  <path d="M-11 14q11 11 22 0" fill="none" stroke="${c.text}" stroke-width="7" stroke-linecap="round"/>`

export const markPencil = `<g transform="translate(0 -72) scale(1.2) rotate(8)">${pencil()}</g>`
