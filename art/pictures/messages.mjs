import { mascot } from '../mascot.mjs'
import { at, openBook, picture, star, stroke, tile } from '../parts.mjs'
import { colour as c } from '../style.mjs'
import { sheet } from './workbooks.mjs'

const scene = content =>
  picture(
    480,
    400,
    `<ellipse cx="0" cy="84" rx="130" ry="14" fill="${c.line}" opacity=".6"/>${content}`,
    '-168 -178 336 280',
  )

const bell = `
  <path d="M-46 34c12-10 10-26 12-44a34 34 0 0 1 68 0c2 18 0 34 12 44Z" fill="${c.white}" stroke="${c.white}" stroke-width="8" stroke-linejoin="round"/>
  <circle cy="-52" r="9" fill="${c.white}"/><path d="M-16 48a16 14 0 0 0 32 0Z" fill="${c.star}"/>`

const columns = `
  <rect x="-54" y="4" width="28" height="48" rx="8" fill="${c.star}"/><rect x="-14" y="-24" width="28" height="76" rx="8" fill="${c.white}"/>
  <rect x="26" y="-52" width="28" height="104" rx="8" fill="${c.white}"/>`

const cog = `
  ${[0, 45, 90, 135].map(turn => `<rect x="-12" y="-60" width="24" height="120" rx="9" fill="${c.white}" transform="rotate(${turn})"/>`).join('')}
  <circle r="43" fill="${c.white}"/><circle r="19" fill="${c.faint}"/>`

const medal = `
  <path d="M-34-62h26L8-14-16 0ZM34-62H8L-8-14 16 0Z" fill="${c.blue}"/>
  <circle cy="22" r="40" fill="${c.white}"/>${star(0, 23, 1.2)}`

const gift = `
  <rect x="-46" y="-12" width="92" height="66" rx="10" fill="${c.white}"/><rect x="-56" y="-30" width="112" height="28" rx="9" fill="${c.white}"/>
  <path d="M-9-30H9v84H-9Z" fill="${c.wrong}"/>${stroke('M0-32C-20-34-36-46-28-56S-4-52 0-32C4-52 20-66 28-56S20-34 0-32', c.wrong, 10)}`

const sheets = `
  <rect x="-26" y="-60" width="76" height="98" rx="11" fill="${c.sky}"/><rect x="-50" y="-40" width="78" height="100" rx="11" fill="${c.white}"/>
  ${stroke('M-34-14l6 7 11-13M-34 13l6 7 11-13', c.right, 8)}${stroke('M-4-12h16M-4 15h16M-34 40h46', c.line, 8)}`

const heart = `<path d="M0 50C-84 0-56-56-26-52-10-50-2-38 0-28 2-38 10-50 26-52 56-56 84 0 0 50Z" fill="${c.white}"/>`

const question = `
  <path d="M-42-54h84a18 18 0 0 1 18 18v48a18 18 0 0 1-18 18H-2l-26 26V30h-14a18 18 0 0 1-18-18v-48a18 18 0 0 1 18-18Z" fill="${c.white}"/>
  ${stroke('M-13-26c0-18 27-17 27 0 0 11-14 11-14 20', c.blue, 9)}<circle cy="13" r="6" fill="${c.blue}"/>`

const dumpling = `
  <path d="M0-46 50 36H-50Z" fill="${c.rightDeep}" stroke="${c.rightDeep}" stroke-width="22" stroke-linejoin="round"/>
  <path d="M0-46-12 36H-50Z" fill="${c.right}" stroke="${c.right}" stroke-width="14" stroke-linejoin="round"/>
  ${stroke('M-38 4q40 22 78 0M-22-22 30 42', c.wood, 7)}`

const lantern = `
  ${stroke('M0-66v18M0 42v24', c.star, 8)}<ellipse rx="56" ry="42" fill="${c.white}"/>
  ${stroke('M0-40v80M-22-36q-18 36 0 72M22-36q18 36 0 72', c.blush, 6)}
  <rect x="-24" y="-52" width="48" height="14" rx="6" fill="${c.star}"/><rect x="-24" y="38" width="48" height="14" rx="6" fill="${c.star}"/>`

const snowflake = [0, 60, 120, 180, 240, 300]
  .map(turn => `<g transform="rotate(${turn})">${stroke('M0 0v-58M-15-52 0-38l15-14', c.white, 9)}</g>`)
  .join('')

/** By the number that stands for the kind of message. */
const ICONS = {
  1: [c.star, bell],
  2: [c.right, openBook(c.rightDeep)],
  3: [c.blue, columns],
  4: [c.faint, cog],
  5: [c.amber, medal],
  6: [c.blush, gift],
  96: [c.deep, sheets],
  97: [c.wrong, heart],
  98: [c.blue, sheet],
  99: [c.right, question],
  20190605: [c.wood, dumpling],
  20191001: [c.wrong, lantern],
  20191225: [c.deep, snowflake],
}

const envelope = `
  <rect x="-44" y="-30" width="88" height="60" rx="10" fill="${c.wood}"/>${stroke('M-38-22 0 8l38-30', c.amber, 6)}`

export default {
  ...Object.fromEntries(
    Object.entries(ICONS).map(([kind, look]) => [
      `public/images/messageCenter/messageIcon_${kind}.svg`,
      tile(...look),
    ]),
  ),
  'public/images/messageCenter/noMessage.png': scene(
    `${mascot('thinking')}${at(104, -96, 0.8, envelope, 12)}`,
  ),
  'public/images/messageCenter/homeWorkError.png': scene(
    `${mascot('waving')}${at(-112, 30, 0.72, `<rect x="-54" y="-66" width="108" height="132" rx="18" fill="${c.sky}"/>${sheet}`, -12)}${star(-92, -112, 0.8)}`,
  ),
}
