import { mark, markPencil, mascot } from '../mascot.mjs'
import { at, picture, star, water, words } from '../parts.mjs'
import { colour as c } from '../style.mjs'

const appIcon = size =>
  picture(
    size,
    size,
    `<path fill="#c3e8ff" d="M0 0h512v512H0Z"/>${star(92, 132, 1.4, c.white, -10)}${star(420, 150, 1, c.white, 10)}
    ${water(512, 340, 512, 256, 40, '#8fd3fd')}
    ${at(256, 312, 1.86, markPencil + mark)}
    ${water(512, 432, 512, 256, 128, c.deep)}`,
    '0 0 512 512',
  )

/** Android cuts a circle, a square or a drop out of the middle, and moves the two layers against each other. */
const layer = content => picture(432, 432, content, '-128 -128 768 768')

/*
 * The layers of the loading animation are of one size, so that they can lie exactly over each other: ring,
 * mark, pencil. The ring turns around its middle, the pencil rocks around its foot.
 */
const loadingBox = '-120 -130 240 240'

/** The same sea for every screen size; only the height of the sky changes. */
const splash = (width, height, seenWidth = width) => {
  const u = Math.min(seenWidth / 360, height / 560)
  const middle = width / 2
  const sea = height * 0.72
  const name = height * 0.22
  // Measured from the middle, so that every screen shows the same waves around the mascot.
  const waves = (down, length, shift, fill) =>
    water(
      width,
      sea + down * u,
      height,
      length * u,
      length * u + (((shift - 180) * u - middle) % (length * u)),
      fill,
    )
  return picture(
    width,
    height,
    `<path fill="${c.mist}" d="M0 0h${width}v${height}H0Z"/>
    ${star(middle - 128 * u, name - 66 * u, 0.5 * u, c.star, -12)}${star(middle + 134 * u, name + 40 * u, 0.36 * u, c.star, 14)}
    ${star(middle - 118 * u, name + 104 * u, 0.3 * u, '#9bd8fd')}${star(middle + 104 * u, name - 88 * u, 0.3 * u, '#9bd8fd')}
    ${words(middle, name, 46 * u, 'Tolvane网', { fill: c.action })}
    <rect x="${middle - 42 * u}" y="${name + 20 * u}" width="${84 * u}" height="${32 * u}" rx="${16 * u}" fill="${c.star}"/>
    ${words(middle, name + 42.5 * u, 18 * u, '学生版')}
    ${waves(-26, 240, 60, '#bfe6fe')}
    ${at(middle + 8 * u, sea - 58 * u, 0.92 * u, mascot('waving'))}
    ${waves(4, 300, 75, c.blue)}
    ${waves(58, 260, 190, c.deep)}`,
  )
}

export default {
  'public/icon.svg': appIcon(512),
  'public/apple-touch-icon.png': appIcon(180),

  'native/android/mipmap-xxxhdpi/ic_launcher_foreground.png': layer(at(256, 296, 1.36, markPencil + mark)),
  'native/android/mipmap-xxxhdpi/ic_launcher_background.png': layer(
    `<path fill="#c3e8ff" d="M-128-128h768v768h-768Z"/>
    ${star(118, 152, 1.2, c.white, -10)}${star(400, 172, 0.9, c.white, 10)}
    ${at(-128, 0, 1, water(768, 330, 640, 256, 40, '#8fd3fd') + water(768, 400, 640, 256, 128, c.deep))}`,
  ),
  'native/ios/AppIcon.appiconset/AppIcon-512@2x.png': appIcon(1024),
  // A telephone shows the middle of it, a tablet nearly all.
  'native/ios/Splash.imageset/splash.png': splash(2732, 2732, 1260),

  'public/images/errorCorrection/introduce/tolvane.png': picture(
    264,
    264,
    at(0, 8, 0.94, mascot('waving')),
    '-150 -160 280 280',
  ),

  'public/images/loading/ring.svg': picture(
    160,
    160,
    `<circle r="100" fill="${c.sky}"/><circle transform="rotate(-30)" r="88" fill="none" stroke="${c.blue}" stroke-width="10" stroke-linecap="round" stroke-dasharray="92 46.23"/>
    <path d="M62-62h.1M62 62h.1M-62 62h.1M-62-62h.1" stroke="${c.star}" stroke-width="16" stroke-linecap="round"/>`,
    '-120 -120 240 240',
  ),
  'public/images/loading/mark.svg': picture(160, 160, at(0, 8, 0.82, mark), loadingBox),
  'public/images/loading/pencil.svg': picture(160, 160, at(0, 8, 0.82, markPencil), loadingBox),

  'public/images/startPage/splash_432.png': splash(240, 432),
  'public/images/startPage/splash_800.png': splash(480, 800),
  'public/images/startPage/splash_848.png': splash(480, 848),
  'public/images/startPage/splash_720p.png': splash(720, 1280),
  'public/images/startPage/splash_1080p.png': splash(1080, 1920),
  'public/images/startPage/splash_2k.png': splash(1440, 2560),
  'public/images/startPage/splash_iphone3.png': splash(320, 480),
  'public/images/startPage/splash_iphone4.png': splash(640, 960),
  'public/images/startPage/splash_iphone5.png': splash(640, 1136),
  'public/images/startPage/splash_iphone6.png': splash(750, 1334),
  'public/images/startPage/splash_iphone6plus.png': splash(1242, 2208),
  'public/images/startPage/splash_iphonex.png': splash(1125, 2436),
  'public/images/startPage/splash_ipad_portrait.png': splash(1536, 2048),
  'public/images/startPage/splash_ipad_landscape.png': splash(2048, 1536),
}
