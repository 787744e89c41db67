import type { PageTable } from '@/core/navigator'

export const classWorkbookScoresPages: PageTable = {
  'pages/classWorkbookScores/classAchievement': () => import('./classAchievement.vue'),
}
