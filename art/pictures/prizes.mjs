/*
 * Draws the prizes and the award pictures as SVG markup. A prize is drawn around the point 0 0 and
 * entered in PRIZES with a ground colour; pictures then turns the entry into two files, the prize
 * alone and the prize beside the mascot, by placing the same drawing at two sizes. The export
 * joins those pairs with the gift and the two scenes. Within a drawing, later shapes cover earlier
 * ones, which is how ends and joints are hidden.
 */
import { mark, mascot, pencil } from '../mascot.mjs'
import { at, confetti, openBook, picture, star, stroke } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/**
 * Pale grounds for PRIZES, not the strong colours of the drawings: blue here is c.sky, while the
 * shapes below use c.blue.
 */
const [blue, yellow, green, red] = [c.sky, '#ffeaa6', '#d8f6e1', '#ffe1e1']

/**
 * The pencils come first so that the case hides their lower ends. The term i % 2 sets them in turn
 * at -22 and -32, which keeps the row uneven.
 */
const pencilCase = `
  ${[-44, -16, 14, 42].map((x, i) => at(x, -22 - (i % 2) * 10, 1, pencil())).join('')}
  <path d="M-88-30H88V44a22 22 0 0 1-22 22H-66a22 22 0 0 1-22-22Z" fill="${c.blue}"/><path d="M-88-30H88V-8H-88Z" fill="${c.deep}"/>
  ${stroke('M-72-19H72', c.white, 5)}<rect x="44" y="-26" width="14" height="34" rx="6" fill="${c.star}"/>${star(-24, 30, 0.9)}`

/**
 * Five turns of 72 degrees make the full 360. A patch corner at 20 -78 lies about 80.5 from the
 * centre, just outside the ball of 80, so football has to clip the panels.
 */
const panels = [0, 72, 144, 216, 288]
  .map(
    turn =>
      `<g transform="rotate(${turn})">${stroke('M0-26v-20', c.text, 6)}<path d="M-20-78h40L13-46h-26Z" fill="${c.text}"/></g>`,
  )
  .join('')
/**
 * The clip is found by its id, which must be unique within a picture. The ball occurs once in each
 * of its two pictures.
 */
const football = `<clipPath id="ball"><circle r="80"/></clipPath><circle r="80" fill="${c.white}"/>
  <g clip-path="url(#ball)"><path d="M0-28 27-9 17 23H-17L-27-9Z" fill="${c.text}" stroke="${c.text}" stroke-width="6" stroke-linejoin="round"/>${panels}</g>`

/**
 * The side seams start about 78 from the centre, just inside the radius of 80. A control point 40
 * to the side bends a seam by half of that, from -54 to -34 at its middle.
 */
const basketball = `<circle r="80" fill="${c.amber}"/>
  ${stroke('M0-78V78M-78 0H78M-54-56q40 56 0 112M54-56q-40 56 0 112', c.text, 6)}`

/**
 * The white pages run to the right edge of their covers, 84 and 80, and stop short on the left,
 * which leaves a spine. The two closed books meet at y 26.
 */
const storyBooks = `
  <rect x="-84" y="26" width="168" height="44" rx="10" fill="${c.blue}"/><path d="M-62 36H84v24H-62Z" fill="${c.white}"/>
  <rect x="-70" y="-14" width="150" height="40" rx="10" fill="${c.right}"/><path d="M-50-5H80v22H-50Z" fill="${c.white}"/>
  ${at(0, -46, 0.86, openBook(c.wrong))}`

/**
 * The handle is drawn first, since its ends at x 54 must vanish under the body, which reaches 62.
 */
const mug = `${stroke('M54-24c44-8 44 58 0 50', c.deep, 17)}
  <path d="M-66-62H62V44a24 24 0 0 1-24 24H-42a24 24 0 0 1-24-24Z" fill="${c.blue}"/><circle cx="-2" cy="4" r="44" fill="${c.white}"/>${at(-2, 6, 0.4, mark)}`

/**
 * The yellow middle panel touches the hem at -30, 0 and 30, the same points as the red canopy.
 * Move one hem and the other must follow.
 */
const umbrella = `${stroke('M0-70v128c0 24 34 24 34 0', c.text, 9)}
  <path d="M-92 8C-92-50-50-78 0-78S92-50 92 8Q77-8 61 8 46-8 30 8 15-8 0 8-15-8-30 8-46-8-61 8-77-8-92 8Z" fill="${c.wrong}"/>
  <path d="M-30 8C-30-40-18-70 0-78 18-70 30-40 30 8 15-8 0 8 0 8S-15-8-30 8Z" fill="${c.star}"/>`

/**
 * The wide rectangle lies behind the body and shows 22 on either side, as pockets.
 */
