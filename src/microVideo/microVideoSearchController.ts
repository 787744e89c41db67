import { reactive } from 'vue'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { addToHistory, clearHistory, readHistory } from './searchHistory'

/** Takes a keyword for the list below, and remembers the last ones. */
export function microVideoSearchController() {
  const page = usePage<{ search: (keyword: string) => void }>()

  const events = reactive({
    searchText: '',
    historySearchContent: readHistory(),

    goToSearchResultPage() {
      const { searchText } = events
      if (!searchText.trim()) return showAlert('提示', '请输入搜索关键词')
      page.close()
      page.data.search(searchText)
      addToHistory(searchText)
    },

    /** The newest keyword is the one wanted most often. */
    searchHistory() {
      events.searchText = events.historySearchContent[0] ?? ''
    },

    clearHistorySearch() {
      clearHistory()
      events.historySearchContent = []
    },
  })
  return events
}
