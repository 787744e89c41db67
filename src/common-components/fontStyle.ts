import { keep } from '@/core/storedRecord'
import './fontStyle.css'

/** The font sizes of questions and articles, by the CSS class that sets them. */
export const FONT_STYLES = { smallFontSize: '标准', middleFontSize: '中等', bigFontSize: '特大' }
export type FontStyle = keyof typeof FONT_STYLES

const KEY = 'fontStyle'

export function fontStyle(): FontStyle {
  const stored = localStorage.getItem(KEY) ?? ''
  return stored in FONT_STYLES ? (stored as FontStyle) : 'smallFontSize'
}

export const keepFontStyle = (style: FontStyle) => keep(KEY, style)
