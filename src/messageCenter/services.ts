import { urlOf } from '@/core/config'
import { http } from '@/core/http'

export interface Message {
  _id: string
  /** The kind of message, which decides on its icon and on what a tap opens. */
  messageAttribute: number
  messageTitle: string
  realSendTime: string
  messageShortDescription: string
  /** 1 unread, 2 read. */
  status: number
  homeworkOrPlaylist?: {
    assessmentId: number | string
    assessmentIdString?: string
    sessionId: number | string
  } | null
}

export interface DetailMessage extends Message {
  messageContent?: string | null
  /** A web page that is shown instead of the text. */
  h5Url?: string | null
  messagePushType?: number | string
}

interface MessageList {
  data?: Message[] | null
  paging?: { hasNext?: boolean } | null
}

const pathOf = (id: string) => `/sec/records/${encodeURIComponent(id)}`

export const messageService = {
  messageList: ({ currentPage, pageSize }: { currentPage: number; pageSize: number }) =>
    http.get<MessageList | ''>(
      urlOf('messageCenterBasePath', '/sec/records', {
        roleTypeId: 1,
        pageNo: currentPage,
        pageSize,
        clientType: 2,
      }),
    ),
}

export const detailMessageService = {
  /** From now on the message counts as read. */
  detailMessage: (id: string) => http.get<DetailMessage>(urlOf('messageCenterBasePath', `${pathOf(id)}/1/2`)),

  /** Loads somebody else's message without marking it as read. */
  reviewMessage: (id: string) =>
    http.get<DetailMessage>(urlOf('messageCenterBasePath', `/sec/records/review/${encodeURIComponent(id)}`)),
}

export const deleteMessageService = {
  deleteMessage: ({ _id }: Message) => http.delete(urlOf('messageCenterBasePath', pathOf(_id))),
}
