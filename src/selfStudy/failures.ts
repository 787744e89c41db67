import { tellFailure } from '@/core/notices'
import type { PageLife } from '@/core/page'

/** A page that has nothing to show closes once the pupil knows why. */
export function closeFailed(
  { after, close }: Pick<PageLife, 'after' | 'close'>,
  failure: unknown,
  text = '数据加载失败，请联系客服',
) {
  tellFailure(failure, text)
  after(1000, () => close())
}
