import type { PageTable } from '@/core/navigator'

export const mainPages: PageTable = {
  'pages/home': () => import('./home.vue'),
}
