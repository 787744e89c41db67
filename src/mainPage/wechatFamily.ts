import { reactive } from 'vue'
import { sharedPage, shareTo, type Target } from '@/common-components/dialogs/sharing'
import { type RankData, userInformationService } from '@/common-components/userInformationService'
import { root } from '@/core/appState'
import { showAlert } from '@/core/notices'
import type { PageLife } from '@/core/page'
import { keep } from '@/core/storedRecord'
import { saveToPhotoAlbum } from '@/platform/photoAlbum'
import type { OverlayRow } from './overlays'

const KEY = 'WeChatFamilyDigLeaveTime'
const FORTNIGHT = 14 * 24 * 3600 * 1000
const LEVEL = 5

export const QR_CODE = 'images/mainPage/app/Group 4.png'

const userid = () => localStorage.getItem('userid') || root.user?.userId || ''

/** A failed request counts as "no". */
async function isBound() {
  const answer = await userInformationService.getBoundWechat(userid()).catch(() => null)
  return answer?.data.result === true
}

const invitation = () =>
  sharedPage(
    '我正在Tolvane网学习，你们快来跟我一起成长进步吧~',
    '陪伴我一起学习吧~',
    `weChatFamilyShare?userId=${userid()}`,
  )

/** Asks pupils from level 5 on to invite their parents, at most once in two weeks. */
export function wechatFamily({ after, on }: PageLife, overlays: OverlayRow, rankData: () => RankData) {
  let isAsked = false
  let binding: Promise<void> | undefined
  const events = reactive({
    /** True until the answer is there, so that nobody is invited too early. */
    isBindWechatFamily: true,
    /** The share sheet is open. */
    isSharing: false,
    readBinding,
    inviteParents,
    remindLater,
    saveToPhotoAlbum: save,
    shareMe,
    wechatFamilyShare,
    hideWeChat,
  })

  const hide = () => overlays.close('wechatFamily')

  /** Called once the user record is loaded; the experience may come later. */
  function readBinding() {
    binding ??= isBound().then(bound => {
      events.isBindWechatFamily = bound
    })
    return binding
  }

  /** Called once the experience is loaded; whether the parents are bound may be known later. */
  async function inviteParents() {
    if (isAsked) return
    isAsked = true
    await readBinding()
    const wait = Number(localStorage.getItem(KEY)) + FORTNIGHT - Date.now()
    after(Math.max(0, wait), () => {
      if (!events.isBindWechatFamily && Number(rankData().experienceLevel) >= LEVEL)
        overlays.open('wechatFamily')
    })
  }

  const postpone = () => keep(KEY, String(Date.now()))

  function remindLater() {
    postpone()
    hide()
  }

  async function save() {
    try {
      await saveToPhotoAlbum(`Tolvane网Parvel${Date.now()}.png`, QR_CODE)
      hide()
      showAlert('提示', '已保存至系统相册')
    } catch (error) {
      showAlert('提示', `保存失败~${(error as Error).message ?? ''}`)
    }
  }

  function shareMe() {
    postpone()
    events.isSharing = true
  }

  function hideWeChat() {
    events.isSharing = false
    hide()
  }

  function wechatFamilyShare(target: Target) {
    hideWeChat()
    shareTo(target, invitation()).catch(error => console.debug('Nothing was shared', error))
  }

  on('WeChatFamilyDigShow', () => overlays.open('wechatFamily'))
  return events
}
