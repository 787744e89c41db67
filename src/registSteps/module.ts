import { notYet } from '@/common-components/notYet'
import type { PageTable } from '@/core/navigator'

export const registPages: PageTable = {
  'pages/userProtocol': () => import('./userProtocol.vue'),
  'pages/userPrivacyProtection': () => import('./userPrivacyProtection.vue'),
  'pages/forgetPassword': notYet({
    title: '找回密码',
    text: '在手机上找回密码的功能，会在以后的版本里提供。现在请联系老师，老师可以帮你重新设置密码。',
  }),
  'pages/registSteps/verifyTelephone': notYet({
    title: '快速注册',
    text: '在手机上注册的功能，会在以后的版本里提供。现在请联系老师，老师可以帮你开通账号。',
  }),
  'pages/personalInfo': notYet({
    title: '完善个人信息',
    text: '绑定手机号和修改初始密码的功能，会在以后的版本里提供。需要修改时，请联系老师。你可以先去首页看看。',
    leadsHome: true,
  }),
}
