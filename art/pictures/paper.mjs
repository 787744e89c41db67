import { mascot, pencil } from '../mascot.mjs'
import { at, cloud, picture, star, words } from '../parts.mjs'
import { colour as c } from '../style.mjs'

const RULES = [0, 1, 2, 3, 4, 5, 6, 7]

/** A written sheet, its middle at 0,0. */
const sheet = (content = '', fill = c.white, edge = c.line) => `
  <rect x="-150" y="-200" width="300" height="400" rx="14" fill="${fill}" stroke="${edge}" stroke-width="4"/>
  ${RULES.map(line => `<path d="M-126 ${-138 + line * 44}h252" stroke="${edge}" stroke-width="3"/>`).join('')}
  ${content}`

const line = (row, text, { x = -118, fill = c.text, size = 34 } = {}) =>
  words(x, -148 + row * 44, size, text, { fill, anchor: 'start', weight: 500 })

const strokes = (path, colour, width) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

const badge = (colour, path) => `<circle r="32" fill="${colour}"/>${strokes(path, c.white, 9)}`
const right = badge(c.rightDeep, 'M-14 1l10 11L15-11')
const wrong = badge(c.wrongDeep, 'M-11-11l22 22M11-11l-22 22')

/** Pages of a carousel, which are large on a tablet. */
const page = content => picture(600, 800, content)
const standard = content => page(at(300, 400, 1.7, sheet(content)))

const sample = ['library', 'weather', 'breakfast', 'dictionary', 'hospital', 'subway', 'neighbour', 'weekend']
const written = sample.map((word, row) => line(row, `${row + 1}. ${word}`)).join('')

/** How a photograph should be, above how it should not be. */
const compared = (good, bad) =>
  page(`
  ${[
    [good, right, 206],
    [bad, wrong, 594],
  ]
    .map(
      ([content, mark, y], index) => `
      <clipPath id="view${index}"><rect x="-210" y="-170" width="420" height="340" rx="24"/></clipPath>
      <g transform="translate(300 ${y})"><g clip-path="url(#view${index})">
        <rect x="-210" y="-170" width="420" height="340" fill="#c99c66"/>${content}</g>
        <rect x="-210" y="-170" width="420" height="340" rx="24" fill="none" stroke="${c.text}" stroke-width="12"/>
        ${at(206, 150, 1.1, mark)}</g>`,
    )
    .join('')}`)
const photographed = at(0, 0, 0.74, sheet(written))

const icon = (colour, content, size = 24) =>
  picture(
    size,
    size,
    `<g fill="none" stroke="${colour}" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round">${content}</g>`,
    '0 0 24 24',
  )
const arrows = '<path d="M19.500 12a7.500 7.500 0 1 1-2.300-5.400M19.500 3.500v4h-4"/>'

/** Like the other states of a page. */
const state = content =>
  picture(
    240,
    200,
    `<ellipse cx="0" cy="82" rx="130" ry="14" fill="${c.line}" opacity=".6"/>${content}`,
    '-168 -172 336 280',
  )
const small = at(
  104,
  -4,
  0.36,
  sheet(
    RULES.map(row => strokes(`M-118 ${-156 + row * 44}h${150 + ((row * 67) % 80)}`, c.faint, 12)).join(''),
  ),
  8,
)

const ROOM = 'public/images/templates/wordDictation'

