import { reactive, shallowReactive } from 'vue'
import {
  type ErrorBookParams,
  type ErrorBookRow,
  errorBookService,
} from '@/common-components/errorBookService'
import { flip } from '@/common-components/flip'
import { showGuides } from '@/common-components/guides/guides'
import { usePagedList } from '@/common-components/lists/pagedList'
import type { QuestionGroup } from '@/common-components/questions/records'
import { oneAtATime } from '@/core/doubleTap'
import { globalNavigator } from '@/core/navigator'
import { showToast } from '@/core/notices'
import { usePage } from '@/core/page'
import { listFilter, listsOf } from './listFilter'
import { skipsNote } from './practiceNote'
import { practise } from './practise'

export type WrongQuestion = ErrorBookRow<QuestionGroup>

const PAGE_SIZE = 20

const ORDERS: { title: string; orderBy: ErrorBookParams['orderBy'] }[] = [
  { title: '时间', orderBy: 'answerDate' },
  { title: '答错次数', orderBy: 'errorCount' },
  { title: '题型', orderBy: 'questionTypeOrder' },
]

/** The wrong questions of a subject: to be sorted, narrowed, looked at whole, and practised. */
export function mainErrorBookController() {
  const page = usePage<{ subjectId: number }>()
  const { subjectId } = page.data
  const newest = page.latest()
  let hasNext = true

  const list = usePagedList<WrongQuestion>(ask, PAGE_SIZE, () => hasNext)
  const filter = listFilter(subjectId)

  const events = reactive({
    list,
    params: {
      subjectId,
      orderBy: ORDERS[0].orderBy,
      isCorrect: '',
      isFavoured: false,
      ...listsOf([]),
    } as ErrorBookParams,
    /** As the server counts them. */
    selectedCount: 0,
    get isFiltered() {
      return (
        this.params.isFavoured ||
        Object.values(this.params).some(value => Array.isArray(value) && value.length)
      )
    },

    showNotice: true,
    closeNotice() {
      events.showNotice = false
    },

    orders: ORDERS.map(({ title }) => title),
    get order() {
      return ORDERS.findIndex(({ orderBy }) => orderBy === this.params.orderBy)
    },
    isSorting: false,
    errorBookSortChoice(index: number) {
      events.isSorting = false
      renew({ orderBy: ORDERS[index].orderBy })
    },

    filter,
    searchErrorBook: () => renew(filter.confirm()),

    errorCollect: (row: WrongQuestion) =>
      flip(row, 'favoured', favoured =>
        errorBookService.errorCollect({ id: row.id, favoured, subjectId: row.subjectId }),
      ),
    homeworkDetail: oneAtATime(homeworkDetail),

    /** The practice explains itself first. */
    isAsking: false,
    consolidate() {
      if (skipsNote('consolidate')) return events.toTemplateModule()
      events.isAsking = true
    },
    toTemplateModule() {
      events.isAsking = false
      return practise({ feature: 1, ...events.params })
    },
  })

  /** A row whose heart was taken back stays in sight among the favourites, though the server has it there no more. */
  const isListed = ({ favoured }: WrongQuestion) => favoured || !events.params.isFavoured

  /** Goes by the rows that the server still lists, so that none is left out. */
  async function ask(wanted: number, pageSize: number): Promise<WrongQuestion[]> {
    const before = wanted === 1 ? [] : list.rows
    const next = Math.floor(before.filter(isListed).length / pageSize) + 1
    const { data } = await newest(
      errorBookService.requestErrorBookList<QuestionGroup>(events.params, next, pageSize),
    )
    const known = new Set(before.map(({ id }) => id))
    const fresh = data.rows.filter(({ id }) => !known.has(id))
    events.selectedCount = data.total
    hasNext = fresh.length > 0 && next * pageSize < data.total
    return fresh.map(row => shallowReactive(row))
  }

  function renew(changes: Partial<ErrorBookParams>) {
    events.params = { ...events.params, ...changes }
    list.restart()
  }

  async function homeworkDetail(row: WrongQuestion) {
    const currentIndex = list.rows.filter(isListed).indexOf(row)
    if (currentIndex < 0) return showToast('这道题已取消收藏')
    await globalNavigator.pushPage('pages/errorBook/testTemplate', {
      data: { ...events.params, currentIndex, pageSize: PAGE_SIZE },
    })
  }

  page.on('error_book_list_refresh', () => void list.refresh())
  page.on('listNeedChange', changed => {
    for (const { id, favoured } of changed) {
      const row = list.rows.find(each => each.id === id)
      if (row) row.favoured = favoured
    }
  })

  showGuides({ flag: 'errList', target: 'errorBookFilter', text: '点这里，筛选错题' })
  return events
}
