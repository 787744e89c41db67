import { openInSystem } from '@/platform/browser'
import { device } from '@/platform/device'
import { urlOf } from './config'
import { http, reasonOf } from './http'
import { globalNavigator } from './navigator'

/** Opens the online customer service. */
export async function contactCustomer() {
  if (device.isIPad) return void globalNavigator.pushPage('pages/personalCenter/help')
  try {
    const address = urlOf('qdPath', '/static_res/pages/StaticPages/url.json')
    const { data } = await http.get<{ url: string }>(address)
    openInSystem(data.url)
  } catch (failure) {
    console.warn('customer service not reached', reasonOf(failure))
  }
}
