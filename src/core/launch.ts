import { lifecycle } from '@/platform/lifecycle'
import { type PushMessage, push } from '@/platform/push'
import { broadcast } from './broadcast'

/** The link or push message that opened the app, kept until the home page has handled it. */
export const launch = {
  urlSchemeData: '',
  jPushNotificationData: null as PushMessage | null,
}

/** Links may carry a login code, so none is ever logged. */
export function followLaunches(linkIn: (hash: string) => string) {
  lifecycle.onLaunchLink(link => {
    launch.urlSchemeData = link
    broadcast('urlSchemeData', link)
  }, linkIn)
  push.onOpened(message => {
    launch.jPushNotificationData = message
    broadcast('jPushNotificationOpenDetailEvent', message)
  })
}
