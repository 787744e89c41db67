import type { PageTable } from '@/core/navigator'

export const errorBookPages: PageTable = {
  'pages/errorBook/app/errorBookNavigation': () => import('./errorBookNavigation.vue'),
}
