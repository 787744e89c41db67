import { picture } from '../parts.mjs'
import { colour as c } from '../style.mjs'

/** What a step asks for, on a round ground. */
const step = content =>
  picture(
    64,
    64,
    `<circle cx="32" cy="32" r="32" fill="${c.blue}"/><g fill="none" stroke-linecap="round" stroke-linejoin="round">${content}</g>`,
  )

/** A line drawing in one colour; what is `solid` is filled with it. */
export const icon = (content, colour = c.text) => {
  const drawn = picture(24, 24, content)
  const stroke = `color="${colour}" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"`
  return { ...drawn, svg: drawn.svg.replace('<svg ', `<svg ${stroke} `) }
}

const starPath = 'M12 3.500l2.6 5.4 5.9.8-4.3 4.1 1 5.900L12 16.900l-5.2 2.8 1-5.900L3.5 9.700l5.9-.8Z'
const shared = '<path d="M12 15V4M8 7.500 12 3.500l4 4M6 11H5v9h14v-9h-1"/>'
const solid = 'fill="currentColor"'
const capitals = '<path d="M12 4 4.500 12H8.500v7h7v-7h4Z"/>'
const lid = 'M2.5 12C4.5 8 8 5.8 12 5.800S19.5 8 21.5 12c-2 4-5.5 6.2-9.5 6.200S4.5 16 2.5 12Z'

const bulb = icon(
  `<path ${solid} d="M12 3a6.2 6.2 0 0 0-3.7 11.200c.5.4.7.9.7 1.500V17h6v-1.300c0-.6.2-1.1.7-1.500A6.2 6.2 0 0 0 12 3Z"/><path d="M10 20.500h4" stroke="${c.text}"/><path d="M9.5 9a2.7 2.7 0 0 1 2-2.4" stroke="#fff" stroke-width="1.5"/>`,
  c.star,
)
const funnel = '<path d="M4 5h16l-6 7.500V19l-4-2.500v-4Z"/>'
const boy = colour => icon('<circle cx="10" cy="14" r="6"/><path d="M14.500 9.500 20 4M15 4h5v5"/>', colour)
const girl = colour =>
  icon('<circle cx="12" cy="8.500" r="6"/><path d="M12 14.500v7M8.500 18.500h7"/>', colour)

