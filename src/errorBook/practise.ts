import { globalNavigator } from '@/core/navigator'

/** Everything that went wrong before, once more. */
export function practise() {
  const item = { channel: 'errorBook', prePage: 'errorBook', feature: 2, subjectId: 1, isFavoured: false }
  const lists = {
    unitIdList: [],
    assessmentOwnerIdList: [],
    questionTypeIdList: [],
    assessmentQuestionTaxonomyTypeList: [],
  }
  globalNavigator.pushPage('pages/templates/templateEnglish', { data: { ...item, ...lists } })
}
