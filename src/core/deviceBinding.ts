import { promiseTimeout } from '@vueuse/core'
import { push } from '@/platform/push'
import { root, type User } from './appState'
import { reasonOf } from './http'
import { pushMessagesService } from './loginService'
import { loadingModal } from './notices'

/** The push provider may never answer. */
const ASK_WITHIN = 3000

/** Tells the push provider and our servers whose device this is. The pupil never hears of a failure. */
export async function bindDevice({ ubuserId, username }: User) {
  const tags = ['student']
  try {
    const registrationId = await push.registrationId()
    root.registrationID = registrationId
    push.setTags(1, tags).catch(console.warn)
    push.setAlias(2, username).catch(console.warn)
    if (!registrationId) return
    const binding = { userId: ubuserId, registrationId, alias: username, tags, identity: 'student' as const }
    await loadingModal.during(pushMessagesService.bindEquipment(binding))
  } catch (error) {
    console.warn('device not bound for push messages', reasonOf(error))
  }
}

/** Only a sign-in has asked for the id: after a start with a stored session it has to be found out. */
export async function unbindDevice() {
  try {
    const id =
      root.registrationID || (await Promise.race([push.registrationId(), promiseTimeout(ASK_WITHIN)]))
    if (id) await pushMessagesService.unBindEquipment(id)
  } catch (error) {
    console.warn('device still bound for push messages', reasonOf(error))
  }
}
