import { notYet } from '@/common-components/notYet'
import type { PageTable } from '@/core/navigator'

export const classWorkbookScoresPages: PageTable = {
  'pages/messageCenter/detailMessage': notYet({
    title: '活动详情',
    text: '活动详情还不能在这里看，以后的版本会有。现在可以问问老师。',
  }),
  'pages/classWorkbookScores/classAchievement': () => import('./classAchievement.vue'),
}
