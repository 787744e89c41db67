import type { PageTable } from '@/core/navigator'

/** Seasonal pages, open for a few weeks a year. No screen links to them until the next season. */
export const activityPages: PageTable = {
  'pages/doubleEgg/doubleEgg': () => import('./doubleEgg.vue'),
  'pages/doubleEgg/classList': () => import('./classList.vue'),
  'pages/activity/motherDay': () => import('./motherDay.vue'),
}
