import { lifecycle } from '@/platform/lifecycle'
import { push } from '@/platform/push'
import { broadcast, type PushMessage } from './broadcast'

/** What opened the app, kept until the home page has dealt with it. */
export const launch = {
  urlSchemeData: '',
  jPushNotificationData: null as PushMessage | null,
}

/** Links may carry a login code, so none is ever logged. */
export function followLaunches() {
  lifecycle.onLaunchLink(link => {
    launch.urlSchemeData = link
    broadcast('urlSchemeData', link)
  })
  push.onOpened(message => {
    launch.jPushNotificationData = message
    broadcast('jPushNotificationOpenDetailEvent', message)
  })
}
