import type { PageTable } from '@/core/navigator'

export const messageCenterPages: PageTable = {
  'pages/messageCenter/message': () => import('./message.vue'),
  'pages/messageCenter/detailMessage': () => import('./detailMessage.vue'),
  'pages/messageCenter/homeWorkError': () => import('./homeWorkError.vue'),
}
