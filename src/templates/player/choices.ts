import { computed, reactive } from 'vue'
import { rememberChanges, setAnswer } from './answers'
import { useCheck } from './check'
import type { Group } from './group'
import type { Option, Question, SubmitQuestion } from './records'
import { alertSaveFailure } from './saving'

const ADVANCE = 300

/** The letter of an option by its place; none after "Z". */
export const letterOf = (index: number) => (index < 26 ? String.fromCharCode(65 + index) : '')

/** The options of a question, chosen as the payload has it: nothing else remembers a choice. */
export const optionsOf = ({ Options }: Question, { UserResponse }: SubmitQuestion): Option[] =>
  Options.map(option => ({ ...option, IsSelectedByUser: UserResponse.includes(option.SortOrder) }))

type Answer = Partial<Pick<SubmitQuestion, 'UserResponse' | 'BlankAnswers'>>

/** Where the options of a group come from, and how a choice is written down. */
export interface ChoiceKind {
  options(question: Question, answer: SubmitQuestion): Option[]
  chosen(option: Option, index: number): Answer
  none: Answer
  /** How many options tell which questions have taken them. */
  takenLists: number
}

/** Every question has options of its own. */
export const ownOptions: ChoiceKind = {
  options: optionsOf,
  chosen: ({ SortOrder }) => ({ UserResponse: [SortOrder] }),
  none: { UserResponse: [] },
  takenLists: 0,
}

/** Questions answered by one option each. */
export function useChoices(group: Group, kind: ChoiceKind, checking: Parameters<typeof useCheck>[1]) {
  const { player, article, questions, answers, isActive, isRevealed } = group
  const { checkReviewLoading, check } = useCheck(group, checking)
  let stayHere = () => {}

  const options = computed(() => questions.map((question, index) => kind.options(question, answers[index])))

  /** For each option the numbers of the questions that have chosen it. */
  const taken = computed(() => {
    const lists = Array.from({ length: kind.takenLists }, (): number[] => [])
    options.value.forEach((ofQuestion, index) => {
      const chosen = ofQuestion.findIndex(option => option.IsSelectedByUser)
      lists[chosen]?.push(article.BeginQuestionNumber + index)
    })
    return lists
  })

  function goOnFrom(index: number) {
    const slider = article.currentTargetElem
    if (isActive.value && slider?.activeIndex === index) slider.next()
  }

  return reactive({
    options,
    taken,
    checkReviewLoading,
    check,

    optionChoice(questionIndex: number, optionIndex: number) {
      if (isRevealed.value || checkReviewLoading.value) return
      stayHere()
      const option = options.value[questionIndex][optionIndex]
      const isChosen = !option.IsSelectedByUser
      setAnswer(questions[questionIndex], answers[questionIndex], {
        ...(isChosen ? kind.chosen(option, optionIndex) : kind.none),
        correct: isChosen && option.IsOptionCorrect,
      })
      if (isChosen) stayHere = player.page.after(ADVANCE, () => goOnFrom(questionIndex))
    },

    /** Saves the question that the pupil has left; a save beside a check would undo its outcome. */
    async swipeQuestionSlick(index: number) {
      const { channel } = player.params
      if (isRevealed.value || checkReviewLoading.value || !answers[index].isChange) return
      if (channel === 'errorBook' || channel === 'manageCheckPreview') return
      const clearChange = rememberChanges([answers[index]])
      try {
        await player.saveSubmitData(index)
        clearChange()
      } catch (failure) {
        alertSaveFailure(failure)
      }
    },
  })
}

export type Choices = ReturnType<typeof useChoices>
