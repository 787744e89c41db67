import { spawnSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** Runs a command in the project's folder; its exit code, or 1 when it did not run to its end. */
export function run(command, ...parameters) {
  const { status, error } = spawnSync(command, parameters, {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (error) console.error(error.message)
  return status ?? 1
}

const changed = name => statSync(`${root}/${name}`, { throwIfNoEntry: false })?.mtimeMs ?? 0

/** Brings the packages that package-lock.json names, unless they are there already. */
export function installPackages() {
  if (changed('node_modules/.package-lock.json') >= changed('package-lock.json')) return
  console.log('Installing packages …')
  const status = run('npm', 'ci', '--include=dev', '--no-audit', '--no-fund')
  if (status) process.exit(status)
}
