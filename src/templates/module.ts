import type { PageTable } from '@/core/navigator'

export const templatePages: PageTable = {
  'pages/templates/templateEnglish': () => import('./english/templateEnglish.vue'),
  'pages/templates/templateMath': async () => {
    const [page, { loadDrawing }] = await Promise.all([
      import('./math/templateMath.vue'),
      import('@/common-components/formulas'),
    ])
    await loadDrawing()
    return page
  },
  'pages/templates/templateChinese': () => import('./chinese/templateChinese.vue'),
  'pages/templates/taskReport': () => import('./taskReport.vue'),
  'pages/templates/errorCorrection/errorCorrectionReport': () => import('./taskReport.vue'),
}
