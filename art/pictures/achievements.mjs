/*
 * Draws three progress rings, a lock and eight round badges, and exports them as one object that
 * maps each output path to what `picture` returns. The symbols are SVG text drawn around 0,0, and
 * `badge` sets one on a shared base of three discs. The extension in a path changes nothing in the
 * drawing.
 */
import { pencil } from '../mascot.mjs'
import { at, openBook, picture, star, stroke } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/** Three stages around a badge: those behind the pupil, and the one under way. */
const ring = stage => {
  // The circumference, about 691. A third is 230, and 32 less leaves a dash of 198; the round caps
  // add 8 at either end, so a gap of 16 stays in sight.
  const length = 2 * Math.PI * 110
  // The gap after the dash is a full circumference, so one circle shows a single arc. Starting at
  // -82 degrees, just past twelve o'clock, centres a gap at the top.
  const arc = (index, fill) =>
    `<circle r="110" fill="none" stroke="${fill}" stroke-width="16" stroke-linecap="round" stroke-dasharray="${length / 3 - 32} ${length}" transform="rotate(${index * 120 - 82})"/>`
  // Stage 1 gives `c.right`, the pale green, then `c.line`.
  const fills = [0, 1, 2].map(index => (index < stage ? c.right : index === stage ? '#b9f0cb' : c.line))
  return picture(240, 240, fills.map((fill, index) => arc(index, fill)).join(''), '-120 -120 240 240')
}

/**
 * Nothing is clipped, so `content` has to keep within 58 of the middle to stay on the inner disc.
 */
const badge = (fill, content) =>
  picture(
    160,
    160,
    `<circle r="78" fill="${c.amber}"/><circle r="70" fill="${c.star}"/><circle r="58" fill="${fill}"/>${content}`,
    '-80 -80 160 160',
  )

/**
 * The pencil points up from its foot, so a turn of -140 aims its tip down and to the left.
 */
const sheet = `<rect x="-26" y="-34" width="52" height="68" rx="8" fill="${c.white}"/>
  ${stroke('M-14-18h28M-14-3h28M-14 12h12', c.line, 6)}${at(22, 16, 0.56, pencil(), -140)}`

const headphones = `${stroke('M-30 12V2a30 30 0 0 1 60 0v10', c.white, 8)}
  <rect x="-38" y="6" width="18" height="30" rx="8" fill="${c.star}"/><rect x="20" y="6" width="18" height="30" rx="8" fill="${c.star}"/>`

const microphone = `<rect x="-13" y="-38" width="26" height="46" rx="13" fill="${c.white}"/>
  ${stroke('M-24-6a24 24 0 0 0 48 0M0 18v14M-13 33h26', c.white, 7)}`

const calendar = `<rect x="-32" y="-28" width="64" height="60" rx="11" fill="${c.white}"/><path d="M-32-17a11 11 0 0 1 11-11h42a11 11 0 0 1 11 11v5h-64Z" fill="${c.wrong}"/>
  ${stroke('M-13 10l9 9L14 1', c.right, 8)}`

const repair = `<rect x="-30" y="-32" width="60" height="64" rx="9" fill="${c.white}"/>
  ${stroke('M-17-17-3-3M-3-17-17-3', c.wrong, 7)}${stroke('M-9 13l8 8L18 0', c.right, 8)}`

const signs = `${stroke('M-30-16h22M-19-27v22M10-16h22', c.white, 8)}${stroke('M-28 14l16 16M-12 14l-16 16M10 17h22M10 29h22', c.white, 8)}`

/** On the edge of the badge: what it will be stays in sight. */
const lock = at(
  36,
  34,
  0.56,
  `<circle r="40" fill="${c.white}"/>${stroke('M-13-8v-7a13 13 0 0 1 26 0v7', c.quiet, 7)}
  <rect x="-22" y="-9" width="44" height="34" rx="9" fill="${c.quiet}"/>${stroke('M0 5v7', c.white, 6)}`,
)

/**
 * The stage is the position in the list, not the percentage: 60 leads to `ring(1)`.
 */
export default {
  ...Object.fromEntries(
    [30, 60, 100].map((percent, stage) => [
      `public/images/personalCenter/appFix/achievement_${percent}.png`,
      ring(stage),
    ]),
  ),
  'public/images/personalCenter/appFix/achievement_locked.svg': picture(120, 120, lock, '-60 -60 120 120'),
  'server/media/resources/badge-homework.svg': badge(c.blue, sheet),
  'server/media/resources/badge-reading.svg': badge(c.right, at(0, 0, 0.56, openBook())),
  'server/media/resources/badge-listening.svg': badge(c.wrong, headphones),
  'server/media/resources/badge-speaking.svg': badge(c.deep, microphone),
  'server/media/resources/badge-medal.svg': badge(c.wrong, star(0, 0, 1.7)),
  'server/media/resources/badge-days.svg': badge('#8fd3fd', calendar),
  'server/media/resources/badge-repair.svg': badge(c.deep, repair),
  'server/media/resources/badge-maths.svg': badge(c.right, signs),
}
