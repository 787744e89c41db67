import type { PageTable } from '@/core/navigator'

export const errorBookPages: PageTable = {
  'pages/errorBook/app/errorBookNavigation': () => import('./errorBookNavigation.vue'),
  'pages/errorBook/app/chooseBook': () => import('./chooseBook.vue'),
  'pages/errorBook/app/mainErrorBook': () => import('./mainErrorBook.vue'),
}