export default {
  'public/images/icon/backButton.svg': icon('<path d="M15 5 8 12l7 7"/>', c.action),
  'public/images/icon/arrowRight.svg': icon('<path d="M9 4.500l7.5 7.500L9 19.5"/>', c.quiet),
  'public/images/icon/submitIcon.svg': icon(
    '<rect x="4" y="3" width="16" height="18" rx="3"/><path d="M8 8.500h.01M12 8.500h4M8 12.500h.01M12 12.500h4M8 16.500h.01M12 16.500h2"/>',
  ),
  'public/images/microVideo/app/edit_suggestion.svg': icon(
    '<path d="M4 5h16v11h-8.500L7 20v-4H4ZM8.500 9.500h7M8.500 12.500h4"/>',
    c.quiet,
  ),
  'public/images/icon/heart.svg': icon(
    '<path d="M12 20C5 15 3 11.500 3 8.500A4.500 4.500 0 0 1 12 7a4.500 4.500 0 0 1 9 1.500c0 3-2 6.500-9 11.500Z"/>',
    c.action,
  ),
  'public/images/icon/search.svg': icon(
    '<circle cx="10.500" cy="10.500" r="6.500"/><path d="M15.500 15.500 20.500 20.500"/>',
    c.action,
  ),
  'public/images/icon/clear.svg': icon(
    `<circle cx="12" cy="12" r="9" ${solid}/><path d="M9 9l6 6M15 9l-6 6" stroke="#fff"/>`,
    c.faint,
  ),
  'public/images/icon/eyeOpen.svg': icon(`<path d="${lid}"/><circle cx="12" cy="12" r="2.8"/>`, c.quiet),
  'public/images/icon/eyeClosed.svg': icon(
    '<path d="M2.5 9.500C5 13 8.3 14.8 12 14.800s7-1.8 9.5-5.300M12 14.800v3.400M6.3 13.200l-1.7 2.900M17.7 13.200l1.7 2.9"/>',
    c.quiet,
  ),
  'public/images/math/app/delete.svg': icon(
    '<path d="M8.500 5h10a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2h-10L2.500 12ZM11 9.500l5 5M16 9.500l-5 5"/>',
  ),
  'public/images/math/app/mathKeyboardS.svg': icon(capitals),
  'public/images/math/app/mathKeyboardL.svg': icon(`<g ${solid}>${capitals}</g>`),
  'public/images/icon/pupil.svg': icon(
    '<circle cx="12" cy="8" r="4.2"/><path d="M4 20.500c.6-4.4 3.8-6.3 8-6.300s7.4 1.9 8 6.300"/>',
    c.action,
  ),
  'public/images/icon/lock.svg': icon(
    '<rect x="4.5" y="10.500" width="15" height="10.500" rx="3"/><path d="M8 10.500V7.500a4 4 0 0 1 8 0v3M12 15v2"/>',
    c.action,
  ),
  'public/images/microVideo/app/micro_filter.svg': icon(funnel),
  'public/images/playlist/practiceOfNew.png': picture(
    72,
    72,
    `<g fill="none" stroke="${c.text}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">${funnel}</g>`,
    '0 0 24 24',
  ),
  'public/images/icon/phone.svg': icon(
    '<rect x="6.5" y="2.500" width="11" height="19" rx="2.600"/><path d="M10.500 18.500h3"/>',
    c.action,
  ),
  'public/images/icon/message.svg': icon(
    '<path d="M4 5.500h16a1.500 1.500 0 0 1 1.500 1.500v9a1.500 1.500 0 0 1-1.500 1.500h-7.500L8 21v-3.500H4A1.500 1.500 0 0 1 2.500 16V7A1.500 1.500 0 0 1 4 5.500ZM8 11.500h.01M12 11.500h.01M16 11.500h.01"/>',
    c.action,
  ),
  'public/images/icon/classroom.svg': icon(
    '<rect x="3" y="4" width="18" height="12" rx="2"/><path d="M7 8.500h6M7 12h3.500M8 20.500l1.500-4.500M16 20.500l-1.500-4.500"/>',
    c.action,
  ),
  'public/images/icon/birthday.svg': icon(
    '<path d="M3.500 20.500h17M5 20.500V13a2 2 0 0 1 2-2h10a2 2 0 0 1 2 2v7.500M5 15.500c2.300 2 4.700 2 7 0s4.700-2 7 0M12 11V7.500M12 4.500v-.01"/>',
    c.action,
  ),
  'public/images/app/boy_blue.svg': boy(c.action),
  'public/images/app/boy_white.svg': boy(c.white),
  'public/images/app/girl_red.svg': girl(c.wrongDeep),
  'public/images/app/girl_white.svg': girl(c.white),
  'public/images/app/success.svg': icon(
    `<circle cx="12" cy="12" r="10" ${solid}/><path d="M7 12.500l3.500 3.500 6.500-7.500" stroke="#fff"/>`,
    c.right,
  ),
  'public/images/app/warning.svg': icon(
    `<circle cx="12" cy="12" r="10" ${solid}/><path d="M12 6.500v6.500M12 17v.01" stroke="${c.text}"/>`,
    c.star,
  ),
  'public/images/icon/link.svg': icon(
    '<path d="M10 14a4 4 0 0 0 5.700 0l3.500-3.500a4 4 0 0 0-5.700-5.700L12 6.300M14 10a4 4 0 0 0-5.700 0l-3.500 3.500a4 4 0 0 0 5.700 5.700l1.500-1.500"/>',
    c.quiet,
  ),
  'public/images/icon/service.svg': icon(
    `<path d="M5 14v-3a7 7 0 0 1 14 0v3M19 15.500c0 3-2 4.5-5 4.5"/><rect x="3.5" y="12" width="3.5" height="5.5" rx="1.7" ${solid}/><rect x="17" y="12" width="3.5" height="5.5" rx="1.7" ${solid}/><path d="M11.5 20h1.5"/>`,
  ),
  'public/images/icon/right.svg': icon('<path d="M4.5 12.800l5 5 10-11" stroke-width="3"/>', c.rightDeep),
  'public/images/icon/wrong.svg': icon('<path d="M6 6l12 12M18 6 6 18" stroke-width="3"/>', c.wrongDeep),
  'public/images/icon/correct_option.svg': icon(
    '<path d="M4.5 12.800l5 5 10-11" stroke-width="4"/>',
    c.rightDeep,
  ),
  'public/images/icon/wrong_option.svg': icon(
    '<path d="M5 5l14 14M19 5 5 19" stroke-width="4.500"/>',
    c.wrongDeep,
  ),
  'public/images/icon/tolvaneIcon.svg': icon(`<path ${solid} d="${starPath}"/>`, c.star),
  'public/images/icon/greyTolvaneIcon.svg': icon(`<path ${solid} d="${starPath}"/>`, c.line),
  'public/images/personalCenter/appFix/click_more.svg': icon(
    '<path d="M9 4.500l7.5 7.500L9 19.5"/>',
    c.action,
  ),
  'public/images/classAchievement/share.svg': icon(shared),
  'public/images/classAchievement/Group.svg': icon(shared, c.white),
  'public/images/errorCorrection/introduce/icon_prompt_normal.svg': bulb,
  'public/images/templates/corret/warmTip.svg': bulb,
  'public/images/errorCorrection/introduce/error_correction_icon.svg': step(
    `<rect x="17" y="13" width="30" height="38" rx="5" fill="${c.white}"/>
    <path d="M24 24h10M24 32h8" stroke="${c.line}" stroke-width="4"/><path d="M38 21l6 6M44 21l-6 6" stroke="${c.wrong}" stroke-width="3.5"/>
    <path d="M24 42l5 5 13-13" stroke="${c.right}" stroke-width="5"/>`,
  ),
  'public/images/errorCorrection/introduce/intensive_test_icon.svg': step(
    `<path d="M20 32h24" stroke="${c.white}" stroke-width="6"/>
    <path d="M21 22v20M43 22v20" stroke="${c.star}" stroke-width="8"/><path d="M13 27v10M51 27v10" stroke="${c.amber}" stroke-width="6"/>`,
  ),
}
