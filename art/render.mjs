/* Draws the pictures of the app: `npm run art`, or `npm run art -- guidance` for those whose name holds a word. */
import { mkdir, readdir, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { chromium } from 'playwright-core'

const root = new URL('../', import.meta.url)
const wanted = process.argv[2] ?? ''

const sheets = await Promise.all(
  (await readdir(new URL('pictures/', import.meta.url))).map((name) => import(`./pictures/${name}`)),
)
const pictures = sheets.flatMap((sheet) => Object.entries(sheet.default)).filter(([name]) => name.includes(wanted))

const browser = await chromium.launch({ executablePath: process.env.CHROMIUM_PATH ?? '/usr/bin/chromium' })
const page = await browser.newPage()

for (const [name, { width, height, svg }] of pictures) {
  const file = new URL(name, root)
  await mkdir(dirname(file.pathname), { recursive: true })
  if (name.endsWith('.svg')) {
    await writeFile(file, `${svg.replace(/\s+/g, ' ').replace(/> </g, '><')}\n`)
    continue
  }
  await page.setViewportSize({ width, height })
  await page.setContent(`<style>body{margin:0}svg{display:block}</style>${svg}`)
  await page.screenshot({ path: file.pathname, omitBackground: true })
}

await browser.close()
console.log(`${pictures.length} pictures drawn`)
