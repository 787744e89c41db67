import { objectPick } from '@vueuse/core'
import { computed, reactive, ref } from 'vue'
import { dayFilter, sessionNameFilter } from '@/common-components/filters'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { playerPage } from '@/common-components/homework/playerPage'
import { usePagedList } from '@/common-components/lists/pagedList'
import { SUBJECTS } from '@/common-components/subjects'
import { root } from '@/core/appState'
import { oneAtATime } from '@/core/doubleTap'
import { globalNavigator } from '@/core/navigator'
import { type Preview, subjectPreviewService } from './subjectPreviewService'

const launchItemOf = (preview: Preview): LaunchItem => ({
  ...objectPick(preview, [
    'statusId',
    'templateType',
    'title',
    'sessionId',
    'subjectId',
    'isOral',
    'emendTypeCode',
    'AssessmentType',
    'launchId',
  ]),
  channel: 'manageCheckPreview',
  questionAmount: preview.questionCount,
  assessmentId: preview.assessmentIdString ?? preview.assessmentId,
  userId: root.user?.ubuserId,
  isReview: false,
  homeworkType: preview.previewType,
})

function factsOf({ questionCount, subjectId, sessionId, createdDate }: Preview) {
  const classes = root.user?.classList ?? []
  const className = classes.length > 1 && sessionNameFilter(sessionId, classes)
  return [questionCount && `${questionCount}题`, SUBJECTS[subjectId]?.name, className, dayFilter(createdDate)]
    .filter(Boolean)
    .join(' · ')
}

const subjectIds = Object.keys(SUBJECTS).map(Number)

/** Tests to try, one subject after the other. */
export function subjectPreviewController() {
  let subjectId = subjectIds[0]
  /** Index of the subject that is marked in the drawer; applied when it is confirmed. */
  const marked = ref(0)
  const list = usePagedList<Preview>(
    async (page, pageSize) => (await subjectPreviewService.previews({ subjectId, page, pageSize })).data.rows,
    null,
    10,
  )

  const events = reactive({
    list,
    factsOf,
    isFiltering: false,
    sections: computed(() => [
      {
        title: '学科',
        names: Object.values(SUBJECTS).map(({ name }) => name),
        chosen: marked.value,
        choose(index: number) {
          marked.value = index
        },
      },
    ]),

    openFilter() {
      marked.value = subjectIds.indexOf(subjectId)
      events.isFiltering = true
    },
    confirm() {
      subjectId = subjectIds[marked.value]
      events.isFiltering = false
      list.restart()
    },

    goToPreviewDetail: oneAtATime(async (preview: Preview) => {
      const player = playerPage({ subjectId: preview.subjectId, isOral: preview.previewType === 'ORAL' })
      if (player) await globalNavigator.pushPage(player, { data: launchItemOf(preview) })
    }),
  })
  return events
}
