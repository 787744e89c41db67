import { promiseTimeout } from '@vueuse/core'
import { push } from '@/platform/push'
import { root, type User } from './appState'
import { reasonOf } from './http'
import { loadingModal } from './notices'
import { pushMessagesService } from './pushMessagesService'

/** The push provider may never answer. */
const ASK_WITHIN = 3000

/** Tells the push provider and our servers whose device this is. A failure is only logged. */
export async function bindDevice({ ubuserId, username }: User) {
  const tags = ['student']
  try {
    const registrationId = await push.registrationId()
    root.registrationID = registrationId
    // The provider may answer late, when another pupil has signed in.
    if (root.user?.ubuserId !== ubuserId) return
    push.setTags(1, tags).catch(console.warn)
    push.setAlias(2, username).catch(console.warn)
    if (!registrationId) return
    const binding = { userId: ubuserId, registrationId, alias: username, tags, identity: 'student' as const }
    await loadingModal.during(pushMessagesService.bindEquipment(binding))
  } catch (error) {
    console.warn('device not bound for push messages', reasonOf(error))
  }
}

/** The id is known after a sign-in only: after a start with a stored session the provider is asked. */
export async function unbindDevice() {
  try {
    const id =
      root.registrationID || (await Promise.race([push.registrationId(), promiseTimeout(ASK_WITHIN)]))
    if (id) await pushMessagesService.unBindEquipment(id)
  } catch (error) {
    console.warn('device still bound for push messages', reasonOf(error))
  }
}
