import type { PageTable } from '@/core/navigator'

export const awardCenterPages: PageTable = {
  'pages/personalCenter/awardCenter/app/awardCenterNew': () => import('./awardCenterNew.vue'),
  'pages/personalCenter/awardCenter/app/myWishList': () => import('./myWishList.vue'),
  'pages/personalCenter/awardCenter/app/converRecordList': () => import('./converRecordList.vue'),
  'pages/personalCenter/awardCenter/app/exchangeExplain': () => import('./exchangeExplain.vue'),
  'pages/personalCenter/awardCenter/app/awardCenterDetail': () => import('./awardCenterDetail.vue'),
  'pages/personalCenter/awardCenter/app/telPhoneNumberDetail': () => import('./telPhoneNumberDetail.vue'),
}
