import type { usePage } from '@/core/page'
import { closeFailed } from '../failures'
import { type ReadingQuestions, type StepData, selfStudyReadingService } from './readingService'

/** The questions of a step's level. Without any of the wanted kind it returns nothing, and the page closes. */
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
