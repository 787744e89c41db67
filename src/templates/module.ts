import { loadPage, type PageTable } from '@/core/navigator'

const REPORT = 'pages/templates/taskReport'
const SIGN_IN = ['pages/login', 'pages/throughMode', 'pages/throughAccount']

/**
 * A test opens together with all that it leads to: its questions to the pupil, its results, a new sign-in.
 * Without a network, or after a new build, nobody could leave it otherwise.
 */
const player =
  (load: PageTable[string]): PageTable[string] =>
  async () => {
    const others = [import('@/common-components/PromiseDialog.vue'), ...[REPORT, ...SIGN_IN].map(loadPage)]
    const [page] = await Promise.all([load(), ...others])
    return page
  }

export const templatePages: PageTable = {
  'pages/templates/templateEnglish': player(() => import('./english/templateEnglish.vue')),
  [REPORT]: () => import('./taskReport.vue'),
  'pages/templates/errorCorrection/errorCorrectionReport': () => import('./taskReport.vue'),
}
