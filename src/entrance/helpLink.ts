import { urlOf } from '@/core/config'
import { http, reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { openInSystem } from '@/platform/browser'
import { device } from '@/platform/device'

/** Leads to the online customer service. */
export async function toHelp() {
  if (device.isIPad) return void globalNavigator.pushPage('pages/personalCenter/help')
  try {
    const address = urlOf('qdPath', '/static_res/pages/StaticPages/url.json')
    const { data } = await http.get<{ url: string }>(address)
    openInSystem(data.url)
  } catch (failure) {
    console.warn('customer service not reached', reasonOf(failure))
  }
}
