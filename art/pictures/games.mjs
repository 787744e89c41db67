import { mascot } from '../mascot.mjs'
import { at, picture, snips, star, stroke } from '../parts.mjs'
import { colour as c } from '../style.mjs'

const MEDALS = [
  [c.star, c.amber, 'M-4-8 2-12v23'],
  ['#d5dde4', c.faint, 'M-7-7q1-6 7-6 7 0 7 6 0 5-14 18H8'],
  ['#f3b789', '#c97a45', 'M-6-10q12-6 12 2 0 6-7 7 8 0 8 7 0 8-14 4'],
]

const medal = ([fill, rim, number], index) => [
  `public/images/selfStudy/common/icon_rank${index + 1}.svg`,
  picture(
    48,
    48,
    `<path fill="${c.blue}" d="M10 2h12l8 18H18ZM38 2H26l-8 18h12Z"/><circle cx="24" cy="29" r="16" fill="${fill}" stroke="${rim}" stroke-width="3"/>
    ${at(24, 29.5, 0.72, stroke(number, c.text, 5))}`,
  ),
]

/** The mascot's word to an answer, with room for the stars that fly around it. */
const answer = mood => picture(240, 200, mascot(mood), '-168 -180 336 280')

export default {
  'public/images/selfStudy/common/icon_star_get.svg': picture(48, 48, star(24, 25, 1)),
  'public/images/selfStudy/common/icon_star_normal.svg': picture(48, 48, star(24, 25, 1, c.line)),
  'public/images/selfStudy/common/answerRight.svg': answer('cheering'),
  'public/images/selfStudy/common/answerWrong.svg': answer('thinking'),
  ...Object.fromEntries(MEDALS.map(medal)),
  ...Object.fromEntries(
    snips
      .slice(0, 6)
      .map((snip, index) => [`public/images/selfStudy/common/breadCrumb${index}.png`, picture(48, 48, snip)]),
  ),
}
