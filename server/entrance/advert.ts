import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Settings } from '../state'

const ENDED_ACTIVITY = 20191225
const COVER = join(import.meta.dirname, '../media/advert.png')

/** The start page's advert, or nothing. */
export function advert(kind: Settings['advert'], addressOf: (path: string) => string) {
  if (kind === 'none') return undefined
  const coverImageId = readFileSync(COVER).toString('base64')
  const page = addressOf('/static_res/pages/readingWeek/index.html')
  const text = `
    <h3>读书周开始啦</h3>
    <p>每天读一篇，读满 <b>5 天</b>，一起攒星星。</p>
    <p><img src="${addressOf('/static_res/pages/readingWeek/books.svg')}" alt="书单" width="320"></p>
    <p><a href="${page}">看看这周的书单</a></p>`
  return {
    messageType: kind === 'pictureOnly' ? 3 : 1,
    messages: [{ coverImageId, messageAttribute: kind === 'ended' ? ENDED_ACTIVITY : 0 }],
    h5Url: kind === 'full' ? page : '',
    messageContent: kind === 'pictureOnly' ? '' : text,
  }
}
