/*
 * Draws the pictures of the speaking exercises as SVG markup: score badges, the steps of a task,
 * the heads of the talkers and some small icons. Most parts are drawn around 0 0, and badge, step
 * and head give them a view with that point inside. Badges and talkers are built from lists whose
 * keys and positions end up in the file names.
 */
import { mascot } from '../mascot.mjs'
import { at, confetti, picture, star } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/**
 * The fill is switched off because SVG would otherwise fill an open curve with black.
 */
const line = (d, colour, width) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** The score stands on the plate below the mascot. */
const badge = (content, plate) =>
  picture(
    320,
    256,
    `${content}<rect x="-92" y="62" width="184" height="76" rx="38" fill="${plate}" stroke="${c.white}" stroke-width="8"/>`,
    '-170 -128 340 272',
  )

/**
 * The keys go into the file names as they are spelled. The mascot is lowered by 22, so the plate
 * from y 62, painted last, can cover its lower part.
 */
const badges = {
  harder: badge(at(0, 22, 0.86, mascot('calm')), c.sky),
  Good: badge(at(0, 22, 0.86, mascot('waving')), '#d9f7e3'),
  Great: badge(
    `${star(-124, -70, 0.8)}${star(124, -70, 0.8)}${at(0, 22, 0.86, mascot('waving'))}`,
    '#fdeaa2',
  ),
  Excellcent: badge(`${at(0, 0, 0.86, confetti(150, 120))}${at(0, 22, 0.86, mascot('cheering'))}`, c.star),
}

/**
 * The waves have their own colour; the small trumpets pass one colour twice. With its waves the
 * sign reaches further right than left, so the icons place it at x 21: at 0.44 it fills about 4 to
 * 44 of 48.
 */
const speaker = (colour, waves) => `
  <path d="M-34-14h18L8-34v68L-16 14h-18Z" fill="${colour}" stroke="${colour}" stroke-width="8" stroke-linejoin="round"/>
  ${line('M24-14q10 14 0 28M40-26q18 26 0 52', waves, 8)}`

/**
 * The curved holder reaches its lowest point at y 24, where the stand begins.
 */
const microphone = `
  <rect x="-16" y="-46" width="32" height="56" rx="16" fill="${c.wrong}"/>
  ${line('M-6-28h12M-6-16h12', c.white, 5)}
  ${line('M-30-6a30 30 0 0 0 60 0M0 24v16M-16 40h32', c.text, 7)}`

/**
 * With its ring it reaches 43 from the middle, well inside the ground of 78 that step draws.
 */
const clock = `
  <circle r="38" fill="${c.white}" stroke="${c.star}" stroke-width="10"/>
  ${line('M0-18V0l13 9', c.text, 7)}`

/** What the pupil does now, on a soft ground. */
const step = (ground, content) =>
  picture(320, 320, `<circle r="78" fill="${ground}"/>${content}`, '-80 -80 160 160')

/**
 * The five bars are 18 apart and share the middle y -4, close to that of the body, which runs from
 * -40 to 30.
 */
const bubble = `
  <path d="M-52-40h104a18 18 0 0 1 18 18v34a18 18 0 0 1-18 18H-20L-44 50V30h-8a18 18 0 0 1-18-18v-34a18 18 0 0 1 18-18Z" fill="${c.sky}"/>
  ${line('M-36 0v-8M-18 8v-24M0 14v-36M18 6v-20M36 0v-8', c.deep, 8)}`

/** Who speaks in a talk: a robot, and a pupil in one of four colours. */
const TALKERS = [c.blue, c.right, c.star, c.wrong]
/**
 * The view is 96 wide around 0 0, so a disc of 48 just touches the edges.
 */
const head = content => picture(96, 96, content, '-48 -48 96 96')
/**
 * The colour goes to the head and the ball on top, so the four robots differ in those alone.
 */
const robot = colour =>
  head(`<circle r="48" fill="${c.sky}"/>${line('M0-22v-12', c.text, 5)}<circle cy="-36" r="5" fill="${colour}"/>
    <rect x="-28" y="-22" width="56" height="46" rx="14" fill="${colour}"/><rect x="-20" y="-13" width="40" height="22" rx="11" fill="${c.white}"/>
    <circle cx="-8" cy="-2" r="4" fill="${c.text}"/><circle cx="8" cy="-2" r="4" fill="${c.text}"/>`)
/**
 * The shoulders reach down to y 52, past the disc of 48, and are cut off by the clip.
 */
const pupil = colour =>
  head(`<clipPath id="round"><circle r="48"/></clipPath><g clip-path="url(#round)"><circle r="48" fill="${c.mist}"/>
    <path d="M-34 52c0-26 14-34 34-34s34 8 34 34Z" fill="${colour}"/><circle cy="-4" r="23" fill="${c.wood}"/>
    <path d="M-25-4c-2-34 52-34 50 0-8-12-34-4-40-14-2 8-6 10-10 14Z" fill="${c.text}"/>
    <circle cx="-8" cy="1" r="2.500" fill="${c.text}"/><circle cx="8" cy="1" r="2.500" fill="${c.text}"/>${line('M-5 9q5 4 10 0', c.text, 2.5)}</g>`)
/**
 * Files count from 0, so machine_0 and person_0 are both blue. Reordering TALKERS recolours
 * existing files; adding a colour adds two.
 */
const talkers = TALKERS.flatMap((colour, index) => [
  [`public/images/oral/machine_${index}.png`, robot(colour)],
  [`public/images/oral/person_${index}.png`, pupil(colour)],
])

const mark = fill => picture(48, 48, star(24, 25, 0.95, fill))

/**
 * In the family picture the smallest mascot comes last and so stands in front of the others.
 */
export default {
  ...Object.fromEntries(
    Object.entries(badges).map(([name, drawn]) => [`public/images/oral/oral_${name}.png`, drawn]),
  ),
  ...Object.fromEntries(talkers),
  'public/images/oral/tolvaneFamily.png': picture(
    520,
    360,
    `${at(-86, 30, 0.7, mascot('calm'))}${at(96, 30, 0.7, mascot('waving'))}${at(10, 62, 0.5, mascot('cheering'))}`,
    '-200 -100 400 277',
  ),
  'public/images/oral/speekDescriptionBg.png': picture(
    480,
    360,
    `<ellipse cx="-50" cy="84" rx="120" ry="13" fill="${c.line}" opacity=".6"/>${at(-50, 0, 1, mascot('waving'))}${at(112, -96, 0.86, bubble)}`,
    '-212 -174 396 297',
  ),
  'public/images/oral/play_radio.png': step(c.sky, speaker(c.blue, c.deep)),
  'public/images/oral/prepareAnswer_1.png': step('#fff3c9', clock),
  'public/images/oral/recordingAnswer_1.png': step('#ffe3e3', microphone),
  'public/images/oral/trumpet.png': picture(48, 48, at(21, 24, 0.44, speaker(c.quiet, c.quiet))),
  'public/images/oral/blueTrumpet.png': picture(48, 48, at(21, 24, 0.44, speaker(c.action, c.action))),
  'public/images/oral/iconTolvane1.png': mark(c.star),
  'public/images/oral/iconTolvane2.png': mark(c.line),
}
