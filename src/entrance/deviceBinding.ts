import { root, type User } from '@/core/appState'
import { reasonOf } from '@/core/http'
import { pushMessagesService } from '@/core/loginService'
import { loadingModal } from '@/core/notices'
import { push } from '@/platform/push'

/** Tells the push provider and our servers whose device this is. The pupil never hears of a failure. */
export async function jpushDeviceBinding({ ubuserId, username }: User) {
  const tags = ['student']
  try {
    const registrationId = await push.registrationId()
    root.registrationID = registrationId
    push.setTags(1, tags).catch(console.warn)
    push.setAlias(2, username).catch(console.warn)
    if (!registrationId) return
    loadingModal.show()
    await pushMessagesService
      .bindEquipment({ userId: ubuserId, registrationId, alias: username, tags, identity: 'student' })
      .finally(loadingModal.hide)
  } catch (error) {
    console.warn('device not bound for push messages', reasonOf(error))
  }
}
