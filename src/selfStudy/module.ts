import type { PageTable } from '@/core/navigator'

export const selfStudyPages: PageTable = {
  'pages/selfStudy/mainPage': () => import('./mainPage.vue'),
  'pages/selfStudy/comprehensiveSimulation/comSimList': () => import('./papers/comSimList.vue'),
  'pages/selfStudy/comprehensiveSimulation/comSimResult': () => import('./papers/comSimResult.vue'),
  'pages/selfStudy/comprehensiveSimulation/comSimReportTab': () => import('./papers/comSimReportTab.vue'),
  'pages/selfStudy/comprehensiveSimulation/secret': () => import('./papers/secret.vue'),
  'pages/selfStudy/levelRanking': () => import('./rankings/ranking.vue'),
  'pages/selfStudy/rankingList': () => import('./rankings/ranking.vue'),
}
