import { reactive } from 'vue'
import type { Failure } from '@/core/http'
import { showAlert, tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { GONE, videoService } from './videoService'

const LONGEST = 200
const READ = 2000

/** Sends a comment on a video. */
export function microSuggestionController() {
  const page = usePage<{ microVideoId: number }>()

  const events = reactive({
    suggestion: '',
    isSending: false,
    submitSuggestion,
    /** Some keyboards leave such narrow blanks between the syllables. */
    dealSpecificWord() {
      events.suggestion = events.suggestion.replaceAll('\u2006', '')
    },
  })

  async function submitSuggestion() {
    const { suggestion } = events
    if (!suggestion.trim()) return showAlert('提示', '输入内容不能为空')
    if (suggestion.length > LONGEST) return showAlert('提示', '评论内容不能超过200字！')
    events.isSending = true
    try {
      await videoService.saveSuggestion(page.data.microVideoId, suggestion)
      showAlert('提示', '评论成功')
      page.after(READ, page.close)
    } catch (failure) {
      tellFailure(failure, (failure as Failure).status === 404 ? GONE : '评论失败')
      events.isSending = false
    }
  }

  return events
}
