import type { PageTable } from '@/core/navigator'

const notYet = () => import('./notYet.vue')

export const registPages: PageTable = {
  'pages/userProtocol': () => import('./userProtocol.vue'),
  'pages/userPrivacyProtection': () => import('./userPrivacyProtection.vue'),
  'pages/forgetPassword': notYet,
  'pages/registSteps/verifyTelephone': notYet,
  'pages/personalInfo': notYet,
}