const backpack = `${stroke('M-22-62c0-34 44-34 44 0', c.rightDeep, 11)}
  <rect x="-86" y="0" width="172" height="58" rx="22" fill="${c.rightDeep}"/>
  <path d="M-64-10c0-78 128-78 128 0v62a22 22 0 0 1-22 22H-42a22 22 0 0 1-22-22Z" fill="${c.right}"/>
  <rect x="-44" y="8" width="88" height="50" rx="14" fill="${c.white}"/>${stroke('M-30 24h60', c.right, 6)}${star(0, -28, 0.8)}`

/**
 * The front cover spans -78 to 72, so its middle is -3; y - 3 centres the rings on it. They run
 * from -76 to -54 and so straddle the cover's left edge at -62.
 */
const notebook = `<rect x="-56" y="-78" width="124" height="156" rx="14" fill="${c.deep}"/><rect x="-62" y="-78" width="118" height="150" rx="14" fill="${c.star}"/>
  <rect x="-22" y="-50" width="62" height="40" rx="9" fill="${c.white}"/>${stroke('M-10-30h38', c.line, 6)}
  ${[-54, -27, 0, 27, 54].map(y => stroke(`M-76 ${y - 3}h22`, c.text, 7)).join('')}${stroke('M-22 22h62M-22 46h40', c.amber, 7)}`

/**
 * A crayon is 26 wide and they stand 30 apart. The offset of -73 centres the five: the first
 * begins at -73 and the last ends at 47 + 26 = 73. The box follows, to cover their feet.
 */
const crayons = `
  ${[c.wrong, c.star, c.right, c.blue, c.blush]
    .map(
      (fill, i) =>
        `<path d="M${i * 30 - 73} 20v-70l6-26h14l6 26v70Z" fill="${fill}" stroke="${fill}" stroke-width="3" stroke-linejoin="round"/>`,
    )
    .join('')}
  <path d="M-86-14H86V56a14 14 0 0 1-14 14H-72a14 14 0 0 1-14-14Z" fill="${c.white}"/>${star(-34, 28, 0.8, c.wrong)}${star(0, 28, 0.8)}${star(34, 28, 0.8, c.blue)}`

/**
 * The red diamond lies under two opposite yellow quarters, and the white spars come last to cover
 * the seams between the colours.
 */
const kite = `${stroke('M0 50c-30 14 26 24-6 40', c.text, 5)}
  <path d="M0-88 62-14 0 58-62-14Z" fill="${c.wrong}" stroke="${c.wrong}" stroke-width="8" stroke-linejoin="round"/>
  <path d="M0-88 62-14H0ZM0 58-62-14H0Z" fill="${c.star}"/>${stroke('M0-88V58M-62-14H62', c.white, 5)}`

/**
 * The land is not clipped, so its outline has to stay within 62 of the globe's centre at 0 -14.
 */
const globe = `${stroke('M48-70a84 84 0 0 1-96 122', c.amber, 11)}${stroke('M-8 62v16M-46 82h76', c.amber, 13)}
  <circle cy="-14" r="62" fill="${c.blue}"/>
  <path d="M-50-40c20-24 52-28 56-12 4 14-22 14-20 30s-18 16-28 4-16-12-8-22ZM12 4c16-10 42-4 40 8-8 18-24 30-36 30-14-8-18-28-4-38Z" fill="${c.right}"/>`

/**
 * The upper brick must stay last: it covers the inner studs of the lower two. Bricks are 76 by 48
 * with gaps of 4, as from -2 to 2 in the lower row and from 18 to 22 between the rows.
 */
const bricks = [
  [-78, 22, c.blue],
  [2, 22, c.star],
  [-38, -30, c.wrong],
]
  .map(
    ([x, y, fill]) =>
      `<rect x="${x}" y="${y}" width="76" height="48" rx="8" fill="${fill}"/><path d="M${x + 12} ${y}v-10h18v10ZM${x + 46} ${y}v-10h18v10Z" fill="${fill}" stroke="${fill}" stroke-width="4" stroke-linejoin="round"/>`,
  )
  .join('')

/**
 * The beam is painted before the shade, so the shade hides where the light begins.
 */
const lamp = `<rect x="-62" y="62" width="92" height="16" rx="8" fill="${c.text}"/>${stroke('M-16 62-44-8 14-52', c.text, 11)}
  <path d="M26 22 96 74-16 78Z" fill="${c.star}" opacity=".35"/>
  <path d="M2-74 68-16a50 50 0 0 1-64 34C-16-8-24-46 2-74Z" fill="${c.wrong}" transform="rotate(-6 20 -30)"/>`

/**
 * The star sits at y 11, the middle of the white band from -14 to 36.
 */
const bottle = `<rect x="-24" y="-88" width="48" height="32" rx="10" fill="${c.deep}"/>
  <rect x="-44" y="-56" width="88" height="138" rx="26" fill="${c.right}"/><path d="M-44-14h88v50h-88Z" fill="${c.white}"/>${star(0, 11, 0.9)}`

