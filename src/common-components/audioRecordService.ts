import { urlOf } from '@/core/config'
import { http } from '@/core/http'

export interface StoredRecording {
  resourceId: string
  fileName: string
  contentType: string
  storageLocationCode: string
}

export const audioRecordService = {
  /** Makes a recording that lies in the object storage known to the platform. */
  recordAudioUUID: (recording: StoredRecording) =>
    http.post(urlOf('resourcePath', '/static/trx/metadata', { ...recording })),
}
