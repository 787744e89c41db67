import { root } from '@/core/appState'
import { showAlert } from '@/core/notices'

export const tellNoClass = () => showAlert('提示', '你还没有绑定班级，赶紧绑定班级吧！')

/** Most rooms are of no use to a pupil without a class. */
export function hasClass() {
  if (root.user?.classList?.length) return true
  if (root.user) tellNoClass()
  // Nobody knows yet; home offers to ask again.
  else showAlert('提示', '获取用户信息失败')
  return false
}
