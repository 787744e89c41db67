import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { texts } from '@/testing/seen'
import { flip } from './flip'

function server() {
  const asked: boolean[] = []
  let answer = { resolve: () => {}, reject: () => {} }
  const save = (on: boolean) => {
    asked.push(on)
    return new Promise<void>((resolve, reject) => {
      answer = { resolve, reject }
    })
  }
  return { asked, save, takes: () => answer.resolve(), refuses: () => answer.reject() }
}

test('a heart follows the finger at once and goes back when the server refuses', async () => {
  const { save, refuses } = server()
  const video = reactive<{ collect?: boolean }>({})
  const flipped = flip(video, 'collect', save)
  expect(video.collect).toBe(true)
  refuses()
  expect(await flipped).toBe(false)
  expect(video.collect).toBeFalsy()
  expect(texts()).toEqual(['操作没有成功，请再试一次'])
})

test('quick taps leave screen and server with the same heart', async () => {
  const { asked, save, takes } = server()
  const video = reactive({ collect: false })
  const flipped = flip(video, 'collect', save)
  expect(await flip(video, 'collect', save)).toBe(false)
  takes()
  expect(await flipped).toBe(true)
  expect({ asked, ...video }).toEqual({ asked: [true], collect: true })
})
