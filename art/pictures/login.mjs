import { mascot } from '../mascot.mjs'
import { picture, water } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/** The mascot looks over the edge of the form, which lies at y = 46. */
const overTheEdge = (wears, below) =>
  picture(
    240,
    196,
    `<clipPath id="a"><path d="M-150-170h300V46h-300Z"/></clipPath><g clip-path="url(#a)">${mascot('calm', { wears })}</g>${below}`,
    '-140 -156 280 229',
  )

const arm = side =>
  `<path d="M${side * 74} 40Q${side * 70} 6 ${side * 40}-5" fill="none" stroke="${c.deep}" stroke-width="33" stroke-linecap="round"/>`

const hand = side =>
  `<ellipse cx="${side * 56}" cy="49" rx="20" ry="12" fill="${c.deep}" transform="rotate(${side * -8} ${side * 56} 49)"/>`

const wave = (top, shift, fill) => water(360, top, 160, 360, shift, fill)

export default {
  'public/images/login/looking.svg': overTheEdge('', hand(-1) + hand(1)),
  'public/images/login/hiding.svg': overTheEdge(arm(-1) + arm(1), ''),

  /** Goes on without a seam to both sides. */
  'public/images/login/sea.svg': picture(
    360,
    160,
    wave(24, 60, '#bfe6fe') + wave(56, 220, c.blue) + wave(104, 120, c.deep),
  ),
}
