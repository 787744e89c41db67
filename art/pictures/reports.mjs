/*
 * Draws the mascot's moods, coins, thumbs, round badges and lesson previews as SVG markup. Each
 * mood is used twice, in a wide picture with a shadow and in a square one without. The small parts
 * follow two habits: coin and thumb are drawn in a square of 24 and badge contents in one of 64,
 * from the upper left corner, while the lesson things are drawn around 0 0 and put in place by at.
 * Mixing the two would shift a drawing out of its picture.
 */
import { mascot, pencil } from '../mascot.mjs'
import { at, cloud, confetti, openBook, picture, star, stroke } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/**
 * Drawn in the mascot's own coordinates, since it is handed over as something the mascot wears.
 * The lenses run from 12 to 62 on either side.
 */
const sunglasses = `
  ${stroke('M-62-14-78-20M62-14l16-6M-12-10q12-6 24 0', c.text, 6)}
  <path d="M-62-18h50v10a25 24 0 0 1-50 0ZM12-18h50v10a25 24 0 0 1-50 0Z" fill="${c.text}" stroke="${c.text}" stroke-width="6" stroke-linejoin="round"/>
  ${stroke('M-50-8l10-6M24-8l10-6', c.white, 5)}`

/**
 * The disc reaches from y 47 to 81 and so covers the tip of the ribbon at 60. It is joined to the
 * sunglasses as one string.
 */
const medal = `<path d="M-14 34 0 60 14 34" fill="none" stroke="${c.wrong}" stroke-width="9"/><circle cx="0" cy="64" r="17" fill="${c.star}"/>${star(0, 64, 0.42, c.white)}`

/** How the mascot takes a result, from splendid to poor. It never cries: it brings the book along. */
const MOODS = {
  cool: `${at(0, -34, 0.9, confetti(150, 120))}${mascot('cheering', { wears: sunglasses + medal })}`,
  shy: `${star(112, -104, 0.9)}${star(-112, -84, 0.6)}${mascot('waving')}`,
  humble: `${mascot('calm')}${at(118, 46, 1.1, pencil(), 24)}`,
  sob: `${at(0, -26, 0.94, mascot('waving'))}${at(0, 68, 0.86, openBook(c.star))}`,
}

/**
 * Kept out of MOODS so that the wide pictures can add it and the square ones leave it off. It has
 * to stand above moods, which reads it while the module loads. Inside lesson the same name means a
 * colour, not this shadow.
 */
const ground = `<ellipse cx="0" cy="84" rx="130" ry="14" fill="${c.line}" opacity=".6"/>`

/** On a phone the mascot stands on the coloured headline, where a shadow would only be a spot. */
const moods = Object.entries(MOODS).flatMap(([name, content]) => [
  [`public/images/playlist/${name}.png`, picture(480, 400, ground + content, '-168 -178 336 280')],
  [`public/images/playlist/app_${name}.png`, picture(264, 264, content, '-150 -170 300 300')],
])

/**
 * The rim of 11 leaves 1 free on each side of a square of 24. The larger coin keeps these numbers
 * and passes that square as its view, which enlarges it three times to 72.
 */
const coin = `<circle cx="12" cy="12" r="11" fill="${c.amber}"/><circle cx="12" cy="12" r="8.8" fill="${c.star}"/>${star(12, 12, 0.26, c.white)}`

/**
 * Fill and edge are separate so that the unpressed thumb can pass 'none' and keep its outline
 * alone. Hand and cuff share the edge at x 8.
 */
const thumb = (fill, edge) =>
  `<path d="M8 10.500 12 3c2 0 3 1.500 2.500 3.500L14 9h5.500a1.700 1.700 0 0 1 1.700 2l-1.400 7.500a2 2 0 0 1-2 1.500H8ZM3.500 10.500H8V20H3.500Z" fill="${fill}" stroke="${edge}" stroke-width="2" stroke-linejoin="round"/>`

/**
 * The disc touches all four sides of the 64 square. The content is placed from the corner, so its
 * middle is 32 32.
 */
const badge = (fill, content) => picture(64, 64, `<circle cx="32" cy="32" r="32" fill="${fill}"/>${content}`)

/**
 * The width is a radius: 14 gives a bubble 28 across and about 23 high. The tail starts in
 * proportion to it, but its own size is fixed, so it looks larger on a small bubble.
 */
