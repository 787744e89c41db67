import { answerText } from '../filters'
import BlankInput from '../player/questions/BlankInput.vue'
import SingleQuestion from '../player/questions/SingleQuestion.vue'
import { type TypedAnswers, words } from '../player/questions/typedAnswers'
import { GroupType } from '../player/records'
import { common, type PlayerSettings } from '../player/settings'
import { formsOf, meantBy } from './accepted'
import FormulaBlank from './FormulaBlank.vue'
import { answerLatex } from './formulaText'
import { isPlain, judge } from './judge'
import { hasGroups } from './looks'

/** Formulas on a keyboard of their own, and beside them numbers and words. */
const formulas: TypedAnswers = {
  field: option => (isPlain(option) ? BlankInput : FormulaBlank),
  judge,
  markup: (text, option) =>
    isPlain(option) && !hasGroups(text)
      ? words.markup(text)
      : `\\(${words.markup(answerLatex(answerText(text)))}\\)`,
  // The others are the same formula, written otherwise.
  forms: option =>
    formsOf(option)
      .slice(0, 1)
      .map(text => (isPlain(option) ? text : meantBy(text))),
}

export const math: PlayerSettings = {
  ...common,
  questionComponent: ({ GroupType: type }) => (type === GroupType.vocabulary ? SingleQuestion : undefined),
  typed: formulas,
  texts: { timeOver: '时间到了，下次要做快一点哟！！', refused: '您没有查看答案的权限，请联系客服' },
}
