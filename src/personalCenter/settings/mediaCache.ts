import { reactive } from 'vue'
import { leftoverSounds } from '@/common-components/leftoverSounds'
import { showAlert } from '@/core/notices'
import { files } from '@/platform/files'

const MEGABYTE = 1024 * 1024

export function mediaCache() {
  const cache = reactive({
    /** In megabytes. */
    totalSize: 0,

    async getFileCacheSize() {
      const found = await leftoverSounds().catch(() => [])
      cache.totalSize = found.reduce((sum, { size }) => sum + size, 0) / MEGABYTE
    },

    async deleteCacheFile() {
      const found = await leftoverSounds().catch(() => [])
      const removals = await Promise.allSettled(found.map(({ url }) => files.remove(url)))
      await cache.getFileCacheSize()
      showAlert('提示', removals.some(({ status }) => status === 'rejected') ? '清除失败' : '清除成功')
    },
  })
  return cache
}
