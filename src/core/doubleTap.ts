import { refAutoReset } from '@vueuse/core'

/**
 * True for a moment after a tap has changed what lies under the finger: the second half of a double tap
 * must not press it. Pages and dialogs that close set it by themselves.
 */
export const ignoresTaps = refAutoReset(false, 350)
