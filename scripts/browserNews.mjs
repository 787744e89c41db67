/* Features of browsers that are newer than the oldest supported ones. */
import { createRequire } from 'node:module'
import { OLDEST } from './oldest.mjs'

export const { api, javascript } = createRequire(import.meta.url)('@mdn/browser-compat-data')
const RECORDS = { chrome: 'webview_android', ios: 'safari_ios' }

/** The version that brought a feature. Features behind a flag, a prefix or another name don't count. */
const versionOf = ({ version_added: version, flags, prefix, alternative_name }) =>
  typeof version === 'string' && !flags && !prefix && !alternative_name
    ? Number.parseFloat(version.replace('≤', ''))
    : Number.POSITIVE_INFINITY

export const isNew = ({ support }) =>
  Object.entries(OLDEST).some(
    ([browser, oldest]) => Math.min(...[support[RECORDS[browser]] ?? []].flat().map(versionOf)) > oldest,
  )

const isNewThing = ({ __compat }) => Boolean(__compat && isNew(__compat))

/** New members of old objects, each as owner and name: ['Array', 'at'], ['Response', 'json_static']. */
const gains = records =>
  Object.entries(records).flatMap(([owner, members]) =>
    isNewThing(members)
      ? []
      : Object.keys(members)
          .filter(name => isNewThing(members[name]))
          .map(name => [owner, name]),
  )

export const languageNews = () => gains(javascript.builtins)
export const pageNews = () => [
  ...gains(api),
  ...Object.keys(api)
    .filter(name => isNewThing(api[name]))
    .map(name => ['globalThis', name]),
]

/** Runs in a page before any other script, and deletes these features. */
export function unlearn(news) {
  for (const [owner, name] of news) {
    const own = owner === 'TypedArray' ? Object.getPrototypeOf(Uint8Array) : globalThis[owner]
    const isStatic = name.endsWith('_static') || !own?.prototype
    delete (isStatic ? own : own.prototype)?.[name.replace('_static', '')]
  }
}
