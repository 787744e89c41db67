import { beforeEach, expect, test, vi } from 'vitest'
import { root, type User } from '@/core/appState'
import { reading, speaking } from './engines'

const calls = vi.hoisted((): string[] => [])

vi.mock('@/platform/speech', () => {
  const call = (_: object, method: string) => async (setting: object) => {
    calls.push([method, ...Object.values(setting ?? {})].join(' '))
    return { path: '/a/B.wav', url: '', result: {} }
  }
  const engine = new Proxy({}, { get: call })
  return { ise: engine, unisound: engine, isInShell: () => true }
})

beforeEach(() => {
  calls.length = 0
})
const { signal } = new AbortController()
const begins = () => void calls.push('the pupil speaks')

test('a text is read after its settings', async () => {
  const { recording } = await reading('read_chapter').start({ text: 'Hello.', silence: 2.5 }, signal, begins)
  expect(calls).toEqual([
    'setParameter ISE_CATEGORY read_chapter',
    'setParameter VAD_ENABLE true',
    'setParameter VAD_EOS 2500',
    'setParameter plev 0',
    'start Hello.',
    'the pupil speaks',
    'rating',
  ])
  expect(recording).toEqual({ AudioPath: '/a/B.wav', RecordAudioResourceUUId: 'b' })
})

test('only the first recording is preceded by one that warms the engine up', async () => {
  await speaking('G').start({ text: 'cake', silence: 3 }, signal, begins)
  expect(calls.splice(0)).toEqual([
    'setConnectTimeout 10000',
    'setUid ',
    'start hotfix',
    'cancel',
    'setServiceType G',
    'setVadEnable true',
    'setVadAfterMs 3',
    'start cake',
    'the pupil speaks',
    'rating',
  ])
  // Meanwhile another pupil has signed in.
  root.user = { username: 'chenyutong' } as User
  await speaking().start({ text: 'Hello.', silence: 0 }, signal, begins)
  expect(calls).toEqual([
    'setConnectTimeout 10000',
    'setUid chenyutong',
    'setVadEnable false',
    'start Hello.',
    'the pupil speaks',
    'rating',
  ])
})
