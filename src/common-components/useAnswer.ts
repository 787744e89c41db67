import { shallowReactive } from 'vue'
import { reasonOf } from '@/core/http'
import { usePage } from '@/core/page'

/** Loads data for a part of a page as it opens. `ask` retries. */
export function useAnswer<T>(load: () => Promise<T>) {
  const newest = usePage().latest()
  const answer = shallowReactive({
    data: undefined as T | undefined,
    failed: false,
    async ask() {
      answer.failed = false
      try {
        answer.data = await newest(load())
      } catch (failure) {
        console.debug('This part stays empty', reasonOf(failure))
        answer.failed = true
      }
    },
  })
  answer.ask()
  return answer
}
