import { reactive } from 'vue'
import { taskWorker } from '@/common-components/taskWorker'
import { showAlert } from '@/core/notices'
import { files } from '@/platform/files'

const MEGABYTE = 1024 * 1024

/** Sounds that tests have left on the device. A recording that still has to be sent lies beside them, and stays. */
async function leftovers() {
  const waiting = taskWorker.waitingFiles()
  const all = await files.list(await files.audioFolder())
  return all.filter(({ isDirectory, name }) => !isDirectory && !waiting.includes(name))
}

export function mediaCache() {
  const cache = reactive({
    /** In megabytes. */
    totalSize: 0,

    async getFileCacheSize() {
      const found = await leftovers().catch(() => [])
      cache.totalSize = found.reduce((sum, { size }) => sum + size, 0) / MEGABYTE
    },

    async deleteCacheFile() {
      const found = await leftovers().catch(() => [])
      const removals = await Promise.allSettled(found.map(({ url }) => files.remove(url)))
      await cache.getFileCacheSize()
      showAlert('提示', removals.some(({ status }) => status === 'rejected') ? '清除失败' : '清除成功')
    },
  })
  return cache
}
