/*
 * Draws a wide snow scene, five round pictures and two simplified app screens, and exports them by
 * output path. The figures are SVG text around 0,0, so the tree, the bag and the snowman serve
 * both the scene and a round picture, each placed and scaled by `at`. The screens are put together
 * by `screen` from `entry` and `homework`, whose fixed measures also decide where the tapping ring
 * has to lie.
 */
import { mascot, pencil } from '../mascot.mjs'
import { at, cloud, picture, star, stroke, words } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/**
 * `top` is the tip, and the base lies 46 below it whatever the width. The stroke in the fill's own
 * colour rounds the corners and adds 5 on every side.
 */
const layer = (top, width, fill) =>
  `<path d="M0 ${top} ${width} ${top + 46}H-${width}Z" fill="${fill}" stroke="${fill}" stroke-width="10" stroke-linejoin="round"/>`

/**
 * The layers go from the bottom up, so that each covers the tip of the one below: the second ends
 * at -28 + 46 = 18, over a tip at 6. Baubles come last or the green would hide them.
 */
const tree = `<rect x="-10" y="52" width="20" height="28" rx="5" fill="${c.amber}"/>
  ${layer(6, 60, c.rightDeep)}${layer(-28, 48, c.right)}${layer(-58, 34, c.rightDeep)}${star(0, -64, 0.8)}
  ${[
    [-30, 42, c.star],
    [6, 36, c.wrong],
    [34, 44, c.blue],
    [-16, 8, c.wrong],
    [16, 6, c.star],
    [2, -26, c.blue],
  ]
    .map(([x, y, fill]) => `<circle cx="${x}" cy="${y}" r="7" fill="${fill}"/>`)
    .join('')}`

/**
 * The sack begins at -38 and the ruffle ends at -42; the tie, 12 wide around -40, is drawn last
 * and closes that gap.
 */
const bag = `<path d="M-26-38C-84-6-86 76-40 78H40C86 76 84-6 26-38Z" fill="${c.wrong}"/>
  <path d="M-26-42-40-72q14 8 20-4 10 12 20 0 10 12 20 0 6 12 20 4L26-42Z" fill="${c.blush}" stroke="${c.blush}" stroke-width="5" stroke-linejoin="round"/>
  ${stroke('M-30-40H30', c.star, 12)}${star(0, 24, 1.5)}`

/**
 * The `h.1` lines are so short that only their round caps show, which makes dots 9 across for eyes
 * and buttons. The scarf follows them and lies on top.
 */
const snowman = `<circle cy="40" r="42" fill="${c.white}"/><circle cy="-22" r="31" fill="${c.white}"/>
  <path d="M-24-46H24V-76a6 6 0 0 0-6-6H-18a6 6 0 0 0-6 6Z" fill="${c.text}"/>${stroke('M-34-46H34', c.text, 9)}${stroke('M-22-56H22', c.wrong, 7)}
  ${stroke('M-11-26h.1M11-26h.1M0 30h.1M0 50h.1', c.text, 9)}<path d="M0-20 26-12 0-10Z" fill="${c.amber}"/>
  ${stroke('M-26 6Q0 18 26 6M18 10l6 24', c.wrong, 11)}${stroke('M-40 28-68 6M40 28 68 6', c.amber, 7)}`

const lantern = `${stroke('M0-82v20M0 56v14M-8 62v20M8 62v20', c.amber, 6)}
  <ellipse cy="-2" rx="66" ry="50" fill="${c.wrong}"/><ellipse cy="-2" rx="36" ry="50" fill="none" stroke="${c.blush}" stroke-width="5"/>
  <rect x="-28" y="-64" width="56" height="16" rx="6" fill="${c.star}"/><rect x="-28" y="44" width="56" height="16" rx="6" fill="${c.star}"/>${star(0, -2, 0.9)}`

const phone = `<rect x="-44" y="-74" width="88" height="148" rx="16" fill="${c.text}"/><rect x="-36" y="-62" width="72" height="124" rx="8" fill="${c.white}"/>
  ${stroke('M-22-40h44M-22-20h44M-22 0h20', c.line, 8)}${at(24, 26, 0.9, pencil(), -140)}`

/**
 * The disc leaves 4 free at the edge, and the corners stay transparent.
 */
const blessing = (ground, content) =>
  picture(240, 240, `<circle cx="120" cy="120" r="116" fill="${ground}"/>${at(120, 122, 1.05, content)}`)

const snow = places =>
  places.map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${c.white}"/>`).join('')

/** The red cap with its white rim and ball, at the foot of the mascot's pencil. */
const cap = `<path d="M-50-56C-44-96 10-108 64-84L44-56Z" fill="${c.wrong}"/><circle cx="66" cy="-80" r="13" fill="${c.white}"/>${stroke('M-50-54Q0-74 48-54', c.white, 17)}`