/**
 * The tilt is on the group, so the parts keep upright coordinates. The blue wave is not clipped;
 * it repeats the card's bottom edge at 60 and its corner radius of 20 instead.
 */
const card = `<g transform="rotate(-8)"><rect x="-92" y="-58" width="184" height="118" rx="20" fill="${c.deep}"/>
  <path d="M-92 10C-40-20 30 50 92-8v48a20 20 0 0 1-20 20H-72a20 20 0 0 1-20-20Z" fill="${c.blue}"/>
  ${star(-54, -22, 1)}${stroke('M-20-28h76M-20-10h44', c.white, 9)}${at(56, 26, 0.26, mark)}</g>`

/**
 * The star sits on the frame's upper right corner, so it is drawn after both rectangles.
 */
const film = `<rect x="-88" y="-58" width="176" height="116" rx="22" fill="${c.text}"/><rect x="-70" y="-42" width="140" height="84" rx="12" fill="${c.sky}"/>
  <path d="M-18-24 26 0-18 24Z" fill="${c.wrong}" stroke="${c.wrong}" stroke-width="10" stroke-linejoin="round"/>${star(74, -56, 1)}`

/**
 * A key becomes part of two file names; its value is the ground colour and the drawing. At half
 * size around x 184, a scene leaves 56 to the right edge, so a drawing may reach 112 from its
 * middle. The pencil case, -88 to 88, lands at 32 to 208 alone and at 140 to 228 in the scene.
 */
const PRIZES = {
  'pencil-case': [yellow, pencilCase],
  football: [green, football],
  basketball: [blue, basketball],
  books: [yellow, storyBooks],
  toy: [red, at(4, 14, 0.66, mascot('waving'))],
  'toy-glad': [yellow, at(4, 16, 0.62, mascot('cheering'))],
  'toy-asleep': [blue, at(4, 14, 0.66, mascot('sleeping'))],
  mug: [red, mug],
  umbrella: [blue, umbrella],
  backpack: [yellow, backpack],
  notebook: [green, notebook],
  crayons: [blue, crayons],
  kite: [green, kite],
  globe: [yellow, globe],
  bricks: [green, bricks],
  lamp: [blue, lamp],
  bottle: [red, bottle],
  card: [yellow, card],
  film: [green, film],
}

/**
 * Covers exactly 240 by 240, so it suits only pictures of that size.
 */
const ground = fill => `<path d="M0 0h240v240H0Z" fill="${fill}"/>`

/** Each prize by itself, and in the company of the mascot. */
const pictures = Object.entries(PRIZES).flatMap(([name, [fill, content]]) => [
  [`server/media/resources/prize-${name}.svg`, picture(240, 240, ground(fill) + at(120, 120, 1, content))],
  [
    `server/media/resources/prize-${name}-scene.svg`,
    picture(
      240,
      240,
      `${ground(c.mist)}<ellipse cx="120" cy="204" rx="104" ry="14" fill="${fill}"/>
      ${at(90, 154, 0.55, mascot('cheering'))}${at(184, 160, 0.5, content)}`,
    ),
  ],
])

/**
 * The ribbon crosses lid and box in one piece, from -38 to 70, and so must follow both.
 */
const gift = `
  <rect x="-62" y="-14" width="124" height="84" rx="12" fill="${c.wrong}"/><rect x="-72" y="-38" width="144" height="34" rx="11" fill="${c.blush}"/>
  <path d="M-12-38h24V70h-24Z" fill="${c.star}"/>${stroke('M0-42C-26-46-46-64-36-76S-6-70 0-42C6-70 26-88 36-76S26-46 0-42', c.star, 12)}`

const heart = `<path d="M0 34C-56 0-38-38-18-36-8-34-2-26 0-20 2-26 8-34 18-36 38-38 56 0 0 34Z" fill="${c.wrong}"/>`

/**
 * The view of 336 by 280 has the 6 to 5 shape of 480 by 400. It ends at y 102, just below the
 * shadow, which ends at 98.
 */
const scene = content =>
  picture(
    480,
    400,
    `<ellipse cx="0" cy="84" rx="130" ry="14" fill="${c.line}" opacity=".6"/>${content}`,
    '-168 -178 336 280',
  )

/**
 * The 19 prizes give 38 entries. On an equal path a later entry would replace an earlier one.
 */
export default {
  ...Object.fromEntries(pictures),
  // Stands in for the picture of a prize that has none.
  'public/images/awardCenter/prize.svg': picture(240, 240, ground(c.sky) + at(120, 124, 1, gift)),
  'public/images/awardCenter/appNoWish.png': scene(`${mascot('thinking')}${at(108, -92, 1, heart, 10)}`),
  'public/images/awardCenter/appNoChange.png': scene(
    `${at(-16, -30, 0.8, confetti(150, 120))}${at(-20, 4, 0.9, mascot('waving'))}${at(116, 42, 0.6, gift)}`,
  ),
}
