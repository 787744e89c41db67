import type { PageTable } from '@/core/navigator'

export const selfStudyPages: PageTable = {
  'pages/selfStudy/mainPage': () => import('./mainPage.vue'),
}
