import type { Failure } from '@/core/http'
import { showAlert } from '@/core/notices'
import type { usePage } from '@/core/page'
import { type ReadingQuestions, type StepData, selfStudyReadingService } from './readingService'

/** Who has no network has been told already. */
export function tellFailure(failure: unknown, text: string) {
  if ((failure as Failure | undefined)?.status !== -1) showAlert('提示', text)
}

/** A page that has nothing to show closes once the pupil knows why. */
export function closeFailed(
  { after, close }: ReturnType<typeof usePage>,
  failure: unknown,
  text = '数据加载失败，请联系客服',
) {
  tellFailure(failure, text)
  after(1000, () => close())
}

/** The questions of a step's level, or nothing when there are none of the wanted kind: then its page closes. */
export async function loadQuestions(
  page: ReturnType<typeof usePage<StepData>>,
  wanted: keyof ReadingQuestions,
) {
  try {
    const { data } = await page.latest()(selfStudyReadingService.getReadingQuestionsData(page.data))
    const questions = data?.matchingReadingQuestions
    if (questions?.[wanted]?.length) return questions
    throw new Error('The level has no questions')
  } catch (failure) {
    closeFailed(page, failure)
  }
}
