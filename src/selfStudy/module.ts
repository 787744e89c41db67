import type { PageTable } from '@/core/navigator'

/** Loads the result page together with the game, so that nobody has to wait for it after a level. */
async function withResult<Page>(game: Promise<Page>) {
  const [page] = await Promise.all([game, import('./games/gameResult.vue')])
  return page
}

export const selfStudyPages: PageTable = {
  'pages/selfStudy/mainPage': () => import('./mainPage.vue'),
  'pages/selfStudy/vocabularyEliminate/gameStage': () => import('./games/gameStage.vue'),
  'pages/selfStudy/vocabularyEliminate/template': () => withResult(import('./games/WordGame.vue')),
  'pages/selfStudy/vocabularyEliminate/gameResult': () => import('./games/gameResult.vue'),
  'pages/selfStudy/vocabularyEliminate/explain': () => import('./games/explain.vue'),
  'pages/selfStudy/vocabularyConnect/gameStage': () => import('./games/gameStage.vue'),
  'pages/selfStudy/vocabularyConnect/template': () => withResult(import('./games/SentenceGame.vue')),
  'pages/selfStudy/vocabularyConnect/gameResult': () => import('./games/gameResult.vue'),
  'pages/selfStudy/vocabularyConnect/explan': () => import('./games/explain.vue'),
  'pages/selfStudy/reading/themeList': () => import('./reading/themeList.vue'),
  'pages/selfStudy/reading/levelList': () => import('./reading/levelList.vue'),
  'pages/selfStudy/reading/explain': () => import('./reading/explain.vue'),
  'pages/selfStudy/reading/vocExamTemplate': () => import('./reading/vocExamTemplate.vue'),
  'pages/selfStudy/reading/gameResult': () => import('./reading/gameResult.vue'),
  'pages/selfStudy/reading/articleExamTemplate': () => import('./reading/articleExamTemplate.vue'),
  'pages/selfStudy/reading/wordCardTemplate': () => import('./reading/wordCardTemplate.vue'),
  'pages/selfStudy/comprehensiveSimulation/comSimList': () => import('./papers/comSimList.vue'),
  'pages/selfStudy/comprehensiveSimulation/comSimResult': () => import('./papers/comSimResult.vue'),
  'pages/selfStudy/comprehensiveSimulation/comSimReportTab': () => import('./papers/comSimReportTab.vue'),
  'pages/selfStudy/comprehensiveSimulation/secret': () => import('./papers/secret.vue'),
  'pages/selfStudy/levelRanking': () => import('./rankings/ranking.vue'),
  'pages/selfStudy/rankingList': () => import('./rankings/ranking.vue'),
}
