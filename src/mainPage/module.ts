import { notYet } from '@/common-components/notYet'
import type { PageTable } from '@/core/navigator'

export const mainPages: PageTable = {
  'pages/home': () => import('./home.vue'),
  'pages/selfStudy/mainPage': () => import('./selfStudy.vue'),
  'pages/microVideo/app/microVideo': notYet({
    title: '微课堂',
    text: '微课堂还没有准备好，以后的版本会有。现在可以看看题目的解析。',
  }),
}
