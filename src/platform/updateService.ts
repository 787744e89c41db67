import { Capacitor, type PluginListenerHandle, registerPlugin } from '@capacitor/core'
import { rootConfig } from '@/core/config'
import { device } from './device'
import { endOf } from './nativeEvents'

export interface VersionInfo {
  currentWebVersion: string
  /** Digits; on Android ten times the build number. */
  buildVersion: string
}

export interface UpdateError {
  code: number
}

/** An error code: the app's files have not been copied yet from the package to where they can be replaced. */
export const ASSETS_NOT_INSTALLED = -18

export type UpdateEvent =
  'filesKnown' | 'fileDownloaded' | 'readyToInstall' | 'loadFailed' | 'installFailed' | 'assetsInstalled'

interface UpdateDetail {
  files?: string[]
  file?: string
}

/** A plug-in that replaces the app's pages and scripts, after it has checked each file against the content list. */
export interface ContentUpdate {
  getVersionInfo(): Promise<VersionInfo>
  fetchUpdate(request: { manifestUrl: string }): Promise<void>
  isReadyToInstall(): Promise<{ ready: boolean }>
  install(): Promise<void>
  addListener(event: UpdateEvent, f: (detail: UpdateDetail) => void): Promise<PluginListenerHandle>
}

const native = registerPlugin<ContentUpdate>('ContentUpdate', {
  web: () => import('./updateStandIn').then(({ updateStandIn }) => updateStandIn),
})

/** The native side can only send its code as text. */
async function withCode(work: Promise<void>) {
  try {
    await work
  } catch (error) {
    const code = Number((error as { code?: unknown }).code)
    throw Object.assign(new Error(`Update failed: ${code}`), { code }) satisfies UpdateError
  }
}

export const updateService = {
  /** Without such a plug-in updates come from the store only. In a browser `updateStandIn` plays an update. */
  installsContent: () => Capacitor.isPluginAvailable('ContentUpdate'),

  async getVersionInfo(): Promise<VersionInfo> {
    if (updateService.installsContent()) return native.getVersionInfo()
    const { App } = await import('@capacitor/app')
    const { build } = await App.getInfo()
    const buildVersion = device.platform === 'Android' ? `${build}0` : build
    return { currentWebVersion: rootConfig.currentVersion, buildVersion }
  },

  /** Rejects with an `UpdateError`, as `install` does. */
  fetchUpdate: (manifestUrl: string) => withCode(native.fetchUpdate({ manifestUrl })),
  isReadyToInstall: () =>
    native.isReadyToInstall().then(
      ({ ready }) => ready,
      () => false,
    ),
  install: () => withCode(native.install()),
  /** Returns the function that ends the listening. */
  on: (event: UpdateEvent, f: (detail: UpdateDetail) => void) => endOf(native.addListener(event, f)),
}
