import { reactive } from 'vue'
import { urlOf } from '@/core/config'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { lifecycle } from '@/platform/lifecycle'
import { createMediaPlayer } from '@/platform/mediaPlayer'
import type { Word } from './readingService'

/** Milliseconds until a sound that hasn't started counts as failed. */
const LOADING_LIMIT = 10_000

/** Plays how words are pronounced, one at a time. `retries` of a sound that doesn't load go unnoticed. */
export function useWordSound(retries = 0) {
  const page = usePage()
  /** Counted since a word was last heard, not since the last tap: without a network a further tap has no retries. */
  let failures = 0
  let end = () => {}

  const sound = reactive({
    /** Id of the word that is playing or loading. */
    playing: undefined as number | undefined,

    stop() {
      end()
      end = () => {}
      sound.playing = undefined
    },

    play(word: Word) {
      sound.stop()
      if (!word.audioUuid) return showAlert('提示', '抱歉！没有音频文件！')
      sound.playing = word.questionId
      let isOver = false
      const player = createMediaPlayer(
        urlOf('cdnResourcePath', '/resource', { resourceId: word.audioUuid }),
        () => isOver || (failures++ < retries ? sound.play(word) : giveUp()),
        status => {
          if (isOver) return
          if (status === 'stopped') sound.stop()
          if (status !== 'running') return
          failures = 0
          endWaiting()
        },
      )
      const endWaiting = page.after(LOADING_LIMIT, giveUp)
      end = () => {
        isOver = true
        endWaiting()
        player.release()
      }
      player.play()
    },
  })

  function giveUp() {
    sound.stop()
    showAlert('提示', '抱歉！音频文件加载失败！')
  }

  page.untilGone(() => sound.stop())
  page.untilGone(lifecycle.onPause(() => sound.stop()))
  return sound
}

export type WordSound = ReturnType<typeof useWordSound>
