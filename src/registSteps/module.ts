import type { PageTable } from '@/core/navigator'

export const registPages: PageTable = {
  'pages/userProtocol': () => import('./userProtocol.vue'),
  'pages/userPrivacyProtection': () => import('./userPrivacyProtection.vue'),
  'pages/registSteps/verifyTelephone': () => import('./verifyTelephone.vue'),
  'pages/registSteps/verifyMessageCode': () => import('./verifyMessageCode.vue'),
  'pages/registSteps/setPassword': () => import('./setPassword.vue'),
  'pages/registSteps/improvePerInformation': () => import('./improvePerInformation.vue'),
  'pages/personalInfo': () => import('./personalInfo.vue'),
  'pages/bindPhone': () => import('./bindPhone.vue'),
  'pages/personalCenter/reModifyPwd': () => import('./reModifyPwd.vue'),
  'pages/forgetPassword': () => import('./forgetPassword.vue'),
}
