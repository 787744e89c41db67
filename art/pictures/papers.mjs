import { mascot } from '../mascot.mjs'
import { at, confetti, picture, star, stroke } from '../parts.mjs'
import { colour as c } from '../style.mjs'

const small = fill => picture(24, 24, star(12, 12.5, 0.5, fill))
const big = content => picture(96, 96, content, '-24 -24 48 48')

/** Rays between the points of a star that has everything right. */
const rays = [0, 72, 144, 216, 288]
  .map(turn => `<g transform="rotate(${turn})">${stroke('M0 18v4', c.amber, 3)}</g>`)
  .join('')

const folder = 'public/images/selfStudy/comprehensiveSimulation'

export default {
  'public/images/selfStudy/common/icon_star_get_rect.svg': small(c.star),
  'public/images/selfStudy/common/icon_star_null.svg': small(c.line),
  [`${folder}/common/star_yellow.png`]: big(star(0, 1, 0.85)),
  [`${folder}/common/star_white.png`]: big(star(0, 1, 0.85, c.line)),
  [`${folder}/common/star_light_big.png`]: big(`${rays}${star(0, 1, 0.72)}${star(0, 1, 0.3, c.white)}`),
  'public/images/selfStudy/common/tolvane.png': picture(
    480,
    400,
    `${at(0, -30, 0.94, confetti(160, 124))}${mascot('cheering')}`,
    '-168 -178 336 280',
  ),
  /** A flag that says "me", above the pupil's own column. */
  [`${folder}/myGradesImage.svg`]: picture(
    52,
    20,
    `<path fill="${c.action}" d="M6 0h40a6 6 0 0 1 6 6v3a6 6 0 0 1-6 6H30l-4 5-4-5H6a6 6 0 0 1-6-6V6a6 6 0 0 1 6-6Z"/>${star(26, 8, 0.26, c.white)}`,
  ),
}
