import type { PageTable } from '@/core/navigator'

export const homeWorkPages: PageTable = {
  'pages/homeWork/app/task': () => import('./task.vue'),
}
