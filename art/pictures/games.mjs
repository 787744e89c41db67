/*
 * Draws the pictures of the self-study games: levels, medals, clouds, paper snips, tiles, and the
 * mascot's reactions and victories. Series are built as pairs of output path and picture, which
 * `Object.fromEntries` turns into parts of the one exported object. `SHADES` steers most of the
 * colours, and its keys also name the folders of the levels. Single symbols are drawn around 0,0,
 * so that a tile and a victory picture can share them.
 */
import { mascot } from '../mascot.mjs'
import { at, cloud, confetti, picture, star, stroke, tile } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/** Paper snips of all shapes. */
const SNIPS = [
  `<rect x="4" y="4" width="40" height="40" rx="8" fill="${c.star}"/>`,
  `<rect x="2" y="12" width="44" height="24" rx="8" fill="${c.wrong}"/>`,
  `<path d="M24 3 45 43H3Z" fill="${c.right}" stroke="${c.right}" stroke-width="5" stroke-linejoin="round"/>`,
  `<circle cx="24" cy="24" r="20" fill="${c.blush}"/>`,
  `<rect x="12" y="2" width="24" height="44" rx="8" fill="#8fd3fd"/>`,
  stroke('M8 42C4 26 24 34 24 22S42 20 40 6', c.star, 8),
]

/**
 * In order of rank, since the position gives the file name. The figures are paths, so these SVGs
 * need no font.
 */
const MEDALS = [
  [c.star, c.amber, 'M-4-8 2-12v23'],
  ['#d5dde4', c.faint, 'M-7-7q1-6 7-6 7 0 7 6 0 5-14 18H8'],
  ['#f3b789', '#c97a45', 'M-6-10q12-6 12 2 0 6-7 7 8 0 8 7 0 8-14 4'],
]

/**
 * Called by `map`, whose index starts at 0, hence the + 1. The ribbons come first so that the disc
 * covers their lower ends.
 */
const medal = ([fill, rim, number], index) => [
  `public/images/selfStudy/common/icon_rank${index + 1}.svg`,
  picture(
    48,
    48,
    `<path fill="${c.blue}" d="M10 2h12l8 18H18ZM38 2H26l-8 18h12Z"/><circle cx="24" cy="29" r="16" fill="${fill}" stroke="${rim}" stroke-width="3"/>
    ${at(24, 29.5, 0.72, stroke(number, c.text, 5))}`,
  ),
]

/** The mascot's reaction to an answer, with room for the stars that fly around it. */
const answer = mood => picture(240, 200, mascot(mood), '-168 -180 336 280')

/**
 * A new key here adds a folder with six pictures, because `checkpoints` takes its folders from
 * these keys; only `locked` is left out.
 */
const SHADES = {
  vocabularyEliminate: { planet: '#7c8cff', band: '#a9b4ff', ring: c.star },
  vocabularyConnect: { planet: '#4fc4bd', band: '#8fe0da', ring: '#ffb35c' },
  locked: { planet: '#c3ced9', band: c.line, ring: '#d5dde4' },
}

/** A level is a small planet; the stars above it are those that the pupil has won there. */
function planet({ planet: fill, band, ring }, above) {
  // Half of the ring. From left to right, sweep 1 runs over the top and sweep 0 along the bottom;
  // drawing the first before the planet and the second after it makes the ring pass behind and
  // then in front.
  const around = sweep =>
    `<path d="M-78 0A78 20 0 0 ${sweep} 78 0" fill="none" stroke="${ring}" stroke-width="9" stroke-linecap="round" transform="rotate(-12)"/>`
  // The bands run out to x = 60, beyond the radius of 52, and the clip cuts them at the planet's
  // edge. `above` comes last, so that neither planet nor ring can cover the stars or the lock.
  return picture(
    264,
    240,
    `<clipPath id="planet"><circle r="52"/></clipPath>
    ${around(1)}<circle r="52" fill="${fill}"/>
    <g clip-path="url(#planet)">${stroke('M-60-26q40 14 80-6M-50 34q60 10 110-22', band, 11)}</g>
    ${around(0)}${above}`,
    '-88 -98 176 160',
  )
}

/**
 * x, y and turn, from left to right, which is also the order in which stars are filled.
 */
const PLACES = [
  [-42, -62, -12],
  [0, -76, 0],
  [42, -62, 12],
]

/**
 * Goes in as `above` in place of the stars, so a locked level shows none.
 */
const lock = `
  ${stroke('M-12-4v-10a12 12 0 0 1 24 0v10', c.white, 8)}<rect x="-20" y="-6" width="40" height="32" rx="9" fill="${c.white}"/>
  ${stroke('M0 7v6', c.quiet, 7)}`

/**
 * `flatMap` removes just one level of nesting, so the inner pairs of path and picture survive for
 * `Object.fromEntries`. Each of the two folders gets one locked level, four passed ones and a
 * pathway, twelve pairs in all. With `won` = 2, places 0 and 1 are gold and place 2 is grey; `won`
 * = 0 leaves all three grey. The pathway's dash of 1 with round caps appears as a row of dots.
 */
const checkpoints = Object.keys(SHADES)
  .filter(name => name !== 'locked')
  .flatMap(folder => [
    [`public/images/selfStudy/${folder}/bg_checkpoint_locked.png`, planet(SHADES.locked, lock)],
    ...[0, 1, 2, 3].map(won => [
      `public/images/selfStudy/${folder}/bg_checkpoint_pass${won}.png`,
      planet(
        SHADES[folder],
        PLACES.map(([x, y, turn], place) => star(x, y, 0.72, place < won ? c.star : '#c3ced9', turn)).join(
          '',
        ),
      ),
    ]),
    [
      `public/images/selfStudy/${folder}/bg_pathway.png`,
      picture(
        288,
        176,
        `<path d="M134 4C134 52 10 36 10 84" fill="none" stroke="${SHADES[folder].band}" stroke-width="7" stroke-linecap="round" stroke-dasharray="1 14"/>`,
        '0 0 144 88',
      ),
    ],
  ])

