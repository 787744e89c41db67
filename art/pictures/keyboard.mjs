import { at, picture } from '../parts.mjs'
import { colour as c } from '../style.mjs'

const lines = (path, stroke = c.text, width = 8) =>
  `<path d="${path}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

const x = lines('M-20-12q7-10 13 2l10 22q6 12 14 2M17-17q-8-1-13 7L-7 10q-5 8-13 7')
const two = lines('M-11-11a11 11 0 1 1 19 9L-12 18h24', c.deep)
const place = '<rect x="-13" y="-18" width="26" height="36" rx="4" fill="#a9d6f0"/>'

const key = content =>
  `<rect x="-52" y="-48" width="104" height="104" rx="18" fill="#a9c6dc"/><rect x="-52" y="-54" width="104" height="104" rx="18" fill="${c.white}"/>${content}`

/** How to type a power: its key, the exponent, and the key that leaves the exponent. */
export default {
  'public/images/math/dialog/appXTips.png': picture(
    640,
    200,
    `<rect width="640" height="200" rx="28" fill="${c.sky}"/>
    ${at(88, 102, 1, key(at(-14, 12, 1, x) + at(26, -20, 0.8, place)))}
    ${lines('M166 84l16 16-16 16', c.blue)}
    <rect x="208" y="42" width="224" height="116" rx="18" fill="${c.white}" stroke="${c.blue}" stroke-width="5"/>
    ${at(286, 108, 1.1, x)}${at(330, 78, 0.9, two)}${lines('M354 56v44', c.deep, 5)}
    ${lines('M458 84l16 16-16 16', c.blue)}
    ${at(552, 102, 1, key(lines('M-24 0h48M8-16 24 0 8 16')))}`,
  ),
}
