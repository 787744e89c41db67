import type { Family } from './state'

/** Usage records, and the outside service that tells a device its city. */
export const usage: Family = app => {
  app.post('/api/burypoint/v1/login/burypoint', c => c.json({}))

  app.get('/ip/cityjson', c => c.text('var returnCitySN = {"cip": "203.0.113.24", "cname": "江苏省南京市"};'))
}
