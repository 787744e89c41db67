/*
 * Builds the drawings for exercises and the pages around them as SVG markup while the module
 * loads. Constants and small functions supply shapes drawn around the origin, and the default
 * export puts them together under the path of the file to write, relative to the project's root.
 * art/render.mjs reads that export: a name ending in .svg is written as text, any other is drawn
 * in a browser and saved as a screenshot. So the ending of a key decides the format.
 */
import { mascot, pencil } from '../mascot.mjs'
import { at, openBook, picture, star, stroke, tile } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/**
 * Spans y 70 to 98, just inside the view of 336 by 280 units, whose lower edge lies at -178 + 280
 * = 102. It comes first in the markup, so that the figure is painted over it.
 */
const ground = `<ellipse cx="0" cy="84" rx="130" ry="14" fill="${c.line}" opacity=".6"/>`

/** The mascot on its patch of ground, at twice the size it is shown in. */
const scene = content => picture(480, 400, ground + content, '-168 -178 336 280')

/**
 * The white pages begin 12 units in from the left and run to the cover's right edge, with 7 units
 * of cover above and below them (7 + 12 + 7 = 26). As a book is 26 high, one at y 34 lies exactly
 * on one at y 60.
 */
const closedBook = (x, y, width, fill) => `
  <rect x="${x}" y="${y}" width="${width}" height="26" rx="6" fill="${fill}"/>
  <path d="M${x + 12} ${y + 7}h${width - 12}v12h-${width - 12}Z" fill="${c.white}"/>`

/** How the pupil stands in a field, from "not yet" to "splendid": each has a colour and a mouth of its own. */
const FACES = [
  [c.line, 'M-12 14h24'],
  [c.blush, 'M-13 18q13-12 26 0'],
  ['#ffd79a', 'M-12 15q6-6 12 0t12 0'],
  [c.star, 'M-14 11q14 14 28 0'],
  [c.right, 'M-17 8h34c0 24-34 24-34 0Z'],
]

/**
 * `FACES.map` hands over the index, so the order of FACES decides which file a face goes to. Only
 * the mouth at index 4 is a closed shape to be filled; the others are open lines and get a stroke.
 * If that entry moves, the number has to move with it.
 */
const face = ([fill, mouth], index) => [
  `public/images/playlist/scoreEmoji(${index}).svg`,
  picture(
    48,
    48,
    `<circle r="46" fill="${fill}"/><circle cx="-16" cy="-9" r="6" fill="${c.text}"/><circle cx="16" cy="-9" r="6" fill="${c.text}"/>
    ${index === 4 ? `<path d="${mouth}" fill="${c.text}"/>` : stroke(mouth, c.text, 6)}`,
    '-48 -48 96 96',
  ),
]

/**
 * Later shapes cover earlier ones: the body hides the feet of the antennae, and the teeth come
 * last to lie over the sheet in the mouth. The hem is six waves of 28 units, which add up to the
 * body's width of 168.
 */
const monster = `
  ${stroke('M-34-58-46-88M34-58l12-30', c.deep, 10)}<circle cx="-48" cy="-92" r="11" fill="${c.star}"/><circle cx="48" cy="-92" r="11" fill="${c.star}"/>
  <path d="M-84 80v-70a84 84 0 0 1 168 0v70q-14 14-28 0t-28 0-28 0-28 0-28 0-28 0Z" fill="${c.right}"/>
  <circle cx="-26" cy="-22" r="21" fill="${c.white}"/><circle cx="26" cy="-22" r="21" fill="${c.white}"/>
  <circle cx="-20" cy="-18" r="9" fill="${c.text}"/><circle cx="20" cy="-18" r="9" fill="${c.text}"/>
  <path d="M-52 18H52c0 52-104 52-104 0Z" fill="${c.text}"/>
  <g transform="rotate(-8)"><path d="M-30 8h56v38l-9-7-10 9-9-9-10 9-9-8-9 7Z" fill="${c.white}"/>${stroke('M-20 19h36M-20 29h22', c.line, 5)}</g>
  <path d="M-46 18h18l-9 13ZM28 18h18l-9 13Z" fill="${c.white}"/>`

/** What there is to do. */
export const sheet = `
  <rect x="-46" y="-58" width="92" height="116" rx="12" fill="${c.white}"/>
  ${stroke('M-26-32h52M-26-8h52M-26 16h28', c.line, 9)}${at(34, 34, 0.9, pencil(), -140)}`

/**
 * The cups come after the band to hide its ends, which lie at x -50 and 50, y 22.
 */
const headphones = `
  ${stroke('M-50 22v-18a50 50 0 0 1 100 0v18', c.white, 12)}
  <rect x="-64" y="10" width="30" height="46" rx="13" fill="${c.star}"/><rect x="34" y="10" width="30" height="46" rx="13" fill="${c.star}"/>`

/**
 * Each sign sits in the middle of its quarter: the quarters measure 56, so it is 28 units from
 * both dividing lines.
 */
const signs = `
  <rect x="-56" y="-56" width="112" height="112" rx="20" fill="${c.white}"/><path d="M0-56V56M-56 0H56" stroke="${c.line}" stroke-width="5"/>
  ${stroke('M-40-28h24M-28-40v24', c.blue, 9)}${stroke('M16-28h24', c.wrong, 9)}
  ${stroke('M-36 20l16 16M-20 20l-16 16', c.amber, 9)}${stroke('M16 21h24M16 35h24', c.right, 9)}`

/**
 * The scenes and `no_record(1).png` share one view of 336 by 280 units. Both 480 by 400 and 288 by
 * 240 pixels keep its ratio of 1.2, so the drawing fills them without a margin.
 */
export default {
  'public/images/playlist/practiceNewCome.png': scene(
    `${mascot('waving')}${closedBook(78, 60, 74, c.wrong)}${closedBook(84, 34, 62, c.star)}${star(-112, -100, 0.8)}`,
  ),
  'public/images/playlist/practiceNoMsg.png': scene(
    `${at(0, -14, 0.92, mascot('thinking'))}${at(0, 70, 0.8, openBook(c.blue))}`,
  ),
  'public/images/playlist/no_record(1).png': picture(
    288,
    240,
    `${ground}${mascot('calm')}${at(118, 40, 1, pencil(), 24)}`,
    '-168 -178 336 280',
  ),
  // Every device has some font for so few signs.
  'public/images/playlist/no_record_txt.svg': picture(
    240,
    40,
    `<text x="120" y="28" font-family="sans-serif" font-weight="700" font-size="20" text-anchor="middle" fill="${c.text}">选一个练习，开始闯关吧！</text>`,
  ),
  'public/images/opps1.png': scene(`${monster}${star(130, -70, 0.7)}${star(-134, -20, 0.5)}`),
  'public/images/playlist/redFlag.png': picture(
    96,
    96,
    `<path d="M26 14c18-10 30 8 52-2v38c-22 10-34-8-52 2Z" fill="${c.wrong}"/>${star(50, 32, 0.6)}${stroke('M24 10v76', c.amber, 8)}`,
  ),
  ...Object.fromEntries(FACES.map(face)),
  'server/media/resources/workbook-exercises.svg': tile(c.blue, sheet),
  'server/media/resources/workbook-listening.svg': tile(c.wrong, headphones),
  'server/media/resources/workbook-reading.svg': tile(c.right, openBook(c.star)),
  'server/media/resources/workbook-maths.svg': tile(c.star, signs),
}
