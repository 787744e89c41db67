import type { Context } from 'hono'
import { classOf, trackingIdOf } from '../homeWork/runs'
import type { Pupil } from '../samplePupils'
import { addressOf, type Family } from '../state'
import { assessmentIdOf, HOMEWORK } from '../templates/samples'
import { hasMessages, MESSAGES, type SampleMessage, UNLISTED } from './samples'

const HOUR = 3_600_000
const [UNREAD, READ] = [1, 2]
/** How many of the newest messages are unread. */
const FRESH = 8

/** Too long for a number. */
const DELETED_HOMEWORK = '1328541900734999999'

interface Kept extends SampleMessage {
  _id: string
  status: number
  realSendTime: string
}

/** The messages of each pupil. */
export const records: Family = (app, state) => {
  const api = app.basePath('/api/message/v1/sec/records')
  const boxes = new Map<Pupil, Kept[]>()

  /** Two a day until yesterday, as a clock in Nanjing shows it. */
  function sentAt(index: number) {
    const day = new Date(state.startedAt + 8 * HOUR - (Math.floor(index / 2) + 1) * 24 * HOUR)
    return `${day.toISOString().slice(0, 10)} ${index % 2 ? '12:05' : '17:20'}`
  }

  function boxOf(c: Context) {
    const pupil: Pupil = c.get('pupil')
    const box =
      boxes.get(pupil) ??
      (hasMessages(state, pupil) ? MESSAGES : []).map((message, index) => ({
        ...message,
        _id: `${pupil.user.userId}-${index + 1}`,
        status: index < FRESH ? UNREAD : READ,
        realSendTime: sentAt(index),
      }))
    boxes.set(pupil, box)
    return box
  }

  function homeworkOf(pupil: Pupil, title: string) {
    const test = HOMEWORK.find(each => each.title === title)
    const assessmentId = test ? assessmentIdOf(test) : DELETED_HOMEWORK
    const trackingId = test ? trackingIdOf(pupil, test) : DELETED_HOMEWORK
    return {
      assessmentId: Number(assessmentId),
      assessmentIdString: assessmentId,
      sessionUserTrackingId: Number(trackingId),
      sessionUserTrackingIdString: trackingId,
      sessionId: test ? classOf(pupil, test) : pupil.user.classList[0]?.globalSessionId,
      userId: pupil.user.ubuserId,
      subjectId: test?.launch?.SubjectId ?? 1,
    }
  }

  function listed(c: Context, { messageContent: _, page: __, homework, ...message }: Kept) {
    return { ...message, homeworkOrPlaylist: homework ? homeworkOf(c.get('pupil'), homework) : null }
  }

  function whole(c: Context, message: SampleMessage | undefined) {
    if (!message) return c.json({ message: 'There is no such message.' }, 404)
    const { page, messageContent, homework: _, ...told } = message
    return c.json({
      ...told,
      messageContent: messageContent?.replaceAll('href="/', `href="${addressOf(state, c, '/')}`) ?? '',
      h5Url: page ? addressOf(state, c, page) : '',
    })
  }

  const find = (c: Context, id = c.req.param('id')) => boxOf(c).find(({ _id }) => _id === id)

  api.get('/', c => {
    const { pageNo = '1', pageSize = '15' } = c.req.query()
    const box = boxOf(c)
    const end = Number(pageNo) * Number(pageSize)
    const rows = box.slice(end - Number(pageSize), end)
    return c.json({ data: rows.map(message => listed(c, message)), paging: { hasNext: end < box.length } })
  })

  api.get('/new/count', c => c.json({ counts: boxOf(c).filter(({ status }) => status === UNREAD).length }))

  api.get('/:id/1/2', c => {
    const message = find(c)
    if (message) message.status = READ
    return whole(c, message ?? UNLISTED[c.req.param('id')])
  })

  api.get('/review/:id', c => whole(c, find(c) ?? UNLISTED[c.req.param('id')]))

  /** The push service has its own ids for the messages. */
  api.get('/jpush/:id/1/2', c => {
    const message = find(c, c.req.param('id').replace('push-', ''))
    return message ? c.json({ _id: message._id }) : c.json({ message: 'There is no such message.' }, 404)
  })

  api.delete('/:id', c => {
    const message = find(c)
    if (!message) return c.json({ message: 'There is no such message.' }, 404)
    boxOf(c).splice(boxOf(c).indexOf(message), 1)
    return c.body(null, 204)
  })
}
