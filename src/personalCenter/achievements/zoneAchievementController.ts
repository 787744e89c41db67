import { reactive } from 'vue'
import { showGuides } from '@/common-components/guides/guides'
import { usePagedList } from '@/common-components/lists/pagedList'
import { userInformationService } from '@/common-components/userInformationService'
import { device } from '@/platform/device'
import { type Achievement, withProgress } from './progress'

/** Three to a row: a screen and a little more. */
const PAGE_SIZE = { phone: 15, tablet: 21 }

/** What the pupil has achieved, and what there is to achieve. */
export function zoneAchievementController() {
  const achievements = (type: 1 | 2) =>
    usePagedList<Achievement>(
      async (pageNo, pageSize) => {
        const { data } = await userInformationService.achievement({ type, pageNo, pageSize })
        return { ...data, rows: data.rows.map(withProgress) }
      },
      null,
      PAGE_SIZE[device.isIPad ? 'tablet' : 'phone'],
    )

  showGuides({ flag: 'zoneAchive', target: 'achievement', text: '点开徽章，看看怎样得到它' })
  return reactive({
    tabs: [
      { title: '全部', list: achievements(1), empty: '还没有成就哟~' },
      { title: '尚未获得', list: achievements(2), empty: '所有成就都到手啦！' },
    ],
    /** The one whose details are open. */
    achieveItem: null as Achievement | null,
  })
}
