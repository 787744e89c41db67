/* What browsers have learnt since the oldest ones that the app runs in. */
import { createRequire } from 'node:module'
import { OLDEST } from './oldest.mjs'

export const { api, javascript } = createRequire(import.meta.url)('@mdn/browser-compat-data')
const RECORDS = { chrome: 'webview_android', ios: 'safari_ios' }

/** What has to be switched on, or had another name, doesn't help. */
const versionOf = ({ version_added: version, flags, prefix, alternative_name }) =>
  typeof version === 'string' && !flags && !prefix && !alternative_name
    ? Number.parseFloat(version.replace('≤', ''))
    : Number.POSITIVE_INFINITY

export const isNew = ({ support }) =>
  Object.entries(OLDEST).some(
    ([browser, oldest]) => Math.min(...[support[RECORDS[browser]] ?? []].flat().map(versionOf)) > oldest,
  )

/** The new names among these records, each behind its owner: ['Array', 'at']. */
const newNames = records =>
  Object.entries(records).flatMap(([owner, { __compat, ...members }]) =>
    Object.entries(members)
      .filter(([, member]) => member.__compat && isNew(member.__compat))
      .map(([name]) => [owner, name.replace('_static', '')]),
  )

export const languageNews = () => newNames(javascript.builtins)
/** Functions such as `structuredClone` belong to no interface. */
export const pageNews = () => [
  ...newNames(api),
  ...Object.keys(api)
    .filter(name => isNew(api[name].__compat))
    .map(name => ['globalThis', name]),
]
