import { reactive } from 'vue'
import { root } from '@/core/appState'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { comSimListService, type PaperQuery } from './comSimListService'

/** Without an id it stands for all. */
interface Choice {
  id?: number | string
  name: string
}

const ALL: Choice = { name: '全部' }

async function provinces() {
  const { data } = await comSimListService.getProvinceLists()
  return data.map(({ provinceId, province }) => ({ id: provinceId, name: province }))
}

async function cities(provinceId: number) {
  const { data } = await comSimListService.getRegionLists(provinceId)
  return data.rows.map(({ regionId, title }) => ({ id: regionId, name: title }))
}

async function years() {
  const header = (await comSimListService.getYearTagId()).data.findLast(({ tagName }) => tagName === '年份')
  if (!header) return []
  const { data } = await comSimListService.getYearLists(header.tagHeaderId)
  return data.map(({ tagLineId, tagName }) => ({ id: tagLineId, name: tagName })).reverse()
}

async function types() {
  const { data } = await comSimListService.getTypeLists('HomeworkTypePreference1')
  return data
    .filter(({ description }) => description === 'EXAM_PAPER_SUIT')
    .map(({ lookupCode, lookupValue }) => ({ id: lookupCode, name: lookupValue }))
}

/** What the sheet shows side by side under each of its tabs. */
export const TABS = [
  { id: 'province', desc: '地区', columns: ['provinceId', 'cityId'] },
  { id: 'year', desc: '年份', columns: ['yearTagLineId'] },
  { id: 'type', desc: '类型', columns: ['suitType'] },
] as const
export type Tab = (typeof TABS)[number]
type Column = keyof PaperQuery

/** What the pupil marks in the sheet. The marks stay as long as the page; the list uses them once they are confirmed. */
export function usePaperFilters() {
  const page = usePage()
  const marks: PaperQuery = reactive({
    provinceId: root.user?.provinceId || undefined,
    cityId: root.user?.cityId || undefined,
  })
  /** By column, null while it loads; each province has its own cities. */
  const loaded: Record<string, Choice[] | null> = reactive({})
  const keyOf = (column: Column) => (column === 'cityId' ? `cityId ${marks.provinceId}` : column)

  /** Asks once, and again after a failure. Tells whether there is something to choose from. */
  async function prepare(column: Column, load: () => Promise<Choice[]>, failure: string) {
    const key = keyOf(column)
    if (loaded[key]?.length) return true
    loaded[key] = null
    try {
      loaded[key] = await page.latest()(load())
      return true
    } catch (reason) {
      loaded[key] = []
      tellFailure(reason, failure)
      return false
    }
  }

  function prepareCityLists() {
    const { provinceId } = marks
    if (provinceId) prepare('cityId', () => cities(provinceId), '获取市列表失败')
  }

  return reactive({
    tab: TABS[0] as Tab,
    choicesOf(column: Column) {
      const choices = loaded[keyOf(column)]
      return choices === null ? null : [ALL, ...(choices ?? [])]
    },
    isChosen: (column: Column, { id }: Choice) => marks[column] === id,

    /** False when there are no provinces: then the sheet is of no use. */
    async load() {
      prepareCityLists()
      return prepare('provinceId', provinces, '获取省列表失败')
    },

    handleChooseList(tab: Tab) {
      this.tab = tab
      if (tab.id === 'year') prepare('yearTagLineId', years, '获取年份列表失败')
      if (tab.id === 'type') prepare('suitType', types, '获取类型列表失败')
    },

    choose(column: Column, { id }: Choice) {
      if (column === 'provinceId' && id !== marks.provinceId) marks.cityId = undefined
      Object.assign(marks, { [column]: id })
      if (column === 'provinceId') prepareCityLists()
    },

    marked: () => ({ ...marks }),
  })
}
