/* Capacitor's command line, which needs a newer Node.js than all the rest: npx fetches both where they are used. */
import { readFileSync } from 'node:fs'
import { root, run } from './packages.mjs'

// Its versions are those of the Android and iOS projects; the part inside the app may be newer.
const { version } = JSON.parse(readFileSync(`${root}/node_modules/@capacitor/android/package.json`, 'utf8'))
const packages = ['node@24', `@capacitor/cli@${version}`].flatMap(name => ['-p', name])
process.exit(run('npx', '--yes', '--loglevel', 'error', ...packages, 'cap', ...process.argv.slice(2)))
