import type { PageTable } from '@/core/navigator'

export const selfStudyPages: PageTable = {
  'pages/selfStudy/mainPage': () => import('./mainPage.vue'),
  'pages/selfStudy/reading/themeList': () => import('./reading/themeList.vue'),
  'pages/selfStudy/reading/levelList': () => import('./reading/levelList.vue'),
  'pages/selfStudy/reading/explain': () => import('./reading/explain.vue'),
  'pages/selfStudy/reading/articleExamTemplate': () => import('./reading/articleExamTemplate.vue'),
  'pages/selfStudy/reading/wordCardTemplate': () => import('./reading/wordCardTemplate.vue'),
}
