import type { PageTable } from '@/core/navigator'

const notYet = () => import('./notYet.vue')

export const registPages: PageTable = {
  'pages/userProtocol': () => import('./userProtocol.vue'),
  'pages/userPrivacyProtection': () => import('./userPrivacyProtection.vue'),
  'pages/registSteps/verifyTelephone': () => import('./verifyTelephone.vue'),
  'pages/registSteps/verifyMessageCode': () => import('./verifyMessageCode.vue'),
  'pages/registSteps/setPassword': () => import('./setPassword.vue'),
  'pages/registSteps/improvePerInformation': () => import('./improvePerInformation.vue'),
  'pages/forgetPassword': notYet,
  'pages/personalInfo': notYet,
}
