import { advert } from './advert'
import type { Family } from './state'

/** Adverts, pop-up notices and the devices that take push messages. */
export const messages: Family = (app, state) => {
  const api = app.basePath('/api/message/v1')

  for (const path of ['/anonymous/records/ad', '/sec/records/ad']) {
    api.get(path, c => {
      const record = advert(state.settings.advert, state.origin ?? new URL(c.req.url).origin)
      return record ? c.json(record) : c.body(null, 204)
    })
  }
}
