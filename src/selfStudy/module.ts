import type { PageTable } from '@/core/navigator'

export const selfStudyPages: PageTable = {
  'pages/selfStudy/mainPage': () => import('./mainPage.vue'),
  'pages/selfStudy/levelRanking': () => import('./rankings/ranking.vue'),
  'pages/selfStudy/rankingList': () => import('./rankings/ranking.vue'),
}
