import type { PageTable } from './navigator'

export const corePages: PageTable = {
  'pages/startPage': () => import('./startPage.vue'),
  'pages/startPageDetail': () => import('./startPageDetail.vue'),
  'pages/login': () => import('./login.vue'),
  'pages/throughMode': () => import('./throughMode.vue'),
  'pages/throughAccount': () => import('./throughAccount.vue'),
  'pages/personalCenter/takePhotoSet': () => import('./takePhotoSet.vue'),
  'pages/personalCenter/help': () => import('./help.vue'),
}
