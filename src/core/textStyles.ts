/**
 * The styles that say something, with the values that do: questions ask about underlined or dotted words, and "x²" is not
 * "x2". All others, such as widths, paddings and fonts, belong to the screen on which a text was written, and would spoil
 * it on a phone.
 */
const STYLES: Record<string, RegExp> = {
  color: /./,
  // Copied texts bring their white paper along.
  'background-color': /^(?!white|transparent|rgb\(255, 255, 255\)|rgba\(0, 0, 0, 0\))/,
  // Colours only: a picture would call a foreign server.
  'background-image': /^linear-gradient\((?!.*(url|"))/,
  // A thick line would cover our own buttons.
  'border-width': /^([0-3](\.\d+)?p[xt]|0\.[01]\d*em|thin|medium)$/,
  'border-style': /./,
  'border-color': /./,
  display: /^(none|block|inline(-block|-table)?)$/,
  'font-style': /./,
  'font-weight': /./,
  'list-style-type': /^[\w-]+$/,
  'text-align': /^(?!justify)/,
  // On iPhones it is no shorthand.
  'text-decoration': /./,
  'text-decoration-color': /./,
  'text-decoration-line': /./,
  'text-decoration-style': /./,
  'text-emphasis-style': /./,
  'vertical-align': /^(?!baseline)/,
  'white-space': /^pre-/,
  'white-space-collapse': /^preserve/,
}

/** The browser takes the styles apart, so nothing can hide in how they are written. */
function cleaned(value: string, isPicture: boolean) {
  const { style } = document.createElement('span')
  // Dots on older Android phones, and wavy lines on iPhones, only come under these names.
  style.cssText = `${value};${value.replace(/text-(emphasis|decoration)/gi, '-webkit-$&')}`
  const { width, height, display, cssFloat, position, top, backgroundImage } = style
  for (const name of Array.from(style)) {
    const allowed = STYLES[name.replace(/^-webkit-/, '').replace(/^border-\w+-(?=\w+$)/, 'border-')]
    const given = style.getPropertyValue(name)
    if (given === 'initial' || !allowed?.test(given)) style.removeProperty(name)
  }
  if (isPicture) {
    style.width = width
    // A picture that is too wide shrinks: with a fixed height it would have a gap around it, with a limit it has none.
    style.maxHeight = height
    // A phone has no room for words beside it.
    if (/left|right/.test(cssFloat)) style.display = 'block'
  }
  // Lines and boxes for an answer are as wide as they were.
  if (display === 'inline-block' && /^1?\d?\d(\.\d+)?p[xt]$/.test(width)) style.minWidth = width
  // Word and many web pages raise powers in this way.
  if (position === 'relative' && /^-(0\.\d+em|[2-9](\.\d+)?p[xt])$/.test(top)) style.verticalAlign = 'super'
  // White words on a picture would be white on white without it.
  if (/url/.test(backgroundImage) && !style.backgroundColor) style.backgroundColor = 'gray'
  return style.cssText
}

/** Pasted texts repeat a few long styles at every word. */
const known = new Map<string, string>()

export function harmlessStyle(value: string, { nodeName }: Element) {
  const key = nodeName === 'IMG' ? `${nodeName} ${value}` : value
  const result = known.get(key) ?? cleaned(value, nodeName === 'IMG')
  known.set(key, result)
  return result
}
