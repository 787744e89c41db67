import { mascot } from '../mascot.mjs'
import { picture, star, stroke } from '../parts.mjs'
import { colour as c } from '../style.mjs'

const small = fill => picture(24, 24, star(12, 12.5, 0.5, fill))
const big = content => picture(96, 96, content, '-24 -24 48 48')

/** A star that shines by itself. */
const shining = `<circle r="24" fill="#fff1b8"/>${star(0, 1, 0.8, c.amber)}${star(0, 0, 0.7)}${stroke('M-7-3l3-5', c.white, 3)}`

const folder = 'public/images/selfStudy/comprehensiveSimulation'

export default {
  'public/images/selfStudy/common/icon_star_get_rect.svg': small(c.star),
  'public/images/selfStudy/common/icon_star_null.svg': small(c.line),
  [`${folder}/common/star_yellow.png`]: big(star(0, 1, 0.85)),
  [`${folder}/common/star_white.png`]: big(star(0, 1, 0.85, c.line)),
  [`${folder}/common/star_light_big.png`]: big(shining),
  'public/images/selfStudy/common/tolvane.png': picture(480, 400, mascot('waving'), '-168 -178 336 280'),
  /** A flag that says "me", above the pupil's own column. */
  [`${folder}/myGradesImage.svg`]: picture(
    52,
    20,
    `<path fill="${c.action}" d="M6 0h40a6 6 0 0 1 6 6v3a6 6 0 0 1-6 6H30l-4 5-4-5H6a6 6 0 0 1-6-6V6a6 6 0 0 1 6-6Z"/>${star(26, 8, 0.26, c.white)}`,
  ),
}
