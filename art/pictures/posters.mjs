/*
 * Draws two posters as SVG markup and exports them under their image paths. On the first, step
 * lays out a card around a drawing, and that drawing is a bubble with a white sign inside. SVG
 * paints later markup over earlier, so the order of the pieces in each template is also the order
 * of their layers.
 */
import { mascot } from '../mascot.mjs'
import { at, cloud, confetti, openBook, picture, star, water, words } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/**
 * A card hangs from y, with its disc and drawing at the middle, y + 130. Calls are 290 apart: the
 * card at 370 ends at 630, and the next starts at 660.
 */
const step = (y, number, title, text, drawing) => `
  <rect x="60" y="${y}" width="1080" height="260" rx="40" fill="${c.white}"/>
  <circle cx="170" cy="${y + 130}" r="50" fill="${c.star}"/>${words(170, y + 151, 58, number)}
  ${words(260, y + 116, 60, title, { anchor: 'start' })}
  ${words(260, y + 190, 46, text, { anchor: 'start', fill: c.quiet, weight: 400 })}
  ${at(1020, y + 130, 1, drawing)}`

/**
 * The body runs from -62 to 42, so its middle lies at -10, not 0; the headset is therefore raised
 * by 8.
 */
const bubble = (fill, content) => `
  <path d="M-70-34a28 28 0 0 1 28-28h84a28 28 0 0 1 28 28v48a28 28 0 0 1-28 28H-8l-34 30V42a28 28 0 0 1-28-28Z" fill="${fill}"/>${content}`

/**
 * The ear pads override the group's stroke width, 16 instead of 9.
 */
const headset = `<g fill="none" stroke="${c.white}" stroke-width="9" stroke-linecap="round">
  <path d="M-32 0v-6a32 32 0 0 1 64 0v6M32 6c0 14-10 20-24 20"/><path d="M-32-2v12M32-2v12" stroke-width="16"/></g>`

/**
 * Three cards end at 950 + 260 = 1210 of 1290. A fourth at 1240 would need a taller picture and
 * background.
 */
export default {
  'public/images/help/helpPad.png': picture(
    1200,
    1290,
    `<rect width="1200" height="1290" rx="48" fill="${c.sky}"/>
    ${cloud(1020, 92, 1.2)}${star(610, 84, 1)}${star(1090, 236, 0.8)}
    ${at(250, 244, 1.1, mascot('waving'))}
    ${words(420, 196, 72, '遇到问题别着急', { anchor: 'start', fill: c.action })}
    ${words(420, 272, 48, '三个办法都能帮到你', { anchor: 'start' })}
    ${step(370, '1', '联系老师', '作业和题目的问题，先问问老师', bubble(c.right, `<path d="M-30-10l18 18L28-30" transform="translate(0 2)" fill="none" stroke="${c.white}" stroke-width="12" stroke-linecap="round" stroke-linejoin="round"/>`))}
    ${step(660, '2', '联系在线客服', '登录、网络有问题，找客服', bubble(c.blue, at(0, -8, 1, headset)))}
    ${step(950, '3', '意见反馈', '有好主意，写下来告诉我们', bubble(c.wrong, `<path d="M-38-26h76M-38-2h44" stroke="${c.white}" stroke-width="12" stroke-linecap="round"/>`))}`,
  ),
  'server/media/advert.png': picture(
    750,
    1334,
    `<path fill="${c.star}" d="M0 0h750v1334H0Z"/>
    <circle cx="375" cy="800" r="330" fill="#fdde72"/>
    ${cloud(110, 120, 1.3)}${cloud(640, 96, 1)}
    ${words(375, 300, 160, '读书周', { fill: c.deep })}
    ${words(375, 408, 70, '开始啦')}
    ${words(375, 482, 40, '每天读一篇，一起攒星星', { weight: 500 })}
    ${at(375, 790, 1, confetti(310, 240))}
    ${at(375, 830, 2, mascot('cheering'))}
    ${at(385, 1000, 2.2, openBook(c.wrong))}
    ${water(750, 1096, 1334, 420, 120, c.blue)}${water(750, 1176, 1334, 360, 40, c.deep)}`,
  ),
}