const bubble = (x, y, width, fill) =>
  `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${width * 0.82}" fill="${fill}"/><path d="M${x - width * 0.6} ${y + width * 0.4}l-3 9 10-5Z" fill="${fill}"/>`

/** The preview picture of a short lesson. */
const lesson = (ground, content) =>
  picture(320, 180, `<path fill="${ground}" d="M0 0h320v180H0Z"/>${cloud(52, 40, 0.5)}${content}`)

/**
 * With half its stroke the ring reaches 50.5 from the middle. At x 104 it ends at 154.5, which
 * leaves the right half of the preview to the mascot.
 */
const clock = `<circle r="46" fill="${c.white}" stroke="${c.blue}" stroke-width="9"/>${stroke('M0-26V0l18 12', c.text, 8)}`
/**
 * The cups follow the band to cover its ends at y 22. Between them 68 stay free, and the lesson
 * puts a star there.
 */
const headphones = `${stroke('M-50 22V4a50 50 0 0 1 100 0v18', c.text, 12)}<rect x="-64" y="8" width="30" height="48" rx="13" fill="${c.wrong}"/><rect x="34" y="8" width="30" height="48" rx="13" fill="${c.wrong}"/>`
/**
 * The two cards turn by 8 degrees in opposite directions around the same point, so they lean apart
 * evenly.
 */
const cards = `
  <g transform="rotate(-8)"><rect x="-74" y="-34" width="66" height="66" rx="14" fill="${c.white}"/>${stroke('M-56-2h30', c.blue, 9)}</g>
  <g transform="rotate(8)"><rect x="8" y="-34" width="66" height="66" rx="14" fill="${c.white}"/>${stroke('M26-10h30M26 8h18', c.right, 9)}</g>`
/**
 * The flap is a stroke and the star comes last, so that it lies on the envelope's lower right
 * corner.
 */
const letter = `<rect x="-58" y="-38" width="116" height="80" rx="12" fill="${c.white}"/>${stroke('M-54-32 0 10 54-32', c.blue, 8)}${star(44, 30, 0.6)}`
/**
 * The small square of 22 marks the right angle: it starts on the left side and ends on the base at
 * y 44.
 */
const triangle = `<path d="M-60 44H60L-60-40Z" fill="${c.sky}" stroke="${c.blue}" stroke-width="9" stroke-linejoin="round"/>${stroke('M-60 22h22v22', c.text, 6)}`
/**
 * The point 40 23 lies on the circle of 46, 120 degrees from the top, and -40 23 another 120
 * degrees on. Red and yellow thus take a third each, and the white disc below shows through as the
 * last third.
 */
const pie = `<circle r="46" fill="${c.white}"/><path d="M0 0V-46A46 46 0 0 1 40 23Z" fill="${c.wrong}"/><path d="M0 0 40 23A46 46 0 0 1-40 23Z" fill="${c.star}"/>`
/**
 * The beam drops by 16 from right to left, and the pans hang at -8 and 8, also 16 apart. Both
 * pairs of cords therefore drop by 28; tilting the beam means moving the pans as well.
 */
const balance = `${stroke('M0-40v78M-28 42h56M-58-22 58-38', c.text, 8)}<path d="M-82 8h48a24 24 0 0 1-48 0ZM34-8h48a24 24 0 0 1-48 0Z" fill="${c.blue}"/>${stroke('M-58-20-78 8M-58-20-38 8M58-36 38-8M58-36 78-8', c.text, 4)}`
/**
 * The ticks are 40 apart, and the dots stand on the second and the fourth. At 1.2 times its size
 * around x 160, the line runs from 40 to 280 of the preview's 320.
 */
const numberLine = `${stroke('M-100 0H100M84-12 100 0 84 12M-60-10v20M-20-10v20M20-10v20M60-10v20', c.text, 7)}<circle cx="-20" r="13" fill="${c.wrong}"/><circle cx="60" r="13" fill="${c.right}"/>`

/**
 * Pictures with a view of 24 by 24 are enlarged to their pixel size, so the stroke of 2.4 in
 * emend_num comes out 7.2 wide at 72. The views of 336 by 280 match the shape of 480 by 400, and a
 * change to one of the two sizes calls for the other.
 */
