/*
 * Exports five coloured tiles and five other pictures by output path. The tile symbols are drawn
 * around 0,0, as `tile` moves them to its middle and enlarges them by 1.25. The scenes with the
 * mascot are cropped by a `box` instead, and rely on drawing order: the ground lies behind the
 * figure, the book or the glass in front.
 */
import { mascot, pencil } from '../mascot.mjs'
import { at, openBook, picture, star, stroke, tile } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/**
 * The ends of each upper arc are about 47.1 apart, just under the 48 that a radius of 24 can span.
 * Moved further apart, they would make the renderer enlarge the arc.
 */
const heart = fill =>
  `<path fill="${fill}" d="M0 44C-30 24-46 8-46-14A24 24 0 0 1 0-24 24 24 0 0 1 46-14C46 8 30 24 0 44Z"/>`

/**
 * The two lines fill the upper half, so `content` belongs below y = 0.
 */
const sheet = content =>
  `<rect x="-42" y="-54" width="84" height="108" rx="12" fill="${c.white}"/>${stroke('M-24-30h48M-24-10h48', c.line, 8)}${content}`

/** A wrong answer that is written again. */
const again = `${sheet(stroke('M-16 18l32 24M16 18l-32 24', c.wrong, 9))}${at(44, 40, 0.8, pencil(), -140)}`

/**
 * Turned by -14 around 30,0, the third book has its lowest corner near y = 39, level with the
 * upright ones at 38.
 */
const shelf = `
  <rect x="-54" y="-46" width="28" height="84" rx="6" fill="${c.wrong}"/><rect x="-22" y="-36" width="28" height="74" rx="6" fill="${c.white}"/>
  <g transform="rotate(-14 30 0)"><rect x="14" y="-44" width="28" height="80" rx="6" fill="${c.star}"/></g>
  ${stroke('M-60 46H60', c.white, 9)}`

const ground = `<ellipse cx="0" cy="84" rx="150" ry="13" fill="${c.line}" opacity=".6"/>`

/** An empty magnifying glass. */
const glass = `<circle r="30" fill="${c.sky}" stroke="${c.star}" stroke-width="10"/>${stroke('M24 24l30 30', c.amber, 14)}`

/**
 * The box of the list picture is 196 high for 176 pixels, so the drawing shrinks to about 0.9 and
 * is centred, with empty strips at both sides.
 */
export default {
  'public/images/errorBook/list.svg': picture(
    208,
    176,
    `${at(-6, 10, 0.74, mascot('calm'))}${at(10, 66, 0.86, openBook(c.wrong))}`,
    '-104 -96 208 196',
  ),
  'public/images/errorBook/again.svg': tile(c.blush, again),
  'public/images/errorBook/units.svg': tile(c.blue, shelf),
  'public/images/errorBook/favourites.svg': tile(c.star, heart(c.wrong)),
  'public/images/errorBook/reading.svg': tile(c.right, at(0, 4, 0.8, openBook(c.star))),
  'public/images/errorBook/more.svg': tile(c.blue, sheet(`${at(0, 28, 0.8, star(0, 0, 1))}`)),
  'public/images/errorBook/experience.svg': picture(
    48,
    48,
    `<circle cx="24" cy="24" r="22" fill="${c.blue}"/>${star(24, 24, 0.7, c.star)}`,
  ),
  'public/images/errorBook/books.svg': picture(
    24,
    24,
    `<g fill="none" stroke="${c.text}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M5 19.500V6a2.500 2.500 0 0 1 2.500-2.500H19v14H7a2 2 0 0 0 0 4h12M9 8h6"/></g>`,
  ),
  'public/images/errorBook/end.svg': picture(
    300,
    140,
    `${ground}${at(0, 14, 0.8, mascot('cheering'))}${star(-116, 0, 0.8)}${star(112, -40, 0.6, c.blue, 12)}${at(108, 50, 0.7, openBook(c.blue))}`,
    '-210 -94 420 196',
  ),
  'public/images/app/null-data.png': picture(
    480,
    400,
    `${ground}${mascot('thinking')}${at(104, 40, 0.9, glass)}`,
    '-168 -178 336 280',
  ),
}
