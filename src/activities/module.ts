import type { PageTable } from '@/core/navigator'

/** They run for some weeks of a year. What leads to them then is the business of that year. */
export const activityPages: PageTable = {
  'pages/doubleEgg/doubleEgg': () => import('./doubleEgg.vue'),
  'pages/doubleEgg/classList': () => import('./classList.vue'),
  'pages/activity/motherDay': () => import('./motherDay.vue'),
}
