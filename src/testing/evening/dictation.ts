import type { Happen, Happening } from './happenings'
import type { Pupil } from './pupil'
import { type Device, SECOND, type Stage } from './stage'

/** What differs in a dictation: its answers are on paper, and nothing is handed in but their photographs. */
export function dictation(stage: Stage, pupil: Pupil): Partial<Record<Happening, Happen>> {
  const { say, pass, judge } = stage
  const { openTest, answerAny, track, note, slow } = pupil

  const sent: string[] = []

  async function answer(device: Device, random: () => number) {
    const test = await openTest(device)
    const { photographs, isBusy } = device.start()
    if (test) return answerAny(device, test, random)
    if (!photographs || isBusy) return
    track('photograph', device, photographs.takePhoto())
    photographs.camera.choose(0)
  }

  function remove(device: Device, random: () => number) {
    const { photographs, isBusy } = device.app ?? {}
    if (!photographs?.imgs.length || isBusy) return
    const index = Math.floor(random() * photographs.imgs.length)
    const id = photographs.imgs[index].path
    photographs.removePhoto(index)
    if (judge.times(id)) note(device, id, '')
  }

  async function handIn(device: Device, random: () => number) {
    const test = await openTest(device)
    const { submit, photographs, question, isBusy } = device.start()
    if (test && submit) {
      say('ends the questions')
      submit()
      await pass(SECOND)
      question.value?.answer(true)
      // The next page asks for photographs, though some were sent before the app had ended.
      judge.excuse(device.index, 'told')
    } else if (photographs?.imgs.length && !isBusy) {
      say('sends the photographs')
      const chosen = photographs.imgs.map(({ path }) => path)
      for (const path of chosen) {
        slow.add(path)
        note(device, path, path)
      }
      // The new ones replace what an ended app or another tab has left, unless the app ends again before they have arrived.
      for (const index of [0, 1])
        judge.excuse(index, 'ended', name => sent.includes(name) && !chosen.includes(name))
      const sending = photographs.upload().then(() => {
        if (photographs.notice !== 'successful') {
          // They stay on the page, which says so.
          if (device.app?.photographs === photographs) judge.excuse(device.index, 'told')
          return
        }
        stage.isHandedIn = true
        // What the pupil had sent before, and left too early to hear of it, they have replaced.
        for (const path of sent) if (!chosen.includes(path)) note(device, path, '')
      })
      track('hand-in', device, sending)
      sent.push(...chosen)
      // Some don't wait until all has been sent.
      await pass(random() * 40 * SECOND)
    }
  }

  return { answer, dropPhotograph: remove, move: handIn, handIn }
}
