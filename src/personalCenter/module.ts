import { loadPage, type PageTable } from '@/core/navigator'

export const personalCenterPages: PageTable = {
  'pages/personalCenter/app/myZone': () => import('./zone/myZone.vue'),
  'pages/personalCenter/app/zoneExp': () => import('./logs/zoneExp.vue'),
  'pages/personalCenter/app/zoneCoins': () => import('./logs/zoneCoins.vue'),
  'pages/personalCenter/app/zoneAchievement': () => import('./achievements/zoneAchievement.vue'),
  'pages/personalCenter/app/classList': () => import('./classes/classList.vue'),
  'pages/personalCenter/app/midifyClass': () => import('./classes/modifyClass.vue'),
  'pages/personalCenter/app/addNewClass': () => import('./classes/addNewClass.vue'),
  'pages/personalCenter/app/subjectPreview': () => import('./previews/subjectPreview.vue'),
  'pages/personalCenter/cancelAccount': () => import('./zone/cancelAccount.vue'),
  // Loads the login as well: a pupil who signs out there may have no network.
  'pages/personalCenter/app/zoneSetting': async () => {
    const [page] = await Promise.all([import('./settings/zoneSetting.vue'), loadPage('pages/login')])
    return page
  },
  'pages/personalCenter/app/midifySex': () => import('./settings/modifySex.vue'),
  'pages/personalCenter/app/changeFontSize': () => import('./settings/changeFontSize.vue'),
  'pages/personalCenter/app/aboutOur': () => import('./settings/aboutOur.vue'),
}
