/*
 * Plays one level of the word game by script and records the time between frames meanwhile. The
 * pairs come from the server's answer to the app; tapping and recording both run inside the page.
 * bench/rooms.mjs works out the missing frames from the result.
 */
import { openPhone, signIn } from './phone.mjs'

const GAME = '[data-page="pages/selfStudy/vocabularyEliminate/template"]'

/** Clears a word level at the pace of a quick pupil; tells how long each frame stood on the screen. */
export async function clearBoards(browser, address) {
  const { page } = await openPhone(browser)
  await signIn(page, address)
  await page.getByRole('tab', { name: 'Tolvane星球' }).tap()
  await page.getByRole('button', { name: '词汇消消乐' }).tap()
  // The wait begins before the tap, or a quick answer could be missed.
  const answer = page.waitForResponse(/getLevelQuestions/)
  await page.getByRole('button', { name: '去闯关' }).tap()
  const { questionList, questionOptionList } = (await (await answer).json()).matchingWordQuestions
  // Pairs by position: the option at index 3 has to be the meaning of the question at index 3.
  const meanings = questionList.map(({ questionText }, index) => [
    questionText,
    questionOptionList[index].optionText,
  ])
  await page.locator(`${GAME} .word`).first().waitFor()
  await page.waitForTimeout(1000)

  const frames = await page.evaluate(
    async ([game, meanings]) => {
      const frames = []
      let last = performance.now()
      let isPlaying = true
      const watch = now => {
        frames.push(now - last)
        last = now
        if (isPlaying) requestAnimationFrame(watch)
      }
      requestAnimationFrame(watch)
      const pause = milliseconds => new Promise(wait => setTimeout(wait, milliseconds))
      // Looks at enabled cards only; without a match nothing is tapped.
      const tap = text =>
        [...document.querySelectorAll(`${game} .word:enabled`)]
          .find(card => card.textContent === text)
          ?.click()
      for (let left = meanings.length; left > 0; left--) {
        // Takes the first pair whose word can be tapped now, so the words need not all be on the
        // board at once. `left` merely counts the rounds: 12 pairs take 12 × 650 ms, about 8
        // seconds.
        const [word, meaning] = meanings.find(([word]) =>
          [...document.querySelectorAll(`${game} .word:enabled`)].some(card => card.textContent === word),
        )
        tap(word)
        await pause(150)
        tap(meaning)
        await pause(500)
      }
      isPlaying = false
      // The first entry runs from the start of the script to the first callback, which is no full
      // frame.
      return frames.slice(1)
    },
    [GAME, meanings],
  )
  await page.context().close()
  return frames
}