export default {
  ...Object.fromEntries(moods),
  'public/images/playlist/tolvanecoin.svg': picture(24, 24, coin),
  'public/images/errorCorrection/tolvane_coin.png': picture(72, 72, coin, '0 0 24 24'),
  'public/images/errorCorrection/emend_num.png': picture(
    72,
    72,
    `${stroke('M5 12a7 7 0 0 1 12-5l2 2M19 12a7 7 0 0 1-12 5l-2-2', c.blue, 2.4)}${stroke('M19 4v5h-5M5 20v-5h5', c.blue, 2.4)}`,
    '0 0 24 24',
  ),
  'public/images/errorCorrection/intensive_report_empty.png': picture(
    480,
    400,
    `${ground}${at(0, -30, 0.9, confetti(150, 130))}${mascot('cheering')}`,
    '-168 -178 336 280',
  ),
  'public/images/templates/corret/noVideo.png': picture(
    480,
    400,
    `${ground}${mascot('thinking')}
    <g transform="translate(104 52)"><rect x="-44" y="-32" width="88" height="62" rx="12" fill="${c.text}"/><rect x="-35" y="-23" width="70" height="44" rx="6" fill="${c.sky}"/><path d="M-8-13 14-1-8 11Z" fill="${c.blue}" stroke="${c.blue}" stroke-width="5" stroke-linejoin="round"/></g>`,
    '-168 -178 336 280',
  ),
  'public/images/templates/corret/triangleDown.png': picture(
    48,
    48,
    `<path d="M8 15h32L24 35Z" fill="${c.action}" stroke="${c.action}" stroke-width="6" stroke-linejoin="round"/>`,
  ),
  'public/images/microVideo/app/thumb_up.svg': picture(24, 24, thumb(c.star, c.amber)),
  'public/images/microVideo/app/unthumb_up.svg': picture(24, 24, thumb('none', c.quiet)),
  'public/images/classAchievement/wechat.svg': badge(
    c.right,
    `${bubble(27, 28, 14, c.white)}${bubble(40, 37, 11, '#e7f9ed')}`,
  ),
  'public/images/classAchievement/weChat_friends.svg': badge(
    c.star,
    `<circle cx="32" cy="32" r="16" fill="none" stroke="${c.white}" stroke-width="5"/>${stroke('M32 22v20M22 32h20M25 25l14 14M39 25 25 39', c.white, 3)}`,
  ),
  'public/images/classAchievement/QQ.svg': badge(
    c.blue,
    `${bubble(32, 31, 17, c.white)}${stroke('M25 30h.1M32 30h.1M39 30h.1', c.blue, 5)}`,
  ),
  'public/images/classAchievement/QQZone.svg': badge(c.amber, star(32, 33, 0.92, c.white)),
  'public/images/microVideo/app/lesson.svg': lesson(
    c.sky,
    `<circle cx="160" cy="94" r="46" fill="${c.white}"/>${at(160, 94, 1, `<path d="M-12-20 22 0-12 20Z" fill="${c.blue}" stroke="${c.blue}" stroke-width="9" stroke-linejoin="round"/>`)}`,
  ),
  'server/media/resources/lesson-clock.svg': lesson(
    c.sky,
    `${at(104, 96, 1, clock)}${at(222, 112, 0.6, mascot('waving'))}`,
  ),
  'server/media/resources/lesson-reading.svg': lesson(
    '#ffeaa6',
    `${at(160, 92, 0.58, mascot('calm'))}${at(160, 146, 0.84, openBook(c.blue))}`,
  ),
  'server/media/resources/lesson-listening.svg': lesson(
    '#d8f6e1',
    `${at(160, 96, 1.1, headphones)}${star(160, 106, 0.9)}`,
  ),
  'server/media/resources/lesson-letter.svg': lesson(
    '#e7f9ed',
    `${at(122, 94, 1, letter)}${at(232, 108, 1, pencil(), 24)}`,
  ),
  'server/media/resources/lesson-triangle.svg': lesson('#ffeaa6', at(160, 96, 1.1, triangle)),
  'server/media/resources/lesson-pie.svg': lesson(
    c.sky,
    `${at(108, 96, 1.1, pie)}${at(226, 110, 0.6, mascot('thinking'))}`,
  ),
  'server/media/resources/lesson-balance.svg': lesson('#ffe1e1', at(160, 96, 1.1, balance)),
  'server/media/resources/lesson-number-line.svg': lesson('#e7f9ed', at(160, 100, 1.2, numberLine)),
  'server/media/resources/lesson-words.svg': lesson('#ffe1e1', `${at(160, 92, 1.2, cards)}`),
}
