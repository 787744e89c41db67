import { mascot } from '../mascot.mjs'
import { at, picture, star } from '../parts.mjs'
import { colour as c } from '../style.mjs'
import { icon } from './icons.mjs'

const solid = 'fill="currentColor"'

/** What a row of the personal centre leads to. */
const rows = {
  awards:
    '<path d="M4 11.500h16V20a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1ZM3 7.500h18v4H3ZM12 7.500V21M12 7.500C9 7.500 7 6.300 7 4.700 7 2 11.500 2.500 12 7.500c.5-5 5-5.500 5-2.800 0 1.600-2 2.800-5 2.800Z"/>',
  family:
    '<circle cx="8.500" cy="8" r="3.500"/><path d="M2.500 20c.4-4.500 2.600-6 6-6s5.600 1.500 6 6"/><circle cx="17" cy="11" r="2.500"/><path d="M16.500 16c3 0 4.700 1.200 5 4"/>',
  eyes: `<path d="M2.500 12C4.500 8 8 5.800 12 5.800s7.500 2.200 9.500 6.200c-2 4-5.500 6.200-9.500 6.200S4.500 16 2.500 12Z"/><circle cx="12" cy="12" r="2.800" ${solid}/>`,
  service: `<path d="M5 14v-3a7 7 0 0 1 14 0v3M19 15.500c0 3-2 4.500-5 4.500h-2"/><rect x="3.500" y="12" width="3.500" height="5.500" rx="1.700" ${solid}/><rect x="17" y="12" width="3.500" height="5.500" rx="1.700" ${solid}/>`,
  phone:
    '<path d="M7.500 3.500 4.800 4.700c-.9.400-1.300 1.300-1.200 2.300C4.600 14 10 19.400 17 20.400c1 .1 1.900-.3 2.300-1.200l1.200-2.700-4.500-2.700-2 1.900c-2.300-1-4.200-2.900-5.200-5.200l1.900-2Z"/>',
  cancel:
    '<circle cx="10" cy="8" r="4"/><path d="M3 20.500c.5-4.300 3-6 7-6 1 0 2 .1 2.800.3M16 16l5 5M21 16l-5 5"/>',
  preview:
    '<path d="M11 21H6.500A1.500 1.500 0 0 1 5 19.500v-15A1.500 1.500 0 0 1 6.500 3h11A1.500 1.500 0 0 1 19 4.500V10M9 7.500h6M9 11.500h3"/><circle cx="16" cy="16" r="3.500"/><path d="M18.700 18.700 21.500 21.500"/>',
  eduyun:
    '<path d="M7 18.500a4.500 4.500 0 0 1-.5-9 6 6 0 0 1 11.300 1.200A4 4 0 0 1 17.500 18.500ZM9.500 14l2 2 3.500-4"/>',
  evaluate:
    '<path d="M12 3.500l2.600 5.400 5.900.8-4.300 4.100 1 5.900L12 16.900l-5.200 2.800 1-5.900L3.500 9.700l5.900-.8Z"/>',
  report: '<path d="M5.500 21V4M5.500 4.500c4-2.500 8 2 13 0v9c-5 2-9-2.500-13 0"/>',
}

const facet = (d, fill) => `<path d="${d}" fill="${fill}" stroke="${fill}" stroke-linejoin="round"/>`

const diamond =
  facet('M-22-8-13-20h26l9 12L0 22Z', c.blue) +
  facet('M-9-8h18L0 22Z', c.deep) +
  facet('M-9-8-13-20h26L9-8Z', c.sky) +
  facet('M-9-8 0-20 9-8Z', c.white)

const coin = `<circle r="22" fill="${c.amber}"/><circle r="17.500" fill="${c.star}"/>${star(0, 0, 0.5, c.white)}`

const medal = `<path d="M-17-24h13L5 0H-8ZM17-24H4L-5 0H8Z" fill="${c.wrong}"/><circle cy="7" r="17" fill="${c.star}"/>
  <circle cy="7" r="12.500" fill="${c.amber}"/>${star(0, 7, 0.4, c.white)}`

const counter = content => picture(48, 48, content, '-26 -26 52 52')

export default {
  ...Object.fromEntries(
    Object.entries(rows).map(([name, content]) => [
      `public/images/personalCenter/app/${name}.svg`,
      icon(content, c.action),
    ]),
  ),
  'public/images/personalCenter/app/exp.svg': counter(diamond),
  'public/images/personalCenter/app/coins.svg': counter(coin),
  'public/images/personalCenter/app/achievements.svg': counter(medal),
  'public/images/app/Bitmap.png': picture(
    320,
    320,
    `<rect width="320" height="320" rx="72" fill="${c.sky}"/>${at(164, 196, 0.92, mascot('calm'))}`,
  ),
}
