import { expect, test, vi } from 'vitest'
import type { SubmitData } from './records'
import { saveChain } from './saveChain'

const payload = (QuestionIndex: number) => ({ QuestionIndex }) as SubmitData

function slowServer() {
  const answers: { payload: SubmitData; resolve: () => void; reject: (failure: unknown) => void }[] = []
  const send = vi.fn(
    (sent: SubmitData) =>
      new Promise<void>((resolve, reject) => answers.push({ payload: sent, resolve, reject })),
  )
  return { answers, send, sent: () => answers.map(({ payload: { QuestionIndex } }) => QuestionIndex) }
}

test('saves go one at a time, and a plain one that waits gives way to the newer', async () => {
  const { answers, send, sent } = slowServer()
  const chain = saveChain(send)
  const first = chain.add(payload(1), true)
  const second = chain.add(payload(2), true)
  const third = chain.add(payload(3), true)
  const submit = chain.add(payload(4), false)
  const late = chain.add(payload(5), true)
  expect(sent()).toEqual([1])

  answers[0].resolve()
  await first
  expect(sent()).toEqual([1, 4])
  answers[1].reject({ status: 500 })
  await Promise.all([second, third, submit].map(save => expect(save).rejects.toEqual({ status: 500 })))

  const settled = vi.fn()
  chain.settled().then(settled)
  expect(sent()).toEqual([1, 4, 5])
  expect(settled).not.toHaveBeenCalled()
  answers[2].resolve()
  await late
  await Promise.resolve()
  expect(settled).toHaveBeenCalled()
})
