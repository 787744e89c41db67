import { vi } from 'vitest'
import clientConfig from '../../public/config/ClientConfig.json'
import type { usePlatform } from './platform'

/**
 * The app starts anew, and its pupil looks at the home page: only what is stored is still there. `photos` are the paths of
 * photographs among the app's files. Returns what the pupil may be asked, and the open pages.
 */
export async function startAnew({ state }: ReturnType<typeof usePlatform>, photos: string[] = []) {
  vi.resetModules()
  const { applyConfig } = await import('@/core/config')
  const { installSessionRules } = await import('@/core/sessionRules')
  const { storeToken } = await import('@/core/session')
  const { broadcast, listen } = await import('@/core/broadcast')
  const { globalNavigator } = await import('@/core/navigator')
  const { keepFile } = await import('@/platform/filesWeb')
  const { question } = await import('@/common-components/dialogs/asking')
  await import('@/templates/module')
  applyConfig(clientConfig, 'https://www.example.test/')
  installSessionRules()
  storeToken({ refresh_token: '', ...state.sessions.open(state.pupils[0]) })
  for (const path of photos) await keepFile(path, new Blob(['a photograph'], { type: 'image/jpeg' }))
  ;(globalNavigator.pages as object[]).push({ id: 0, path: 'pages/home' })
  listen('askAtHome', ask => void ask().catch(() => {}))
  broadcast('signedIn')
  return { question, globalNavigator }
}