export default {
  [`${ROOM}/01writeCode1.png`]: standard(written),
  [`${ROOM}/01writeCode2.png`]: standard(`
    ${line(1, 'weather')}${line(2, 'library')}${at(104, -84, 0.9, right)}
    <g letter-spacing="-9" font-style="italic" transform="rotate(-7 -118 60)">${line(5, 'weather', { fill: c.quiet })}${line(6, 'library', { fill: c.quiet })}</g>
    ${at(104, 92, 0.9, wrong)}`),
  [`${ROOM}/01writeCode3.png`]: standard(`
    ${line(1, '1. library')}${line(3, '2. wether', { fill: c.quiet })}${strokes('M-84-28h110', c.wrongDeep, 5)}
    ${line(4, '    weather')}${at(104, 18, 0.9, right)}${line(6, '3. breakfast')}`),
  [`${ROOM}/01writeCode4.png`]: standard(
    [
      ['g', 'q'],
      ['r', 'v'],
      ['i', 'r'],
      ['n', 'm'],
      ['u', 'll'],
    ]
      .map(
        ([one, other], row) =>
          line(row + 1, one, { x: -74, size: 40 }) + line(row + 1, other, { x: 46, size: 40 }),
      )
      .join(''),
  ),
  [`${ROOM}/photoDesc1.png`]: compared(photographed, at(20, 30, 0.74, sheet(written), 32)),
  [`${ROOM}/photoDesc2.png`]: compared(
    photographed,
    `${photographed}${at(-84, 120, 2, pencil(), 50)}${at(110, -60, 1, `<rect x="-60" y="-40" width="150" height="90" rx="12" fill="${c.wrong}"/>${star(10, 0, 1)}`, -20)}`,
  ),
  [`${ROOM}/photoDesc3.png`]: compared(
    photographed,
    `${photographed}<path d="M-210-170h420v340h-420Z" fill="${c.text}" opacity=".72"/>`,
  ),
  [`${ROOM}/write_standard_image.png`]: picture(
    560,
    420,
    `<ellipse cx="280" cy="384" rx="250" ry="22" fill="${c.line}" opacity=".6"/>
    ${at(376, 204, 0.86, sheet(written), 6)}${at(170, 274, 1.04, mascot('cheering'))}`,
  ),
  [`${ROOM}/icon_Writing.svg`]: icon(
    c.action,
    '<path d="M4.500 19.500l1-4.500L16 4.500l3.500 3.500L9 18.500ZM13.500 7l3.500 3.500M13 20.500h7"/>',
  ),
  [`${ROOM}/play.svg`]: icon(
    c.white,
    '<path d="M4 9.500v5h3.500L12 18.500v-13L7.500 9.500ZM15.500 9a4.200 4.200 0 0 1 0 6M18 6.500a7.800 7.800 0 0 1 0 11"/>',
    72,
  ),
  [`${ROOM}/add.svg`]: icon(
    c.action,
    '<path d="M4.500 8h3.300l1.400-2.500h5.600L16.200 8h3.300v11h-15ZM12 10.500v5.500M9.200 13.300h5.600"/>',
    40,
  ),
  [`${ROOM}/icon_successful.svg`]: picture(64, 64, right, '-32 -32 64 64'),
  [`${ROOM}/icon_failure.svg`]: picture(64, 64, wrong, '-32 -32 64 64'),
  [`${ROOM}/icon_delete.svg`]: picture(
    24,
    24,
    `<circle cx="12" cy="12" r="11" fill="${c.text}" stroke="${c.white}" stroke-width="2"/>${strokes('M8.500 8.500l7 7M15.500 8.500l-7 7', c.white, 2.2)}`,
  ),
  [`${ROOM}/icon_refresh.svg`]: icon(c.star, arrows),
  [`${ROOM}/icon_refresh_normal.svg`]: icon('#ddd', arrows),
  [`${ROOM}/icon_Network.svg`]: state(
    `${cloud(-112, -104, 0.8, c.line)}${strokes('M-124-96l24 24M-100-96l-24 24', c.wrong, 7)}${at(-13, 0, 1, mascot('sad'))}${small}`,
  ),
  [`${ROOM}/icon_Analyzing failed.svg`]: state(
    `${at(-13, 0, 1, mascot('thinking'))}${small}${at(128, 50, 0.8, wrong)}`,
  ),
  [`${ROOM}/sheet.svg`]: picture(
    240,
    320,
    sheet(
      RULES.map(row => strokes(`M-118 ${-156 + row * 44}h${110 + ((row * 67) % 110)}`, c.quiet, 8)).join(''),
    ),
    '-152 -202 304 404',
  ),
  'public/images/writing/default_img.png': picture(
    240,
    240,
    `<path fill="${c.mist}" d="M0 0h240v240H0Z"/><path d="M30 190l56-70 38 44 26-28 60 54Z" fill="#8fd3fd"/>
    <circle cx="168" cy="76" r="20" fill="${c.star}"/>${strokes('M128 36l-16 54 22 26-18 44 14 40', c.white, 14)}`,
  ),
}
