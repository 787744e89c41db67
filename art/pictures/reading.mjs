/*
 * Draws the covers of the reading themes and the pictures for one, two and three stars as SVG
 * markup. A theme's drawing is laid by cover over a sky, two clouds and a hill, and uses the
 * coordinates of the 480 by 320 picture itself rather than a middle of 0 0. The star pictures come
 * from MOODS instead: the place of a mood in that list gives both the number of stars and the file
 * name.
 */
import { mascot } from '../mascot.mjs'
import { at, cloud, openBook, picture, star, stroke, water } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/** The cover of a reading theme: its thing on a hill of its own colour. */
const cover = (sky, hill, content) =>
  picture(
    480,
    320,
    `<path fill="${sky}" d="M0 0h480v320H0Z"/>${cloud(92, 72, 1)}${cloud(398, 104, 0.8)}${water(480, 262, 320, 480, 360, hill)}${content}`,
  )

/**
 * The origin is the foot of the trunk, so x and y say where the tree stands. The trunk ends inside
 * the crown, which is drawn over it.
 */
const tree = (x, y, size) =>
  at(x, y, size, `${stroke('M0 0V-40', c.amber, 12)}<circle cy="-66" r="38" fill="${c.right}"/>`)

/**
 * The house is built around x 240, the middle of the cover. Its wall starts at 146, above the
 * roof's lower edge at 150, so no sky shows between them. The flag starts at 243, the edge of its
 * pole, which is 6 wide.
 */
const school = `${tree(82, 270, 1)}${tree(404, 272, 0.84)}
  <path d="M240 84 356 150H124Z" fill="${c.wrong}" stroke="${c.wrong}" stroke-width="12" stroke-linejoin="round"/>
  <rect x="136" y="146" width="208" height="132" rx="8" fill="${c.white}"/>
  <path d="M212 278v-52a28 28 0 0 1 56 0v52Z" fill="${c.blue}"/>
  <path d="M156 170h38v34h-38ZM286 170h38v34h-38Z" fill="${c.blue}" stroke="${c.blue}" stroke-width="6" stroke-linejoin="round"/>
  <circle cx="240" cy="132" r="20" fill="${c.white}"/>${stroke('M240 122v10l8 5', c.text, 5)}
  ${stroke('M240 84V36', c.amber, 6)}<path d="M243 36c14-8 24 6 40-2v26c-16 8-26-6-40 2Z" fill="${c.star}"/>`

/**
 * The bowl comes after the filling because its rim at 166 hides the filling's flat bottom at 168.
 */
const food = `${stroke('M196 104c-14-16 14-26 0-42M240 96c-14-16 14-26 0-42M284 104c-14-16 14-26 0-42', c.white, 10)}
  ${stroke('M300 150 372 74M316 158 392 88', c.amber, 9)}
  <path d="M128 168c10-40 50-44 66-32 14-18 52-18 64 0 20-14 62-6 72 32Z" fill="${c.star}"/>
  ${stroke('M160 160c4-16 22-18 30-4M214 156c2-18 30-20 34-2M274 158c6-16 24-14 30 2', c.amber, 6)}
  <circle cx="206" cy="146" r="17" fill="${c.wrong}"/><circle cx="270" cy="140" r="12" fill="${c.right}"/>
  <path d="M110 166h260c0 62-40 106-88 112h-84c-48-6-88-50-88-112Z" fill="${c.blue}"/>
  ${stroke('M128 190h224', c.white, 8)}`

/**
 * The ears come before the head, which covers their inner ends. Both glints are shifted by 4 and
 * -6 from their eyes, so the eyes look the same way.
 */
const animals = `
  <path d="M158 132 150 62l58 34ZM322 132l8-70-58 34Z" fill="${c.star}" stroke="${c.star}" stroke-width="14" stroke-linejoin="round"/>
  <path d="M240 84c66 0 104 40 104 94s-42 92-104 92-104-38-104-92 38-94 104-94Z" fill="${c.star}"/>
  ${stroke('M240 86v26M214 90v20M266 90v20', c.amber, 9)}
  <ellipse cx="200" cy="168" rx="13" ry="16" fill="${c.text}"/><ellipse cx="280" cy="168" rx="13" ry="16" fill="${c.text}"/>
  <circle cx="204" cy="162" r="5" fill="${c.white}"/><circle cx="284" cy="162" r="5" fill="${c.white}"/>
  <path d="M230 196h20l-10 11Z" fill="${c.wrong}" stroke="${c.wrong}" stroke-width="5" stroke-linejoin="round"/>
  ${stroke('M218 220q11 10 22-4 11 14 22 4', c.text, 6)}
  ${stroke('M150 196l-42-8M152 212l-42 6M330 196l42-8M328 212l42 6', c.white, 6)}`

/**
 * The red stripe ends at 380 272, the same point as the white body, so that it follows the nose of
 * the train. Changing one curve means changing the other.
 */
const travel = `
  <path d="M40 264 148 118l72 96 52-66 168 116Z" fill="${c.right}" stroke="${c.right}" stroke-width="12" stroke-linejoin="round"/>
  <path d="M148 118l30 40-18 12-14-12-16 12-12-10Z" fill="${c.white}" stroke="${c.white}" stroke-width="6" stroke-linejoin="round"/>
  <circle cx="330" cy="76" r="30" fill="${c.star}"/>
  <path d="M112 206h196c42 0 68 30 72 66H112Z" fill="${c.white}"/>
  <path d="M112 246h264c3 8 4 16 4 26H112Z" fill="${c.wrong}"/>
  <path d="M132 218h34v20h-34ZM184 218h34v20h-34ZM236 218h34v20h-34ZM290 218h18c20 0 32 8 40 20h-58Z" fill="${c.blue}" stroke="${c.blue}" stroke-width="4" stroke-linejoin="round"/>
  ${stroke('M84 284h316', c.text, 7)}`

/** Three stars in a bow; as many shine as the pupil has won. */
const stars = count =>
  [
    [-34, 6, 0.84, -14],
    [0, -6, 1.08, 0],
    [34, 6, 0.84, 14],
  ]
    .map(([x, y, size, turn], index) => star(x, y, size, index < count ? c.star : c.line, turn))
    .join('')

/** How glad the mascot is about them. */
const MOODS = ['calm', 'waving', 'cheering']

/**
 * The index counts from 0 and the files from 1. For the second mood, stars(2) lights places 0 and
 * 1 and leaves the third grey. A fourth mood would get files too, but stars draws three places at
 * most.
 */
const won = MOODS.flatMap((mood, index) => [
  [
    `public/images/selfStudy/reading/p_${index + 1}star.png`,
    picture(240, 120, stars(index + 1), '-60 -32 120 60'),
  ],
  [
    `public/images/selfStudy/reading/bg_${index + 1}star.png`,
    picture(
      480,
      400,
      `${at(0, -26, 0.94, mascot(mood))}${at(0, 68, 0.86, openBook(c.wrong))}`,
      '-168 -178 336 280',
    ),
  ],
])

/**
 * The six star pictures come from won; a new theme needs its own line here, with a sky, a hill and
 * a drawing.
 */
export default {
  ...Object.fromEntries(won),
  'server/media/resources/theme-school.svg': cover(c.sky, c.right, school),
  'server/media/resources/theme-food.svg': cover('#ffeaa6', c.wood, food),
  'server/media/resources/theme-animals.svg': cover('#d8f6e1', c.right, animals),
  'server/media/resources/theme-travel.svg': cover(c.sky, '#8fd3fd', travel),
}
