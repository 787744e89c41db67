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

export const pushMessagesService = {
  bindEquipment: (record: DeviceBinding) =>
    http.post(urlOf('messageCenterBasePath', '/sec/devices/binding'), record),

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
      { timeout: 5000 },
    ),
}
