import { useEventListener } from '@vueuse/core'
import { computed, reactive, ref, watch } from 'vue'
import {
  type ErrorBookParams,
  type ErrorBookRow,
  errorBookService,
} from '@/common-components/errorBookService'
import { flip } from '@/common-components/flip'
import { loadDrawing } from '@/common-components/formulas'
import { showGuides } from '@/common-components/guides/guides'
import { broadcast } from '@/core/broadcast'
import { oneAtATime } from '@/core/doubleTap'
import type { Failure } from '@/core/http'
import { isAtPage } from '@/core/keepFocus'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { provideOpenBlank } from '../math/openBlank'
import { useTest } from '../player/player'
import type { QuestionGroup } from '../player/records'
import type { PlayerSettings } from '../player/settings'
import { type LoadedRows, nearestTo, pageBeside, turnedHearts, withPage } from './loadedRows'
import { putQuestion, readOnly, resize, testOf } from './wrongQuestions'

/** A list of wrong questions, and the place in it that the pupil has tapped. */
export interface ReviewedList extends ErrorBookParams {
  currentIndex: number
  pageSize: number
}

const CLOSE_AFTER = 800

const SUBJECTS: Record<number, () => Promise<PlayerSettings>> = {
  1: async () => (await import('../english/settings')).english,
  2: async () => (await Promise.all([import('../math/settings'), loadDrawing()]))[0].math,
  3: async () => (await import('../chinese/settings')).chinese,
}

/** Shows wrong questions one by one. More of their list comes when the pupil goes on past what is there. */
export function testTemplateController() {
  const page = usePage<ReviewedList>()
  const { currentIndex, pageSize, ...params } = page.data
  const { subjectId, isFavoured } = params
  const { test, run } = useTest()
  // The blanks of formulas ask for it, though none ever opens here.
  provideOpenBlank()

  const list = ref<LoadedRows<ErrorBookRow<QuestionGroup>>>({
    rows: [],
    first: currentIndex - (currentIndex % pageSize),
    total: 0,
    pageSize,
    isFavoured,
  })
  const position = computed(() => test.value?.dealData.articleActiveIndex ?? currentIndex)
  const row = computed(() => list.value.rows[position.value - list.value.first])
  const goTo = (index: number, animated?: boolean) => test.value?.carousel.value?.goTo(index, animated)

  function begin(subject: PlayerSettings) {
    const data = testOf(subjectId, list.value.total, currentIndex)
    const item = { channel: 'errorBook', subjectId } as const
    const running = run({ page, item, data, settings: readOnly(subject), isReview: false })
    running.dealData.AssessmentTitle = '错题复习'
    showGuides({ flag: 'firstEnter', target: 'check', text: '先想一想，再点这里看解析' })
    return running
  }

  function show(subject: PlayerSettings) {
    const running = test.value ?? begin(subject)
    const { first, rows, total } = list.value
    resize(running, total)
    for (const [index, row] of rows.entries()) putQuestion(running, first + index, row.QuestionGroups)
  }

  /** Where the pupil wants to go there is nothing. */
  function turnBack(reason: string) {
    if (reason) showAlert('提示', reason)
    if (!test.value) return page.after(CLOSE_AFTER, page.close)
    goTo(nearestTo(list.value, position.value), false)
    resize(test.value, list.value.total)
  }

  const newest = page.latest()
  const subject = SUBJECTS[subjectId]()

  /** Goes on until the question is there that the pupil has turned to. */
  const load = oneAtATime(async () => {
    while (!row.value) {
      const { first, rows } = list.value
      const isBefore = position.value < first
      const wanted = pageBeside(list.value, isBefore)
      const request = errorBookService.requestErrorBookList<QuestionGroup>(params, wanted, pageSize)
      const [{ data }, settings] = await newest(Promise.all([request, subject]))
      const isAwaited = !row.value
      list.value = withPage(list.value, isBefore, data)
      if (list.value.rows.length === rows.length) return turnBack('没有更多错题了')
      show(settings)
      // The player sets up the first one itself.
      if (rows.length && isAwaited) test.value?.setUpMedia()
    }
  })
  const loadOrTell = () =>
    load().catch((failure: Partial<Failure>) => turnBack(failure.status === -1 ? '' : '作业列表加载失败!'))
  loadOrTell()
  watch(position, loadOrTell)

  let hearts: Promise<unknown> = Promise.resolve()

  function errorCollect() {
    const shown = row.value
    if (!shown) return
    const save = (favoured: boolean) => errorBookService.errorCollect({ id: shown.id, favoured, subjectId })
    hearts = Promise.all([hearts, flip(shown, 'favoured', save)])
  }

  /** The list turns its hearts, too, once the server has answered for all. */
  async function tellList() {
    await hearts
    const turned = turnedHearts(list.value)
    if (turned.length) broadcast('listNeedChange', turned)
  }
  page.untilGone(tellList)

  const next = () => goTo(position.value + 1)
  const prev = () => goTo(position.value - 1)

  function pressKey({ key, target, ctrlKey, altKey, metaKey }: KeyboardEvent) {
    if (!page.isTop.value || ctrlKey || altKey || metaKey) return
    if (key === 'ArrowLeft') prev()
    // On a button Enter presses it.
    if (key === 'ArrowRight' || (key === 'Enter' && isAtPage(target as Element))) next()
  }
  useEventListener(document, 'keydown', pressKey)

  return reactive({
    isReady: computed(() => Boolean(test.value)),
    isFavoured: computed(() => Boolean(row.value?.favoured)),
    errorCollect,
  })
}
