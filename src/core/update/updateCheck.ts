import { device } from '@/platform/device'
import { lifecycle } from '@/platform/lifecycle'
import { updateService, type VersionInfo } from '@/platform/updateService'
import { rootConfig, urlOf } from '../config'
import { http, reasonOf } from '../http'
import { versionDialog } from '../notices'
import type { usePage } from '../page'
import { session } from '../session'

export interface Manifest {
  release: string
  min_native_interface: number
}

interface Update {
  newVersion: string
  /** True: only a new shell from the store helps. False: the app fetches its new content itself. */
  updateStyle?: boolean
  /** The store update can't be refused. */
  forceUpdateFlag?: boolean
}

export function openVersionDialog({ newVersion, updateStyle = false, forceUpdateFlag = false }: Update) {
  Object.assign(versionDialog, { visible: true, newVersion, updateStyle, forceUpdateFlag })
}

export const manifestUrl = () => urlOf('qdPath', `${rootConfig.appWebFolder}/chcp.json`)

/** "holden" is nothing newer. The first part that differs decides; what is no number differs from nothing. */
export function hotVersionResult(localVersion: string, remoteVersion: string) {
  const [local, remote] = [localVersion, remoteVersion].map(version =>
    version.split('.').map(part => Number.parseInt(part, 10)),
  )
  for (const [index, part] of local.entries()) {
    if (part > remote[index]) return 'holden'
    if (part < remote[index]) return index < 2 ? 'forced' : 'optional'
  }
  return 'holden'
}

function nativeBuild({ buildVersion }: VersionInfo) {
  const build = Number.parseInt(buildVersion, 10)
  return device.platform === 'Android' ? Math.floor(build / 10) : build
}

export function updateFor(
  installed: VersionInfo,
  { release, min_native_interface }: Manifest,
): Update | null {
  const result = hotVersionResult(installed.currentWebVersion, release)
  if (result === 'holden') return null
  const updateStyle = nativeBuild(installed) < min_native_interface
  // Nobody could get past a dialog that waits for content which this shell can't install.
  if (!updateStyle && !updateService.installsContent()) return null
  return {
    newVersion: release,
    updateStyle,
    forceUpdateFlag: result === 'forced',
  }
}

/**
 * Opens the version dialog when there is something newer. The callers go on by the outcome: "opened" while
 * the dialog has the word, "current" with nothing to do, "unreachable" when nobody could tell.
 */
export async function checkForUpdate() {
  if (versionDialog.visible) return 'opened'
  try {
    const [installed, manifest] = await Promise.all([
      updateService.getVersionInfo(),
      http.get<Manifest>(manifestUrl(), {
        params: { random: Math.random() },
        headers: { 'Cache-Control': 'no-cache' },
      }),
    ])
    const update = updateFor(installed, manifest.data)
    if (update) openVersionDialog(update)
    return update ? 'opened' : 'current'
  } catch (failure) {
    console.debug('no update check', reasonOf(failure))
    return 'unreachable'
  }
}

/** Checks now and at every return to the app, for as long as the page stands. */
export function keepChecking(
  { untilGone }: Pick<ReturnType<typeof usePage>, 'untilGone'>,
  check: () => void,
) {
  lifecycle.onReady(() => {
    untilGone(
      lifecycle.onResume(() => {
        session.resume = true
        check()
      }),
    )
    check()
  })
}
