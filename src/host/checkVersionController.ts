import { computed, onScopeDispose, reactive } from 'vue'
import { takeBackButton } from '@/core/backStack'
import { broadcast } from '@/core/broadcast'
import { rootConfig, urlOf } from '@/core/config'
import { oneAtATime } from '@/core/doubleTap'
import { http } from '@/core/http'
import { showAlert, versionDialog } from '@/core/notices'
import { keep } from '@/core/storedRecord'
import { manifestUrl, refuseUpdate } from '@/core/updateCheck'
import { openInSystem } from '@/platform/browser'
import { device } from '@/platform/device'
import { ASSETS_NOT_INSTALLED, type UpdateError, updateService } from '@/platform/updateService'

type ChcpStatus =
  | 'CHCP_CHECKING_UPDATE'
  | 'CHCP_DOWNLOADING_UPDATE'
  | 'CHCP_INSTALLING_UPDATE'
  | 'CHCP_UPDATE_LOAD_FAILED'
  | 'CHCP_UPDATE_INSTALL_FAILED'

/** Sends the pupil to the store, or fetches and installs the new content while the dialog is up. */
export function versionController() {
  let open = true
  let clickGesture = ''
  let goOnWithAssets = () => {}
  const fetchUpdate = oneAtATime(fetchAndInstall)

  const events = reactive({
    chcpStatus: 'CHCP_CHECKING_UPDATE' as ChcpStatus,
    chcpUpdateFileList: [] as string[],
    chcpDownloadedFileSet: new Set<string>(),
    chcpUpdateProgress: computed((): number => {
      const { chcpUpdateFileList: all, chcpDownloadedFileSet: done } = events
      return all.length ? Math.round((done.size / all.length) * 100) : 0
    }),
    releaseNotes: '',
    ignore,
    downLoad,
    gesture,
  })

  listen('assetsInstalled', () => goOnWithAssets())
  listen('filesKnown', ({ files }) => {
    if (!files) return
    events.chcpUpdateFileList = files
    events.chcpStatus = 'CHCP_DOWNLOADING_UPDATE'
  })
  listen('fileDownloaded', ({ file }) => file && events.chcpDownloadedFileSet.add(file))
  listen('readyToInstall', () => {
    events.chcpStatus = 'CHCP_INSTALLING_UPDATE'
  })
  listen('loadFailed', () => {
    events.chcpStatus = 'CHCP_UPDATE_LOAD_FAILED'
  })
  listen('installFailed', () => {
    events.chcpStatus = 'CHCP_UPDATE_INSTALL_FAILED'
  })

  function listen(...[event, react]: Parameters<typeof updateService.on>) {
    // Most apps that are sent to the store have no plug-in to listen to.
    if (versionDialog.needsStore) return
    onScopeDispose(updateService.on(event, react))
  }

  async function fetchAndInstall(): Promise<void> {
    events.chcpUpdateFileList = []
    events.chcpDownloadedFileSet.clear()
    try {
      await updateService.fetchUpdate(manifestUrl())
    } catch (error) {
      if ((error as UpdateError).code !== ASSETS_NOT_INSTALLED) return fail('CHCP_UPDATE_LOAD_FAILED', error)
      await new Promise<void>(resolve => {
        goOnWithAssets = resolve
      })
      if (open) await fetchAndInstall()
      return
    }
    // Installing restarts the app, so nothing is installed once the dialog is closed.
    if (open && (await updateService.isReadyToInstall())) await install()
    else finish()
  }

  async function install() {
    try {
      await updateService.install()
      finish()
    } catch (error) {
      fail('CHCP_UPDATE_INSTALL_FAILED', error)
    }
  }

  function fail(status: ChcpStatus, error: unknown) {
    if (!open) return
    events.chcpStatus = status
    showAlert('提示', `热更新失败，错误码[${(error as UpdateError).code}]`)
  }

  function hide() {
    open = false
    versionDialog.visible = false
  }

  function finish() {
    if (!open) return
    hide()
    broadcast('ignoreVersion', true)
  }

  function ignore() {
    refuseUpdate()
    keep('ignoreVersion', 'true')
    finish()
  }

  function downLoad() {
    if (!versionDialog.needsStore) return fetchUpdate()
    openInSystem(device.platform === 'iOS' ? rootConfig.appStorePage : rootConfig.downloadPage)
  }

  function gesture(corner: string) {
    clickGesture += corner
    if (clickGesture !== rootConfig.updateAccessCode) return
    keep('ignoreVersion', 'true')
    hide()
  }

  async function readReleaseNotes() {
    const address = urlOf('qdPath', `${rootConfig.appWebFolder}/pages/versionText.html`)
    const answer = await http.get<string>(address).catch(() => null)
    events.releaseNotes = answer?.data ?? ''
  }

  // The device's back button must not close the dialog.
  onScopeDispose(takeBackButton(() => {}))
  onScopeDispose(() => {
    open = false
  })
  readReleaseNotes()
  if (!versionDialog.needsStore) fetchUpdate()
  return events
}
