import { root } from '@/core/appState'
import { showAlert } from '@/core/notices'

export const tellNoClass = () => showAlert('提示', '你还没有绑定班级，赶紧绑定班级吧！')

/** Without the user record nobody knows of any class; home offers to load it again. */
export function isPupilKnown() {
  if (!root.user) showAlert('提示', '获取用户信息失败')
  return Boolean(root.user)
}

/** Most rooms are of no use to a pupil without a class. */
export function hasClass() {
  if (!isPupilKnown()) return false
  if (root.user?.classList?.length) return true
  tellNoClass()
  return false
}
