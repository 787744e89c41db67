/*
 * Draws the mascot for empty, failed and offline states, for dialogs and as a head icon, along
 * with some covers and banners, as SVG markup. Two helpers fix the frame: state adds a shadow and
 * a view of 336 by 280, the same shape as its 240 by 200 pixels, and portrait crops closer and has
 * no shadow. The remaining pictures state their own size and, where they measure from the mascot's
 * middle, their own view. What the mascot wears is drawn in its coordinates and handed to it,
 * while loose things are simply painted after it.
 */
import { mark, markPencil, mascot, pencil } from '../mascot.mjs'
import { at, cloud, confetti, openBook, picture, sleepLetters, star, water } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/** The mascot stands on a soft patch of ground; everything is measured from its middle. */
const state = (content, ground = 120) =>
  picture(
    240,
    200,
    `<ellipse cx="0" cy="82" rx="${ground}" ry="14" fill="${c.line}" opacity=".6"/>${content}`,
    '-168 -172 336 280',
  )

/**
 * The dot stands at x 1, right under the end of the stem, and not at 0. The stem's round end
 * reaches to 10.5 and the dot begins at 17, so the two stay apart.
 */
const questionMark = `<path d="M-14-20c0-20 30-20 30-1 0 13-15 13-15 26" fill="none" stroke="${c.star}" stroke-width="11" stroke-linecap="round"/><circle cx="1" cy="24" r="7" fill="${c.star}"/>`

/**
 * A lens of 23 around -36 reaches from -59 to -13. The bridge therefore starts at -14 and the side
 * piece at -60, so that both meet the rims; a new radius would need new ends for them.
 */
const glasses = `
  <path d="M-14-8Q0-16 14-8M-60-10l-17-5M60-10l17-5" fill="none" stroke="${c.text}" stroke-width="5" stroke-linecap="round"/>
  <circle cx="-36" cy="-6" r="23" fill="none" stroke="${c.text}" stroke-width="5"/><circle cx="36" cy="-6" r="23" fill="none" stroke="${c.text}" stroke-width="5"/>`

/**
 * Joined to the pencil before at is called, so that one scale of 0.9 and one turn of 222 degrees
 * apply to both. Placed separately, the two would come apart.
 */
const eraser = `<path d="M-12 4h24v10a8 8 0 0 1-8 8H-4a8 8 0 0 1-8-8Z" fill="${c.blush}"/>`

/** A pupil's yellow cap. */
const cap = `
  <path d="M-44-52C-42-84-18-96 4-94S46-78 46-50Z" fill="${c.star}"/>
  <path d="M-60-50C-36-66 40-66 62-48c-30-8-90-10-122-2Z" fill="${c.amber}" stroke="${c.amber}" stroke-width="8" stroke-linejoin="round"/>`

/** In a dialog, at twice its size there. */
const portrait = mood => picture(218, 228, mascot(mood), '-157 -180 302 316')

/**
 * Much depends on the order of painting. In newVersion the mascot stands between two waters: the
 * pale one from 134 lies behind it, and the blue one from 142 covers its lower part. In the dialog
 * picture the open door hides the doorway up to x 384, so the star at 401 sits in the strip left
 * free as far as 420. On bookPage label and disc are centred on 164, the middle of the cover
 * without its spine: from 28 to 300.
 */
