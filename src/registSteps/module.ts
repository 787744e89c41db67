import type { PageTable } from '@/core/navigator'

export const registPages: PageTable = {
  'pages/userProtocol': () => import('./userProtocol.vue'),
  'pages/userPrivacyProtection': () => import('./userPrivacyProtection.vue'),
}
