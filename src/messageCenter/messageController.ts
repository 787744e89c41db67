import { reactive } from 'vue'
import { openNamedHomework } from '@/common-components/homework/router'
import { withTextTwins } from '@/common-components/homework/taskRecords'
import { usePagedList } from '@/common-components/pagedList'
import { broadcast } from '@/core/broadcast'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { deleteMessageService, detailMessageService, type Message, messageService } from './services'

const PAGE_SIZE = 15
const [UNREAD, READ] = [1, 2]

/** Messages without a text of their own; whatever isn't here has one, which its page shows. */
const ACTIONS: Partial<Record<number, (message: Message) => unknown>> = {
  96: () => globalNavigator.pushPage('pages/homeWork/app/task'),
  97: () => {},
  98: ({ homeworkOrPlaylist }) => openNamedHomework(withTextTwins({ ...homeworkOrPlaylist }), 'message'),
  20191225: () => showAlert('提示', '活动已经结束'),
}

const showInFull = ({ _id }: Message) =>
  globalNavigator.pushPage('pages/messageCenter/detailMessage', { data: { messageId: _id } })

/** The messages of the pupil, the newest first. */
export function messageController() {
  const page = usePage()
  let hasNext = true
  let pageSize = PAGE_SIZE
  let last: Promise<unknown> = Promise.resolve()

  /** A deletion moves up all that follows; a page that was read meanwhile would leave out a message. */
  function inTurn<T>(work: () => Promise<T>) {
    const mine = last.then(work)
    last = mine.catch(() => {})
    return mine
  }

  /** Goes by the rows that are shown, not by the pages so far: some may have been deleted. */
  async function ask(wanted: number): Promise<Message[]> {
    // A list that is renewed comes back as long as it was.
    if (wanted === 1) pageSize = Math.max(PAGE_SIZE, list.rows.length)
    const known = new Set(wanted === 1 ? [] : list.rows.map(({ _id }) => _id))
    for (let currentPage = Math.floor(known.size / pageSize) + 1; ; currentPage++) {
      const { data } = await messageService.messageList({ currentPage, pageSize })
      const { data: rows = [], paging } = data || {}
      hasNext = paging?.hasNext === true
      const fresh = rows.filter(({ _id }) => !known.has(_id))
      if (fresh.length || !hasNext) return fresh
    }
  }

  const list = usePagedList<Message>(
    wanted => inTurn(() => ask(wanted)),
    PAGE_SIZE,
    () => hasNext,
  )

  function setStatus(_id: string, status: number) {
    list.rows = list.rows.map(row => (row._id === _id ? { ...row, status } : row))
  }

  /** To ask for a message is to read it; the first answer may still call it unread. */
  async function read(_id: string, isFirst: boolean) {
    try {
      const { data } = await detailMessageService.detailMessage(_id)
      setStatus(_id, isFirst ? READ : data.status)
    } catch (failure) {
      console.debug('The message keeps its dot', reasonOf(failure))
    }
  }

  async function open(message: Message) {
    const act = ACTIONS[message.messageAttribute]
    if (act) read(message._id, true)
    try {
      await (act ?? showInFull)(message)
    } catch (failure) {
      console.debug('The message opened nothing', reasonOf(failure))
    }
  }

  async function remove(message: Message) {
    try {
      const { status } = await deleteMessageService.deleteMessage(message)
      if (status === 204) list.rows = list.rows.filter(({ _id }) => _id !== message._id)
    } catch (failure) {
      console.debug('The message stays', reasonOf(failure))
    }
  }

  page.on('refreshMessageList', ({ _id }) => read(_id, false))
  page.untilGone(() => broadcast('refreshMessageCounts', { num: 2 }))

  const events = reactive({
    list,
    /** The message that is on its way to the screen; until it is there no other one opens. */
    messageId: '',
    isUnread: ({ status }: Message) => status === UNREAD,

    async changeClicks(message: Message) {
      if (events.messageId) return
      events.messageId = message._id
      await open(message)
      events.messageId = ''
    },

    async deleteMessage(message: Message) {
      await inTurn(() => remove(message))
      if (!list.rows.length) await list.refresh()
    },
  })
  return events
}