export default {
  'public/images/state/empty.svg': state(`${mascot('thinking')}${at(96, -104, 0.9, questionMark, 10)}`),
  'public/images/state/error.svg': state(
    `${mascot('sad')}<path d="M96 76l22-10-3 11Z" fill="${c.wood}" stroke="${c.wood}" stroke-width="5" stroke-linejoin="round"/><path d="M119 65l9-3-6 9Z" fill="${c.text}" stroke="${c.text}" stroke-width="5" stroke-linejoin="round"/>`,
  ),
  'public/images/state/offline.svg': state(
    `${cloud(-112, -104, 0.8, c.line)}${mascot('sleeping')}${sleepLetters}`,
  ),
  'public/images/eduyun/student.svg': state(mascot('waving', { hat: cap })),
  'public/images/oral/Mascot2.png': portrait('cheering'),
  'public/images/Mascot6.png': portrait('sad'),
  'public/images/through/mark.svg': picture(
    96,
    96,
    mascot('calm', { wears: glasses, hat: cap }),
    '-170 -180 280 280',
  ),
  'public/images/default_head_icon.svg': picture(
    96,
    96,
    `<clipPath id="portrait"><circle r="120"/></clipPath>
    <circle r="120" fill="#ffeaa6"/><g clip-path="url(#portrait)">${at(0, 52, 1, markPencil + mark)}</g>`,
    '-120 -120 240 240',
  ),
  'public/images/update/newVersion.svg': picture(
    300,
    160,
    `<path d="M0 40a24 24 0 0 1 24-24h252a24 24 0 0 1 24 24v120H0Z" fill="${c.sky}"/>
    ${cloud(46, 62, 0.5)}${cloud(252, 84, 0.6)}${star(98, 40, 0.5, c.star, -12)}
    ${water(300, 134, 160, 150, 20, '#8fd3fd')}
    ${at(150, 92, 0.56, mascot('cheering'))}
    ${water(300, 142, 160, 120, 70, c.blue)}
    <circle cx="216" cy="44" r="20" fill="${c.star}"/>
    <path d="M216 54V35M207 43l9-9 9 9" fill="none" stroke="${c.white}" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/>`,
  ),
  'public/images/errorBook/pc/noErrList.png': picture(
    480,
    400,
    `<ellipse cx="0" cy="84" rx="130" ry="14" fill="${c.line}" opacity=".6"/>${at(0, -30, 1, confetti(150, 130))}${mascot('cheering')}`,
    '-168 -178 336 280',
  ),
  'public/images/templates/back_button_dialog_img.png': picture(
    480,
    300,
    `<ellipse cx="240" cy="272" rx="220" ry="16" fill="${c.line}" opacity=".6"/>
    <rect x="300" y="36" width="136" height="236" rx="14" fill="${c.amber}"/>
    <path d="M316 58a8 8 0 0 1 8-8h88a8 8 0 0 1 8 8v214H316Z" fill="${c.mist}"/>
    ${star(401, 104, 0.5, '#8fd3fd')}
    <path d="M316 52l62 20a8 8 0 0 1 6 8v196a6 6 0 0 1-8 6l-60-10Z" fill="${c.star}"/>
    <circle cx="368" cy="178" r="7" fill="${c.text}"/>
    ${at(166, 196, 0.95, mascot('waving'))}`,
  ),
  // For empty lists.
  'public/images/playlist/opps.png': picture(
    480,
    400,
    `<ellipse cx="0" cy="82" rx="120" ry="14" fill="${c.line}" opacity=".6"/>${mascot('waving')}
    ${star(-104, -96, 1, c.star, -12)}${star(-52, -140, 0.6, c.blue, 8)}${star(102, -112, 0.8, c.star, 14)}`,
    '-168 -172 336 280',
  ),
  'public/images/playlist/subjectPage.png': picture(
    240,
    240,
    `<rect width="240" height="240" rx="40" fill="${c.sky}"/>${star(52, 60, 0.8)}${star(104, 36, 0.5, c.white)}
    ${at(120, 142, 1.1, openBook(c.blue))}${at(186, 74, 0.9, pencil() + eraser, 222)}`,
  ),
  'public/images/playlist/bookPage.png': picture(
    300,
    400,
    `<path fill="${c.blue}" d="M0 0h300v400H0Z"/><path fill="${c.deep}" d="M0 0h28v400H0Z"/>
    <rect x="62" y="48" width="204" height="84" rx="16" fill="${c.white}"/>
    <path d="M90 78h148M118 104h92" stroke="${c.line}" stroke-width="12" stroke-linecap="round"/>
    <circle cx="164" cy="270" r="98" fill="${c.sky}"/>
    ${at(170, 298, 0.62, mascot('calm'))}`,
  ),
  'public/images/selfStudy/reading/bg_empty.png': picture(
    480,
    320,
    `<path fill="${c.sky}" d="M0 0h480v320H0Z"/>${cloud(90, 70, 1)}${cloud(396, 104, 0.8)}${star(330, 54, 0.8)}
    ${water(480, 232, 320, 240, 30, '#8fd3fd')}
    ${at(240, 168, 0.86, mascot('calm'))}
    ${at(244, 238, 1, openBook(c.wrong))}
    ${water(480, 276, 320, 200, 110, c.blue)}`,
  ),
}
