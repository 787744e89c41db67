import type { PageTable } from '@/core/navigator'

export const playListPages: PageTable = {
  'pages/playList/practice': () => import('./practice.vue'),
  'pages/playList/unit': () => import('./unit.vue'),
  'pages/templates/historyScore': () => import('./historyScore.vue'),
}
