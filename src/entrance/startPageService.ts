import { urlOf } from '@/core/config'
import { http } from '@/core/http'

/** The advert of the start page. */
export interface Advert {
  messageType: number
  messages?: {
    /** The picture: a PNG file in base64. */
    coverImageId?: string
    messageAttribute?: number
  }[]
  h5Url?: string
  messageContent?: string
}

export const startPageService = {
  getAdvMess: (param: { roleTypeId: string; clientType: string }) =>
    http.get<Advert | '' | null>(urlOf('messageCenterBasePath', '/anonymous/records/ad', param), {
      timeout: 5000,
      isQuiet: true,
    }),

  /** The advert for the pupil who is signed in. */
  getAdvMessDetail: (roleTypeId: number) =>
    http.get<Advert | '' | null>(
      urlOf('messageCenterBasePath', '/sec/records/ad', { roleTypeId, clientType: 2 }),
    ),
}
