import { keep } from '@/core/storedRecord'

const KEY = 'historySearchContent'
const KEPT = 10

/** The newest keyword first. */
export function readHistory(): string[] {
  try {
    const words = JSON.parse(localStorage.getItem(KEY) ?? '')
    return Array.isArray(words) ? words : []
  } catch {
    return []
  }
}

export function addToHistory(keyword: string) {
  const words = [keyword, ...readHistory().filter(word => word !== keyword)].slice(0, KEPT)
  keep(KEY, JSON.stringify(words))
}

export const clearHistory = () => keep(KEY, '')
