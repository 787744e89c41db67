/*
 * Exports the first-use guides as one object, put together by spreading what `guide` returns for
 * each name. A call gives the sketch for the first picture and, if there is a second, its two
 * lines of text. Sketches are drawn around 0,0 in strokes from `line`, and `mark` centres them;
 * `speech` sets the text in a bubble beside the mascot.
 */
import { mascot } from '../mascot.mjs'
import { at, picture, words } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/*
 * First-use guides lie on a dark veil. The first picture of a step marks the thing itself with a quick
 * drawing, the second says what it is for. Both are drawn at twice the size at which they are shown.
 */

const line = (d, colour = c.white, width = 6) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** A ring as a hand draws it: its ends cross. */
const ring = (rx, ry) =>
  line(
    `M${-rx * 0.5} ${-ry * 0.92}C${rx * 0.4} ${-ry * 1.25} ${rx * 1.1} ${-ry * 0.7} ${rx} ${ry * 0.1}C${rx * 0.9} ${ry * 1.1} ${-rx * 0.7} ${ry * 1.25} ${-rx} ${ry * 0.25}C${-rx * 1.15} ${-ry * 0.6} ${-rx * 0.4} ${-ry * 1.15} ${rx * 0.3} ${-ry * 1.1}`,
    c.star,
  )

const rays = line('M-8 0h-18M-2-14l-12-14M14-20V-38', c.star)

/**
 * Two arrows that leave the middle free for the hand. `from` is where each begins, left and right
 * of 0, and has to stay below 86, where the shafts end; 50 gives shafts 36 long.
 */
const sideways = (y, from) =>
  line(`M${-from} ${y}H-86M-74 ${y - 13}l-13 13 13 13M${from} ${y}H86M74 ${y - 13}l13 13-13 13`, c.star)

/**
 * The same outline stands in guide.mjs, so a change here does not reach the hand there.
 */
const hand = `
  <path d="M-9 46c-10-8-20-20-25-28-6-10 6-17 14-9l8 8V-28c0-13 18-13 18 0V-2c2-8 16-8 17 1 3-6 15-5 15 4 4-5 13-3 13 6 0 16-2 26-9 37Z"
    fill="${c.white}" stroke="${c.text}" stroke-width="4" stroke-linejoin="round"/>
  <path d="M6-2v14M23 0v13M38 5v10" stroke="${c.text}" stroke-width="4" stroke-linecap="round"/>`

/**
 * Whatever goes beyond 120 to the sides or 60 up and down is cut off.
 */
const mark = content => picture(240, 120, at(120, 60, 1, content))

const button = `<rect x="-70" y="-24" width="140" height="48" rx="24" fill="${c.blue}"/>${line('M-16 0l11 11L17-11', c.white, 8)}`

/**
 * The bubble runs from 164 to 512, hence the text's middle at 338. SVG text does not wrap, so the
 * lines come separately; at size 31 eleven Chinese characters take 341 of the 348.
 */
const speech = (first, second) =>
  picture(
    520,
    240,
    `<path d="M164 40a28 28 0 0 1 28-28h292a28 28 0 0 1 28 28v92a28 28 0 0 1-28 28H214c-8 16-22 26-42 30 8-10 10-22 8-34a28 28 0 0 1-16-24Z" fill="${c.white}"/>
    ${words(338, 76, 31, first)}${words(338, 122, 31, second, { fill: c.deep })}
    ${at(88, 184, 0.56, mascot('waving'))}`,
  )

/**
 * Without `second` the spread gets undefined and adds nothing, so `question_raise` has only its
 * first picture.
 */
const guide = (name, first, second) => ({
  [`public/images/templates/guidance/${name}1.png`]: mark(first),
  ...(second && { [`public/images/templates/guidance/${name}2.png`]: speech(...second) }),
})

/**
 * The three submit guides share one sketch and differ only in their words.
 */
export default {
  ...guide(
    'answer_sheet',
    `${at(30, 0, 1, ring(44, 42) + line('M-16-20h32v40h-32ZM-7-7h1M3-7h5M-7 6h1M3 6h5', c.white, 5))}${at(-28, -18, 1, rays)}`,
    ['点这里打开答题卡', '看看哪些题还没做'],
  ),
  ...guide('question_num', ring(74, 42) + words(0, 15, 42, '1 / 5', { fill: c.white }), [
    '这里是题号',
    '告诉你做到第几题啦',
  ]),
  ...guide(
    'question_raise',
    `${line('M-104 56v-74a24 24 0 0 1 24-24H80a24 24 0 0 1 24 24v74M-14-28h28')}${at(-4, 22, 0.7, hand)}${sideways(14, 40)}`,
  ),
  ...guide('whole_submit', at(0, 0, 0.94, button + ring(92, 44)), ['这一组都做完啦', '点这里一起提交']),
  ...guide('complete_submit', at(0, 0, 0.94, button + ring(92, 44)), [
    '全部题目做完后',
    '点这里提交整份作业',
  ]),
  ...guide('single_submit', at(0, 0, 0.94, button + ring(92, 44)), ['做好一题点这里', '马上知道对不对']),
  ...guide('vocabulary_slide', at(-4, 12, 0.9, hand) + sideways(-20, 50), [
    '左右滑一滑',
    '换到上一题、下一题',
  ]),
  ...guide('article_slide', line('M-44-44h88M-44-26h56') + at(-4, 18, 0.8, hand) + sideways(10, 50), [
    '在文章上左右滑',
    '换到上一篇、下一篇',
  ]),
  ...guide(
    'question_area',
    `${line('M-100-20v-12a14 14 0 0 1 14-14h20M100-20v-12a14 14 0 0 0-14-14H66M-100 20v12a14 14 0 0 0 14 14h20M100 20v12a14 14 0 0 1-14 14H66', c.star)}
    ${line('M-62-16h124M-62 12h.1M-40 12H34')}`,
    ['题目在这里', '左右滑动换一题'],
  ),
}
