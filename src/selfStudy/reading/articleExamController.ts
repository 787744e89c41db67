import { computed, reactive, ref, useTemplateRef } from 'vue'
import type AppCarousel from '@/common-components/carousels/AppCarousel.vue'
import type { Mark } from '@/common-components/questionRings/rings'
import { prepareArticle } from '@/common-components/questions/blankMarkup'
import { fillArticle } from '@/common-components/questions/leftOut'
import type { Article } from '@/common-components/questions/records'
import { useRaised } from '@/common-components/questions/wide'
import { broadcast } from '@/core/broadcast'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { askToLeave, explain } from '../explaining'
import { readingProgress } from '../levels/progress'
import { useOnlineGate } from '../online'
import { type Chosen, isRight, openNumbers, percentOf } from './answers'
import { loadQuestions } from './questions'
import { type StepData, selfStudyReadingService, type Word } from './readingService'
import { linkAt, linkWords, wordListOf } from './wordLinks'
import { useWordSound } from './wordSound'

/** What is stored of an article until it is handed in. */
interface ArticleExam {
  article: Article
  wordPreviewQuestionList?: Word[]
  answerData: { userResponse: Chosen; currentQuestionIndex: number }
}

/** Milliseconds after an answer until the next question comes. */
const ADVANCE = 300

/** The second step of a level: its article, and questions about it that are judged here. */
export function articleExamTemplateController() {
  const page = usePage<StepData>()
  const whenOnline = useOnlineGate()
  const progress = readingProgress<ArticleExam>('articleExamTemplateData', page.data)
  const carousel = useTemplateRef<InstanceType<typeof AppCarousel>>('carousel')
  const kept = progress.read()
  // Stored progress without its article can't be continued.
  const exam = ref(kept?.article && kept)
  const words = computed(() => exam.value?.wordPreviewQuestionList ?? [])
  const questions = computed(() => exam.value?.article.ArticleQuestions ?? [])
  const chosen = computed(() => exam.value?.answerData.userResponse ?? [])
  let stayHere = () => {}

  const events = reactive({
    exam,
    questions,
    chosen,
    html: computed(() =>
      exam.value
        ? linkWords(prepareArticle(exam.value.article, { keepsQuestionMarkers: true }), words.value)
        : '',
    ),
    marks: computed(() =>
      questions.value.map((question, index): Mark => {
        if (events.isReviewed) return isRight(question, chosen.value[index]) ? 'correct' : 'wrong'
        return chosen.value[index] === null ? 'blank' : 'complete'
      }),
    ),
    answeredCount: computed(() => chosen.value.length - openNumbers(chosen.value).length),
    correctPercent: computed(() => percentOf(questions.value, chosen.value)),
    questionRaise: useRaised(),
    isSaving: false,
    /** The answers are handed in: they can be looked at, and not changed any more. */
    isReviewed: false,
    isResultShown: false,
    /** The word that the pupil wants explained, and its place in the article. */
    wordCard: undefined as ReturnType<typeof linkAt>,
    sound: useWordSound(),

    optionsOf: (index: number) =>
      questions.value[index].Options.map((option, place) => ({
        ...option,
        IsSelectedByUser: chosen.value[index] === place,
      })),

    optionChoice(question: number, option: number) {
      if (events.isReviewed || events.isSaving || chosen.value[question] === option) return
      chosen.value[question] = option
      keep()
      stayHere()
      stayHere = page.after(ADVANCE, () => {
        if (carousel.value?.activeIndex === question) carousel.value.next()
      })
    },

    moved(index: number) {
      if (exam.value) exam.value.answerData.currentQuestionIndex = index
      keep()
    },

    wordCardItemSelect(tap: MouseEvent) {
      events.wordCard = linkAt(tap.target, words.value)
      // This tap must not lower the panel with the questions.
      if (events.wordCard) tap.stopPropagation()
    },

    hideWordCard() {
      events.wordCard = undefined
      events.sound.stop()
    },

    submitOrClose: () => whenOnline(() => (events.isReviewed ? close() : submit())),
    returnPage: () => (exam.value ? whenOnline(() => void leave()) : page.close()),
    finish: () => whenOnline(close),

    goTo: (index: number) => carousel.value?.goTo(index),

    review(index = 0) {
      events.isResultShown = false
      events.questionRaise = true
      carousel.value?.goTo(index, false)
    },
  })
  page.onBackButton(events.returnPage)

  /** After every answer and every move, since the app may be closed at any time. */
  function keep() {
    if (exam.value && !events.isReviewed) progress.write(exam.value)
  }

  function close() {
    broadcast('updateLevelListData')
    page.close()
  }

  async function leave() {
    if (events.isReviewed || (await askToLeave())) close()
  }

  async function submit() {
    const open = openNumbers(chosen.value)
    if (open.length) return void explain(`第${open.join(',')}题未作答，<br>需全部作答才可提交`)
    events.isSaving = true
    try {
      const { correctPercent: articleCorrectPercent } = events
      await selfStudyReadingService.saveReadingTemplateData(2, page.data, { articleCorrectPercent })
      progress.clear()
      events.isReviewed = events.isResultShown = true
    } catch (failure) {
      tellFailure(failure, '数据提交失败，请联系客服')
    } finally {
      events.isSaving = false
    }
  }

  async function load() {
    const level = await loadQuestions(page, 'readingQuestionList')
    const article = level?.readingQuestionList?.[0]
    if (!article) return
    exam.value = {
      article: fillArticle(article),
      wordPreviewQuestionList: wordListOf(level.wordPreviewQuestionList ?? []),
      answerData: { userResponse: article.ArticleQuestions.map(() => null), currentQuestionIndex: 0 },
    }
  }
  if (!exam.value) load()

  return events
}