/** A screen of the app, as far as it takes to find one's way; `finger` is where to tap. */
const screen = (title, content, [x, y]) =>
  picture(
    540,
    900,
    `<path d="M0 0h540v900H0Z" fill="${c.mist}"/><path d="M0 0h540v100H0Z" fill="${c.white}"/>${words(270, 64, 34, title)}
    ${content}<circle cx="${x}" cy="${y}" r="62" fill="none" stroke="${c.wrong}" stroke-width="10"/>`,
  )

/**
 * `x` is the middle of the icon and of its label. Heights are fixed, so entries can only form one
 * row, with icon middles at y = 440; the first step's ring at 270,440 relies on that.
 */
const entry = (
  x,
  label,
  fill,
  content,
) => `<rect x="${x - 50}" y="390" width="100" height="100" rx="32" fill="${fill}"/>
  ${at(x, 440, 1, content)}${words(x, 536, 28, label, { weight: 500 })}`

const sheet = `<rect x="-23" y="-30" width="46" height="60" rx="7" fill="${c.white}"/>${stroke('M-12-15h24M-12-2h24M-12 11h10', c.line, 5)}`

/**
 * `y` is the top edge. The button's middle is at 438 and y + 65, so the second step's ring at
 * 438,255 belongs to the card at 190 and has to move with it. Cards are 130 high and stand 150
 * apart, which leaves 20 between them. Without `isNext` the button is pale.
 */
const homework = (
  y,
  title,
  facts,
  isNext,
) => `<rect x="28" y="${y}" width="484" height="130" rx="26" fill="${c.white}"/>
  ${words(56, y + 58, 30, title, { anchor: 'start' })}${words(56, y + 100, 24, facts, { anchor: 'start', fill: c.quiet, weight: 400 })}
  <rect x="388" y="${y + 36}" width="100" height="58" rx="29" fill="${isNext ? c.action : c.sky}"/>
  ${words(438, y + 75, 26, '去做', { fill: isNext ? c.white : c.action })}`

/**
 * In the party scene the order is the depth: sky, clouds and flakes, then the white ground, then
 * the figures standing on it. Passing `hat` also takes away the mascot's speckles, which lie where
 * the cap goes.
 */
export default {
  'public/images/doubleEgg/party.svg': picture(
    560,
    220,
    `<path d="M0 0h560v220H0Z" fill="#8fd3fd"/>${cloud(70, 56, 0.7)}${cloud(480, 44, 0.8)}
    ${snow([
      [36, 120, 5],
      [140, 30, 6],
      [196, 84, 4],
      [330, 28, 5],
      [392, 84, 6],
      [530, 110, 5],
      [424, 130, 4],
    ])}
    <path d="M0 180Q140 150 280 176T560 166V220H0Z" fill="${c.white}"/>
    ${at(118, 118, 0.95, tree)}${at(276, 136, 0.62, mascot('cheering', { hat: cap }))}${at(418, 150, 0.6, bag)}${at(492, 146, 0.66, snowman)}`,
  ),
  'public/images/doubleEgg/tree.svg': blessing(c.sky, tree),
  'public/images/doubleEgg/bag.svg': blessing('#ffeaa6', bag),
  'public/images/doubleEgg/snowman.svg': blessing('#8fd3fd', snowman),
  'public/images/doubleEgg/lantern.svg': blessing('#ffe1e1', lantern),
  'public/images/doubleEgg/phone.svg': blessing(c.sky, phone),
  'public/images/doubleEgg/step1.png': screen(
    '首页',
    `<rect x="28" y="130" width="484" height="210" rx="28" fill="#8fd3fd"/>${cloud(120, 210, 0.9)}${star(420, 200, 1.2)}${star(330, 260, 0.8, c.white)}
    ${entry(110, '视听说', c.blue, sheet)}${entry(270, '作业中心', c.star, sheet)}${entry(430, '错题本', c.blush, sheet)}
    ${homework(590, 'Unit 6 单词', '英语 · 6题')}${homework(740, '第三章 练习', '数学 · 8题')}`,
    [270, 440],
  ),
  'public/images/doubleEgg/step2.png': screen(
    '作业中心',
    `${words(40, 160, 28, '今天截止', { anchor: 'start' })}
    ${homework(190, '双蛋奇幻 party', '英语 · 10题', true)}${homework(340, 'Unit 6 单词', '英语 · 6题')}
    ${words(40, 530, 28, '明天截止', { anchor: 'start' })}${homework(560, '第三章 练习', '数学 · 8题')}${homework(710, '《春》练习', '语文 · 5题')}`,
    [438, 255],
  ),
}