/**
 * `mark` is drawn inside the turned group, so it tilts with its card.
 */
const card = (x, y, turn, mark) =>
  `<g transform="translate(${x} ${y}) rotate(${turn})"><rect x="-34" y="-26" width="68" height="52" rx="12" fill="${c.white}"/>${mark}</g>`

/** Two cards that belong together. */
const pair = `${card(-30, -20, -8, stroke('M-16 0h32', SHADES.vocabularyEliminate.planet, 9))}${card(30, 26, 8, stroke('M-16 0h32', SHADES.vocabularyEliminate.planet, 9))}${star(46, -38, 0.8)}`

/** Words in a row, and one that is still on its way. */
const chips = `
  <rect x="-66" y="2" width="50" height="34" rx="12" fill="${c.white}"/><rect x="-8" y="2" width="30" height="34" rx="12" fill="${c.white}"/>
  <g transform="rotate(10 50 -26)"><rect x="24" y="-46" width="46" height="34" rx="12" fill="${c.star}"/></g>
  ${stroke('M-66 52h128', c.white, 7)}`

const paper = `
  <rect x="-46" y="-58" width="92" height="116" rx="12" fill="${c.white}"/>
  ${stroke('M-26-30h30M-26-6h52M-26 18h30', c.line, 9)}${stroke('M14 26l12 12 24-30', c.right, 11)}`

/**
 * The handles come first, as the bowl has to hide their lower ends.
 */
const cup = `
  ${stroke('M-24-24h-16q0 26 20 28M24-24h16q0 26-20 28', c.amber, 8)}
  <path d="M-28-38h56v22c0 40-56 40-56 0Z" fill="${c.star}"/><path d="M-6 12h12v18h14a6 6 0 0 1 6 10h-52a6 6 0 0 1 6-10h14Z" fill="${c.amber}"/>`

/**
 * The slanting rays start at 30,30, about 42.4 from the middle, to match the 42 of the straight
 * ones. With their caps they reach 53.5, just within the box of 54.
 */
const sun = `${stroke('M0-42v-8M0 42v8M-42 0h-8M42 0h8M-30-30l-5-5M30-30l5-5M-30 30l-5 5M30 30l5 5', c.amber, 7)}<circle r="28" fill="${c.star}"/>`

/**
 * The mascot stands in front of the confetti, whose farthest piece is centred at x = 145, inside
 * the box edge at 168. Cheering raises both flippers, which leaves the lower right free for
 * `content`.
 */
const win = content =>
  picture(
    480,
    400,
    `<ellipse cx="0" cy="84" rx="130" ry="14" fill="${c.line}" opacity=".6"/>${at(0, -30, 1, confetti(150, 130))}${mascot('cheering')}${content}`,
    '-168 -178 336 280',
  )

/** The name ends in the number of the cloud. */
const clouds = [1, 2, 3, 4].map(number => [
  `public/images/selfStudy/common/cloud${number}.png`,
  picture(320, 176, cloud(80, 60, number % 2 ? 1.25 : 1.05), '0 0 160 88'),
])

/**
 * Snips are numbered from 0, medals and clouds from 1.
 */
export default {
  ...Object.fromEntries([...checkpoints, ...clouds]),
  'public/images/selfStudy/vocabularyEliminate/pic_win.png': win(at(104, 54, 0.62, pair)),
  'public/images/selfStudy/vocabularyConnect/pic_win2.png': win(at(108, 50, 0.7, cup)),
  'public/images/selfStudy/common/head_portrait.svg': picture(
    56,
    56,
    `<circle cx="28" cy="32" r="21" fill="none" stroke="${c.star}" stroke-width="4"/><path d="M16 13 14 2l8 5 6-6 6 6 8-5-2 11Z" fill="${c.star}" stroke="${c.star}" stroke-width="2" stroke-linejoin="round"/>`,
  ),
  'public/images/selfStudy/mainPage/words.svg': tile(SHADES.vocabularyEliminate.planet, pair),
  'public/images/selfStudy/mainPage/sentences.svg': tile(SHADES.vocabularyConnect.planet, chips),
  'public/images/selfStudy/mainPage/papers.svg': tile(c.blue, paper),
  'public/images/selfStudy/mainPage/cheer.png': picture(96, 96, cup, '-52 -52 104 104'),
  'public/images/selfStudy/mainPage/icon_star.png': picture(96, 96, star(24, 25, 1), '0 0 48 48'),
  'public/images/selfStudy/mainPage/icon_sun.png': picture(96, 96, sun, '-54 -54 108 108'),
  'public/images/selfStudy/common/icon_star_get.svg': picture(48, 48, star(24, 25, 1)),
  'public/images/selfStudy/common/icon_star_normal.svg': picture(48, 48, star(24, 25, 1, c.line)),
  'public/images/selfStudy/common/answerRight.svg': answer('cheering'),
  'public/images/selfStudy/common/answerWrong.svg': answer('thinking'),
  ...Object.fromEntries(MEDALS.map(medal)),
  ...Object.fromEntries(
    SNIPS.map((snip, index) => [
      `public/images/selfStudy/common/breadCrumb${index}.png`,
      picture(48, 48, snip),
    ]),
  ),
}
