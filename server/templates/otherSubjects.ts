import * as chinese from './chinese'
import * as maths from './maths'
import type { SampleTest } from './samples'

/** Homework in Chinese and mathematics. */
export const OTHER_SUBJECTS: SampleTest[] = [
  {
    title: '《春》课后练习',
    sections: { 字词: [chinese.choices[0]], 选词填空: [chinese.swallowKite], 病句: [chinese.choices[1]] },
    due: 1,
    launch: { SubjectId: 3 },
  },
  {
    title: '语文期中题型练习',
    sections: {
      选择: [chinese.choices[0], ...chinese.severalRight],
      阅读: [chinese.theOldLocust, chinese.firstSnow, chinese.swallowKite, chinese.bookCorner],
    },
    due: 3,
    launch: { SubjectId: 3 },
  },
  {
    title: '《济南的冬天》订正',
    sections: { 综合: [...chinese.choices, chinese.theOldLocust, chinese.swallowKite] },
    due: 1,
    wrong: [1, 4, 6],
    emendTypeCode: 'ERROR_INTENSIFY_QUESTIONS',
    launch: { SubjectId: 3 },
  },
  {
    title: '第三章 课后练习',
    sections: { 选择题: [maths.choices[0]], 填空题: [maths.blanks[1], maths.powers] },
    due: 1,
    launch: { SubjectId: 2, TimerMode: 2, TimerDuration: 600 },
  },
  {
    title: '数学期中题型练习',
    sections: {
      选择题: [maths.choices[1], maths.severalRight, maths.writtenInMathML],
      填空题: [...maths.blanks, maths.mixedBlanks, maths.factors, maths.roots],
    },
    due: 3,
    launch: { SubjectId: 2 },
  },
  {
    title: '公式键盘练习',
    sections: { 初中: maths.juniorLayouts, 高中: maths.seniorLayouts },
    due: 3,
    launch: { SubjectId: 2 },
  },
  {
    title: '第二章 订正',
    sections: { 综合: [...maths.choices, ...maths.blanks, maths.roots] },
    due: 1,
    wrong: [1, 3, 5],
    emendTypeCode: 'ERROR_INTENSIFY_QUESTIONS',
    launch: { SubjectId: 2 },
  },
]
