import { beforeEach, expect, it, vi } from 'vitest'
import clientConfig from '../../public/config/ClientConfig.json'
import { type UpdateEvent, updateService } from './updateService'
import { updateStandIn } from './updateStandIn'

const EVENTS: UpdateEvent[] = [
  'filesKnown',
  'fileDownloaded',
  'readyToInstall',
  'loadFailed',
  'installFailed',
  'assetsInstalled',
]

/** Fetches and installs as the update dialog does, and writes down what it hears. */
async function update() {
  const heard: string[] = []
  const ends = EVENTS.map(event => updateService.on(event, ({ file }) => heard.push(file ? 'file' : event)))
  const failed = (error: { code: number }) => heard.push(`error ${error.code}`)
  await updateService.fetchUpdate('https://www.example.test/chcp.json').catch(failed)
  await new Promise(resolve => setTimeout(resolve, 100))
  if (await updateService.isReadyToInstall()) {
    await updateService.install().then(() => heard.push('installed'), failed)
  }
  for (const end of ends) end()
  return heard.join(', ')
}

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

async function heardInTime() {
  let heard: string | undefined
  const done = update().then(all => {
    heard = all
  })
  while (heard === undefined) await vi.advanceTimersByTimeAsync(60)
  await done
  return heard
}

it.each([
  ['nothing', ''],
  ['success', 'filesKnown, file, file, file, file, readyToInstall, installed'],
  ['loadFails', 'filesKnown, file, file, file, loadFailed, error -7'],
  ['installFails', 'filesKnown, file, file, file, file, readyToInstall, installFailed, error -7'],
] as const)('plays the course "%s"', async (course, heard) => {
  updateStandIn.play({ course, code: -7 })
  expect(await heardInTime()).toBe(heard)
})

it('asks to wait for the assets once, then updates', async () => {
  updateStandIn.play({ course: 'assetsFirst' })
  expect(await heardInTime()).toBe('error -18, assetsInstalled')
  expect(await heardInTime()).toContain('installed')
})

it('reads its script from the session before the app starts', async () => {
  sessionStorage.setItem('standInUpdate', JSON.stringify({ currentWebVersion: '2.22.9' }))
  vi.resetModules()
  const { applyConfig } = await import('@/core/config')
  applyConfig(clientConfig)
  const fresh = await import('./updateStandIn')
  expect(await fresh.updateStandIn.getVersionInfo()).toMatchObject({ currentWebVersion: '2.22.9' })
})
