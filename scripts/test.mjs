import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installPackages, run } from './packages.mjs'

/** The newest versions that all checks have passed with. */
const NEWEST = { 'Node.js': 26, Chromium: 156 }

const total = { passed: 0, failed: 0 }

function finish(status) {
  if (total.passed + total.failed) console.log(`\n${total.passed} passed, ${total.failed} failed`)
  process.exit(status)
}

/** Both come out anew every month, and a new one may fail where nothing of ours has changed. */
async function tellVersions() {
  const { browserVersion } = await import('./browser.mjs')
  const versions = { 'Node.js': process.versions.node, Chromium: await browserVersion() }
  console.log()
  for (const [name, version] of Object.entries(versions)) {
    const isNewer = Number.parseFloat(version) >= NEWEST[name] + 1
    const remark = isNewer
      ? `: newer than ${NEWEST[name]}, the last one that all checks have passed with`
      : ''
    console.log(`${name} ${version}${remark}`)
  }
}

async function step(title, action) {
  console.log(`\n━━ ${title} ${'━'.repeat(60 - title.length)}`)
  const status = action()
  if (!status) return
  console.log(`\n${title}: failed`)
  await tellVersions()
  finish(status)
}

/** Lists flaky tests, which passed only when they were retried. */
function nameSecondTries(files) {
  const late = files
    .flatMap(({ assertionResults }) => assertionResults)
    .filter(({ status, failureMessages }) => status === 'passed' && failureMessages.length)
  if (late.length) console.log('Passed at the second try only:')
  for (const { title, failureMessages } of late) {
    // After a timeout the report has only this internal error of Vitest.
    const error = failureMessages[0].replace('Error: STACK_TRACE_ERROR', 'Test timed out')
    const [message, ...stack] = error.split('\n    at ')
    const place = stack.find(line => line.includes('.test.ts:'))
    console.log([`\n  ${title}`, ...message.split('\n').slice(0, 3), place].join('\n    '))
  }
}

/** Runs Vitest and adds its counts to the total. */
function vitest(...parameters) {
  const folder = mkdtempSync(join(tmpdir(), 'tolvane-test-'))
  const report = join(folder, 'report.json')
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`]
  try {
    const status = run('npx', 'vitest', 'run', ...parameters, ...reporters)
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'))
    total.passed += numPassedTests
    total.failed += numFailedTests
    nameSecondTries(testResults)
    return status
  } finally {
    rmSync(folder, { recursive: true })
  }
}

installPackages()
await step('Format and lint', () => run('npx', 'biome', 'check', '--error-on-warnings', '.'))
await step('Types', () => run('npx', 'vue-tsc', '--noEmit'))
await step('Old web views', () => run('node', 'scripts/oldWebViews.mjs'))
await step('Unit tests', () => vitest())
await step('Build', () => run('npx', 'vite', 'build', '--logLevel', 'warn'))

const { installBrowser } = await import('./browser.mjs')
await step('Flows in Chromium', () => (installBrowser() ? vitest('--config', 'flows/vitest.config.ts') : 1))
finish(0)
