import { reactive } from 'vue'
import { FONT_STYLES, type FontStyle, fontStyle, keepFontStyle } from '@/common-components/fontStyle'
import { broadcast } from '@/core/broadcast'

/** The chosen font size applies to the next test that opens. */
export function changeFontSizeController() {
  const events = reactive({
    fontStyle: fontStyle(),

    changeFontSize(style: FontStyle) {
      events.fontStyle = style
      keepFontStyle(style)
      broadcast('fontStyleChange', FONT_STYLES[style])
    },
  })
  return events
}
