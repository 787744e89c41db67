import { urlOf } from './config'
import { http } from './http'

interface DeviceBinding {
  /** The learner id, not the account's. */
  userId: number
  registrationId: string
  alias: string
  tags: string[]
  identity: 'student'
}

/** The pupil waits for both, though nothing depends on them. */
const timeout = 5000

export const pushMessagesService = {
  bindEquipment: (record: DeviceBinding) =>
    http.post(urlOf('messageCenterBasePath', '/sec/devices/binding'), record, { timeout, isQuiet: true }),

  /** The message that a tapped notification stands for. */
  getMessageDetailId: (messageId: string, roleTypeId: number, clientType: number) =>
    http.get<{ _id: string }>(
      urlOf(
        'messageCenterBasePath',
        `/sec/records/jpush/${encodeURIComponent(messageId)}/${roleTypeId}/${clientType}`,
      ),
    ),

  unBindEquipment: (registrationID: string) =>
    http.delete(
      urlOf('messageCenterBasePath', `/sec/devices/unbinding/${encodeURIComponent(registrationID)}/student`),
      { timeout, isQuiet: true },
    ),
}
