import { refAutoReset } from '@vueuse/core'

/**
 * True for a moment after a screen or a dialog has closed: the second half of a double tap on its button
 * would press what lies below.
 */
export const ignoresTaps = refAutoReset(false, 350)
