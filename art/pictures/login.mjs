import { mascot } from '../mascot.mjs'
import { cloud, picture, star, water } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/** The mascot looks over the edge of the form, which lies at y = 46. */
const overTheEdge = (wears, below) =>
  picture(
    300,
    202,
    `<clipPath id="a"><path d="M-170-170h340V46h-340Z"/></clipPath><g clip-path="url(#a)">${mascot('calm', { wears, peeking: true })}</g>${below}`,
    '-170 -156 340 229',
  )

const arm = side =>
  `<path d="M${side * 74} 40Q${side * 70} 6 ${side * 40}-5" fill="none" stroke="${c.deep}" stroke-width="33" stroke-linecap="round"/>`

const hand = side =>
  `<ellipse cx="${side * 56}" cy="49" rx="20" ry="12" fill="${c.deep}" transform="rotate(${side * -8} ${side * 56} 49)"/>`

const wave = (top, shift, fill) => water(360, top, 160, 360, shift, fill)

export default {
  'public/images/login/looking.svg': overTheEdge('', hand(-1) + hand(1)),
  'public/images/login/hiding.svg': overTheEdge(arm(-1) + arm(1), ''),

  /** Lies behind the name and the mascot. */
  'public/images/login/sky.svg': picture(
    480,
    300,
    cloud(70, 70, 0.8) +
      cloud(424, 130, 1) +
      cloud(90, 220, 0.55) +
      star(128, 132, 0.5, c.star, -12) +
      star(408, 52, 0.42, c.star, 14) +
      star(382, 218, 0.4, '#9bd8fd') +
      star(60, 148, 0.32, '#9bd8fd'),
  ),

  /** Goes on without a seam to both sides. */
  'public/images/login/sea.svg': picture(
    360,
    160,
    wave(24, 60, '#bfe6fe') + wave(56, 220, c.blue) + wave(104, 120, c.deep),
  ),
}
