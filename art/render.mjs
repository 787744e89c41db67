/* Draws the pictures of the app: `npm run art`, or `npm run art guidance` for those whose name holds a word. */
import { mkdir, readdir, writeFile } from 'node:fs/promises'
import { chromium } from 'playwright-core'
import { findBrowser } from '../scripts/browser.mjs'

const root = new URL('../', import.meta.url)
const wanted = process.argv[2] ?? ''

const sheets = await Promise.all(
  (await readdir(new URL('pictures/', import.meta.url))).map(name => import(`./pictures/${name}`)),
)
const pictures = sheets
  .flatMap(sheet => Object.entries(sheet.default))
  .filter(([name]) => name.includes(wanted))

const browser = await chromium.launch({ executablePath: findBrowser() })
const page = await browser.newPage()

async function photograph({ width, height, svg }) {
  await page.setViewportSize({ width, height })
  await page.setContent(`<style>body{margin:0}svg{display:block}</style>${svg}`)
  // The first frame in a new size may have slightly other edges: Git would see a change where nobody does.
  await page.evaluate(() => new Promise(drawn => requestAnimationFrame(() => requestAnimationFrame(drawn))))
  return page.screenshot({ omitBackground: true })
}

for (const [name, picture] of pictures) {
  const file = new URL(name, root)
  const onOneLine = `${picture.svg.replace(/\s+/g, ' ').replaceAll('> <', '><')}\n`
  await mkdir(new URL('.', file), { recursive: true })
  await writeFile(file, name.endsWith('.svg') ? onOneLine : await photograph(picture))
}

await browser.close()
console.log(`${pictures.length} pictures drawn`)
