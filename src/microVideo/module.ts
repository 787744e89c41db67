import type { PageTable } from '@/core/navigator'

export const microVideoPages: PageTable = {
  'pages/microVideo/app/microVideo': () => import('./microVideo.vue'),
  'pages/microVideo/app/microVideoSearch': () => import('./microVideoSearch.vue'),
  'pages/microVideo/app/microVideoPlayer': () => import('./microVideoPlayer.vue'),
  'pages/microVideo/app/microSuggestion': () => import('./microSuggestion.vue'),
}
