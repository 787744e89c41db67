import { notYet } from '@/common-components/notYet'
import type { PageTable } from '@/core/navigator'

export const mainPages: PageTable = {
  'pages/home': () => import('./home.vue'),
  'pages/personalCenter/app/myZone': () => import('./myZone.vue'),
  'pages/personalCenter/app/zoneAchievement': notYet({
    title: '我的成就',
    text: '成就还不能在这里看，以后的版本会有。你的经验值会继续增加。',
  }),
  'pages/personalCenter/app/zoneExp': notYet({
    title: '我的经验值',
    text: '经验值的记录还不能在这里看，以后的版本会有。你的经验值会继续增加。',
  }),
}
