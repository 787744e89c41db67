import type { PageTable } from '@/core/navigator'

export const entrancePages: PageTable = {
  'pages/startPage': () => import('./startPage.vue'),
  'pages/startPageDetail': () => import('./startPageDetail.vue'),
  'pages/login': () => import('./login.vue'),
  'pages/throughMode': () => import('./throughMode.vue'),
  'pages/throughAccount': () => import('./throughAccount.vue'),
  'pages/personalCenter/takePhotoSet': () => import('./takePhotoSet.vue'),
  'pages/personalCenter/help': () => import('./help.vue'),
}
