import { h } from 'vue'
import KvoLoading from '@/common-components/KvoLoading.vue'
import { copyOf, prepareGroup } from '../player/builders'
import type { Test } from '../player/buildTest'
import { bodyKind, isWhole } from '../player/groups'
import type { DisplayGroup, LaunchData, QuestionGroup } from '../player/records'
import type { PlayerSettings } from '../player/settings'

/** A question that has not been loaded yet. */
const COMING = 0
/** One that no component can show: the player says so in its place. */
const UNREADABLE = 999
const Coming = () => h(KvoLoading)

/** The questions are those of the subject's player. */
export const readOnly = (subject: PlayerSettings): PlayerSettings => ({
  ...subject,
  isReadOnly: true,
  hasGuides: false,
  questionComponent: group => (group.GroupType === COMING ? Coming : subject.questionComponent(group)),
})

const empty = (GroupType: number): QuestionGroup => ({ GroupType, UserTimeSpent: 0 })

/** Wrong questions are a finished test that is still coming, page by page. */
export const testOf = (SubjectId: number, total: number, GroupIndex: number): LaunchData => ({
  AssessmentTitle: '',
  SubjectId,
  CategoryIndex: 0,
  GroupIndex,
  QuestionIndex: 0,
  IsAssessmentCompleted: true,
  TimerMode: 0,
  TimerDuration: 0,
  UserTimeSpent: 0,
  QuestionCategorys: [
    { CategoryId: 0, CategoryTitle: '', QuestionGroups: Array.from({ length: total }, () => empty(COMING)) },
  ],
})

function displayGroup(group: QuestionGroup, index: number): DisplayGroup {
  return {
    ...copyOf(group),
    QuestionCategorysIndex: 0,
    QuestionGroupsIndex: index,
    // A text counts its own questions.
    BeginQuestionNumber: bodyKind(group) === 'Question' ? index + 1 : 1,
    head: { numbers: String(index + 1) },
  }
}

/** Makes the test as long as the list is by now. */
export function resize({ dealData }: Test, total: number) {
  const groups = dealData.QuestionGroups
  groups.splice(total)
  while (groups.length < total) groups.push(displayGroup(empty(COMING), groups.length))
  dealData.questionAmount = total
}

/** Puts a loaded question into its place, unless it stands there. */
export function putQuestion({ dealData, submitData }: Test, index: number, loaded: QuestionGroup) {
  if (dealData.QuestionGroups[index].GroupType !== COMING) return
  const group = isWhole(loaded) ? loaded : empty(UNREADABLE)
  const shown = displayGroup(group, index)
  submitData.QuestionCategorys[0].QuestionGroups[index] = prepareGroup(group, shown.BeginQuestionNumber, {})
  dealData.QuestionGroups[index] = shown
}
