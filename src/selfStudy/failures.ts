import type { Failure } from '@/core/http'
import { showAlert } from '@/core/notices'
import type { usePage } from '@/core/page'

/** Who has no network has been told already. */
export function tellFailure(failure: unknown, text: string) {
  if ((failure as Failure | undefined)?.status !== -1) showAlert('提示', text)
}

/** A page that has nothing to show closes once the pupil knows why. */
export function closeFailed(
  { after, close }: ReturnType<typeof usePage>,
  failure: unknown,
  text = '数据加载失败，请联系客服',
) {
  tellFailure(failure, text)
  after(1000, () => close())
}
