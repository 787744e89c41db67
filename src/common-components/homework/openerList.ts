import { broadcast, type CurrentItem } from '@/core/broadcast'
import { reasonOf } from '@/core/http'
import { SettingsService } from '@/core/settingsService'
import { isEmpty } from '@/core/util'

/**
 * Remembers the list that a test was opened from: by the end the pupil may have opened the next one. The
 * function returned tells that list what has become of the test.
 */
export function openerList(name: 'currentItem' | 'comSimCurrentItem') {
  const { channel, itemsIndex, itemIndex } = (SettingsService.get(name) || {}) as CurrentItem

  return async (fresh: Promise<unknown>) => {
    try {
      const param = await fresh
      // The teacher has taken the homework back.
      if (isEmpty(param)) return
      const current = { channel, itemsIndex, itemIndex, param }
      SettingsService.set(name, current)
      broadcast(name, current)
    } catch (failure) {
      console.debug('The list keeps its old item', reasonOf(failure))
    }
  }
}
