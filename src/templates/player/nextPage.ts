import type { LaunchItem } from '@/common-components/homework/launchItem'
import type { Test } from './buildTest'

/** The report of a test that was handed in. */
export function openReport({ page, item }: Pick<Test, 'page' | 'item'>, more?: Partial<LaunchItem>) {
  const report =
    item.channel === 'selfStudy'
      ? 'pages/selfStudy/comprehensiveSimulation/comSimResult'
      : 'pages/templates/taskReport'
  return page.replaceBy(report, { data: { ...item, ...more, prePage: 'exercise' } })
}

/** Answers on paper are handed in as photographs. */
export const openPhotographs = ({ page, item, submitData }: Pick<Test, 'page' | 'item' | 'submitData'>) =>
  page.replaceBy('pages/templates/component/article/wordTakePhoto', { data: { ...item, submitData } })
