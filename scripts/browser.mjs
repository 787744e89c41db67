import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright-core'
import { run } from './packages.mjs'

/** The browser for flows and pictures: CHROMIUM_PATH, an installed one, or that of Playwright. */
export function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const own = ['chromium', 'google-chrome'].flatMap(name => folders.map(folder => join(folder, name)))
  return process.env.CHROMIUM_PATH || [...own, chromium.executablePath()].find(path => existsSync(path))
}

/** Returns false when there is no way to get one. */
export function installBrowser() {
  if (findBrowser()) return true
  console.log('Installing Chromium …')
  process.env.DEBIAN_FRONTEND = 'noninteractive'
  const byPackage = existsSync('/etc/debian_version') && process.getuid?.() === 0
  if (byPackage && !run('apt-get', 'update')) run('apt-get', 'install', '-y', 'chromium', 'fonts-noto-cjk')
  if (!findBrowser()) run('npx', 'playwright-core', 'install', 'chromium')
  return Boolean(findBrowser())
}

export async function browserVersion() {
  try {
    const browser = await chromium.launch({ executablePath: findBrowser() })
    const version = browser.version()
    await browser.close()
    return version
  } catch (error) {
    return `does not start: ${error.message.split('\n')[0]}`
  }
}
