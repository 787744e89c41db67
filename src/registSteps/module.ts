/*
 * Maps page paths to functions that import the page components, so a component is requested only
 * when its function is called. The controllers pass the same paths to the navigator as plain
 * strings; a key renamed here has to be renamed there too.
 */
import type { PageTable } from '@/core/navigator'

export const registPages: PageTable = {
  'pages/userProtocol': () => import('./agreements/userProtocol.vue'),
  'pages/userPrivacyProtection': () => import('./agreements/userPrivacyProtection.vue'),
  'pages/registSteps/verifyTelephone': () => import('./registration/verifyTelephone.vue'),
  'pages/registSteps/verifyMessageCode': () => import('./registration/verifyMessageCode.vue'),
  'pages/registSteps/setPassword': () => import('./registration/setPassword.vue'),
  'pages/registSteps/improvePerInformation': () => import('./registration/improvePerInformation.vue'),
  'pages/personalInfo': () => import('./gate/personalInfo.vue'),
  'pages/bindPhone': () => import('./account/bindPhone.vue'),
  'pages/personalCenter/reModifyPwd': () => import('./account/reModifyPwd.vue'),
  'pages/forgetPassword': () => import('./account/forgetPassword.vue'),
}
