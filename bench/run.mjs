/*
 * Builds the app, serves it, measures it in a browser and prints each figure beside the one kept
 * from before. The order matters: the server needs the build, and the settings are posted before
 * the first visit. Browser and server are closed before the table is printed.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { QUIET_HOME } from '../flows/seenGuides.mjs'
import { findBrowser, installBrowser } from '../scripts/browser.mjs'
import { root } from '../scripts/packages.mjs'
import { measureEntrance } from './entrance.mjs'
import { measureRooms } from './rooms.mjs'

/** `rooms` measures lists, formulas and a game instead of the start; `keep` stores the figures for later comparison. */
const asked = process.argv.slice(2)
const measures = asked.includes('rooms') ? measureRooms : measureEntrance
const KEPT = join(root, 'bench/kept.json')

if (!installBrowser()) process.exit(1)
await build({ root, logLevel: 'warn' })
/**
 * Port 0 lets the system pick a free one; `resolvedUrls` tells which.
 */
const server = await preview({ root, logLevel: 'warn', preview: { port: 0 } })
const [address] = server.resolvedUrls.local
await fetch(`${address}stand-in/set`, { method: 'POST', body: JSON.stringify(QUIET_HOME) })
const browser = await chromium.launch({ executablePath: findBrowser() })
const figures = await measures(browser, address)
await browser.close()
await server.close()

/**
 * Read before anything is stored, so the table shows the former figures; a name without one gets a
 * dash.
 */
const kept = existsSync(KEPT) ? JSON.parse(readFileSync(KEPT, 'utf8')) : {}
console.log(`\n${'now'.padStart(10)}${'kept'.padStart(10)}`)
for (const [name, figure] of Object.entries(figures)) {
  console.log(`${String(figure).padStart(10)}${String(kept[name] ?? '–').padStart(10)}  ${name}`)
}
// Merges the two, so that keeping the figures of `rooms` leaves those of the start in place.
if (asked.includes('keep')) writeFileSync(KEPT, `${JSON.stringify({ ...kept, ...figures }, null, 2)}\n`)
