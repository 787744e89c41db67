import type { PageTable } from '@/core/navigator'

export const eduyunPages: PageTable = {
  'pages/eduyunBind/confirmLogin': () => import('./confirmLogin.vue'),
  'pages/eduyunBind/account': () => import('./account.vue'),
  'pages/eduyunBind/confirmBind': () => import('./confirmBind.vue'),
  'pages/eduyunBind/eduyunLogin': () => import('./eduyunLogin.vue'),
}
