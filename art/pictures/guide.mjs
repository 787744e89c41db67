/*
 * Exports two small pictures, the waving mascot and a hand between two arrows, each with a box in
 * about the same proportions as its pixel size, so that hardly any room is lost.
 */
import { mascot } from '../mascot.mjs'
import { at, picture } from '../parts.mjs'
import { colour as c } from '../style.mjs'

const hand = `
  <path d="M-9 46c-10-8-20-20-25-28-6-10 6-17 14-9l8 8V-28c0-13 18-13 18 0V-2c2-8 16-8 17 1 3-6 15-5 15 4 4-5 13-3 13 6 0 16-2 26-9 37Z"
    fill="${c.white}" stroke="${c.text}" stroke-width="4" stroke-linejoin="round"/>
  <path d="M6-2v14M23 0v13M38 5v10" stroke="${c.text}" stroke-width="4" stroke-linecap="round"/>`

/**
 * Added outside `at`, so the arrows keep their size while the hand shrinks to 0.9.
 */
const arrows = `<path d="M-54-20H-92M-78-34l-14 14 14 14M54-20H92M78-34l14 14-14 14"
  fill="none" stroke="${c.star}" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/>`

/** What first-use guides show beside the controls themselves. */
export default {
  'public/images/guide/mascot.svg': picture(86, 72, mascot('waving'), '-156 -156 287 240'),
  'public/images/guide/swipe.svg': picture(144, 72, at(-4, 6, 0.9, hand) + arrows, '-120 -60 240 120'),
}
