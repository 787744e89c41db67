/*
 * Builds the sample tree that the play list routes read: textbooks of a class hold workbooks,
 * these hold courses, and courses hold sections of modules. Small builders fill in ids and
 * defaults, and two patterns, `unit` and `chapter`, lay the given wrong answers out over their
 * modules in order. The tree is made once at load and from the bottom up, since a builder's
 * arguments are evaluated before its body. The flat lists and lookups at the end work on the same
 * objects, by identity.
 */
import type { QuestionGroup } from '../../src/templates/player/records'
import * as articles from '../templates/articles'
import { ask, singleChoice } from '../templates/builders'
import * as listening from '../templates/listening'
import { words } from '../templates/speaking'
import { sentenceChanges, severalRight, unitChoices, wordForms } from '../templates/vocabulary'

/** One test of a course. */
export interface SampleModule {
  /**
   * Has to be unique, as assessment ids, tracking ids and the class average are computed from it.
   */
  id: number
  title: string
  questions: QuestionGroup[]
  /** How often it may be taken; -1 without a limit. */
  allowed: number
  /** The finished attempts, the oldest first, each by the numbers of its wrong answers. */
  taken: number[][]
  /** An attempt has been opened and left. */
  begun?: boolean
  /** Days until it closes, negative once it has. */
  due?: number
  /** Made for this pupil alone. */
  personal?: boolean
  /** 1: an old kind that only a computer opens; 4: a speaking test. */
  templateType: number
}

interface SampleCourse {
  id: number
  title: string
  /**
   * Withholds the class average, and marks the course until the pupil has visited its workbook.
   */
  isNew: boolean
  sections: { id: number; name: string; modules: SampleModule[] }[]
}

interface SampleWorkbook {
  id: number
  title: string
  /** Its place among the tabs; the server lists them as they were made. */
  order: number
  /** A picture under media/resources/. */
  picture: string
  courses: SampleCourse[]
}

interface SampleTextbook {
  id: number
  /**
   * Compared with the class id in the request, so a book of another class is not listed.
   */
  classId: number
  subjectId: number
  title: string
  workbooks: SampleWorkbook[]
}

/**
 * One counter serves modules, courses, sections and workbooks. currentUnit is built first, so its
 * first module is 61,001, its course 61,010 and its sections 61,011 to 61,013. An entry put in
 * between shifts the ids after it and whatever is computed from them.
 */
let lastId = 61_000
const id = () => ++lastId

/**
 * `more` is spread last and so overrides the defaults, such as the single attempt allowed.
 */
const module = (
  title: string,
  questions: QuestionGroup[],
  more: Partial<SampleModule> = {},
): SampleModule => ({
  id: id(),
  title,
  questions,
  allowed: 1,
  taken: [],
  templateType: 2,
  ...more,
})

/**
 * Sections keep the order in which their names are written, as long as no name is a whole number;
 * JavaScript would put such keys first.
 */
const course = (title: string, sections: Record<string, SampleModule[]>, isNew = false): SampleCourse => ({
  id: id(),
  title,
  isNew,
  sections: Object.entries(sections).map(([name, modules]) => ({ id: id(), name, modules })),
})

const workbook = (
  order: number,
  title: string,
  picture: string,
  courses: SampleCourse[],
): SampleWorkbook => ({
  id: id(),
  title,
  order,
  picture,
  courses,
})

/** A unit like most others: what the pupil got wrong in each module so far. */
const unit = (title: string, ...taken: number[][]) =>
  course(title, {
    课前预习: [module('核心词汇', unitChoices, { taken: taken.slice(0, 1) })],
    课堂巩固: [
      module('语法小练', [...wordForms, ...sentenceChanges], { taken: taken.slice(1, 2) }),
      module('多选辨析', severalRight, { taken: taken.slice(2, 3) }),
    ],
    课后拓展: [module('完形填空', [articles.theLostUmbrella], { taken: taken.slice(3, 4) })],
  })

/** A module in every state that a pupil may meet. */
const currentUnit = course('Unit 5 校园', {
  词汇与语法: [
    module('核心词汇闯关', unitChoices, { allowed: 2 }),
    module('词形变化', wordForms, { begun: true }),
    module('句型转换', sentenceChanges, { taken: [[1]] }),
    module('易错题专练：名词单复数、冠词和介词（按你上周的错题推送）', severalRight, {
      personal: true,
      allowed: 3,
      taken: [[1, 2], [2]],
    }),
  ],
  阅读与听力: [
    module('阅读：Our School Garden', [articles.schoolGarden], {
      allowed: 2,
      taken: [
        [1, 2, 4],
        [2, 5],
      ],
    }),
    module('听力：A New Classmate', [listening.newClassmate], {
      allowed: -1,
      taken: [[1, 2], [], [3], [1], []],
    }),
    module('限时阅读：The Lost Umbrella', [articles.theLostUmbrella], { due: -1 }),
  ],
  口语与其他: [
    module('课文跟读', words, { templateType: 4, allowed: -1 }),
    module('单元思维导图', unitChoices, { templateType: 1 }),
  ],
})

/**
 * The option with the star is the right one, as in -3 + 5 = 2. Backslashes are doubled for the
 * string literal, so the text itself holds \( and \frac.
 */
const sums = [
  singleChoice(
    ask(
      '计算 \\((-3)+5\\) 的结果是',
      ['\\(-8\\)', '\\(-2\\)', '*\\(2\\)', '\\(8\\)'],
      '异号两数相加，取绝对值较大的数的符号，再用大减小。',
      1,
    ),
  ),
  singleChoice(
    ask(
      '\\(-\\frac{1}{2}\\) 的相反数是',
      ['\\(-2\\)', '*\\(\\frac{1}{2}\\)', '\\(2\\)', '\\(-\\frac{1}{2}\\)'],
      '只有符号不同的两个数互为相反数。',
      1,
    ),
  ),
  singleChoice(
    ask(
      '当 \\(x=2\\) 时，代数式 \\(3x^2-4\\) 的值是',
      ['\\(2\\)', '*\\(8\\)', '\\(12\\)', '\\(32\\)'],
      '\\(3\\times2^2-4=12-4=8\\)，先算乘方。',
    ),
  ),
]

/**
 * slice gives an empty list where an entry is missing, so `[]` and nothing differ. Chapter 1, with
 * [] and [3], has a faultless first test and a second with question 3 wrong, while a chapter
 * without entries has no attempts. The first test has two questions, so its numbers end at 2.
 */
const chapter = (title: string, ...taken: number[][]) =>
  course(title, {
    基础练习: [module('概念辨析', sums.slice(0, 2), { taken: taken.slice(0, 1) })],
    能力提升: [module('综合计算', sums, { allowed: 3, taken: taken.slice(1, 2) })],
  })

const SEVEN_TWO = 860142
const ENGLISH_CLUB = 860177

/** What the classes work through this term. */
export const TEXTBOOKS: SampleTextbook[] = [
  {
    id: 3101,
    classId: SEVEN_TWO,
    subjectId: 1,
    title: '英语 七年级上册',
    workbooks: [
      workbook(2, '听力训练', 'workbook-listening', [
        course('听力 第一周', {
          每日一听: [module('听对话选答案', listening.heardChoices, { taken: [[]] })],
        }),
        course('听力 第二周', { 每日一听: [module('听句子填单词', listening.heardWords, { allowed: -1 })] }),
      ]),
      workbook(1, '同步练习', 'workbook-exercises', [
        unit('Unit 1 新同学', [3], [], [1], [2, 6]),
        unit('Unit 2 每一天', [], [4], [], []),
        unit('Unit 3 好朋友', [1, 5], [2], [2]),
        unit('Unit 4 美食 Section A（1a-2d）听说课课后巩固与拓展', [4]),
        currentUnit,
        course('Unit 6 周末', { 课前预习: [module('核心词汇', unitChoices)] }, true),
      ]),
      workbook(4, '期末冲刺', '', []),
      workbook(3, '阅读提升', 'workbook-reading', [
        course('阅读 第一辑', { 记叙文: [module('The Lost Umbrella', [articles.theLostUmbrella])] }),
      ]),
    ],
  },
  {
    id: 3102,
    classId: SEVEN_TWO,
    subjectId: 1,
    title: '英语 七年级下册',
    workbooks: [workbook(1, '寒假预习', 'workbook-holidays', [unit('Unit 1 新学期')])],
  },
  {
    id: 3201,
    classId: SEVEN_TWO,
    subjectId: 2,
    title: '数学 七年级上册',
    workbooks: [
      workbook(1, '同步练习', 'workbook-maths', [
        chapter('第1章 有理数', [], [3]),
        chapter('第2章 整式的加减', [2]),
        chapter('第3章 一元一次方程'),
      ]),
      workbook(2, '计算小达人', '', [chapter('每周一练')]),
    ],
  },
  {
    id: 3301,
    classId: ENGLISH_CLUB,
    subjectId: 1,
    title: '英文绘本',
    workbooks: [
      workbook(1, '绘本阅读', 'workbook-reading', [
        course('A Sunday at the Market', { 边读边练: [module('选词填空', [articles.sundayMarket])] }),
      ]),
    ],
  },
  { id: 3302, classId: ENGLISH_CLUB, subjectId: 1, title: '英文歌曲', workbooks: [] },
]

export const WORKBOOKS = TEXTBOOKS.flatMap(({ workbooks }) => workbooks)
export const COURSES = WORKBOOKS.flatMap(({ courses }) => courses)
export const modulesOf = ({ sections }: SampleCourse) => sections.flatMap(({ modules }) => modules)

/**
 * Compares by identity, so the course must come from this tree; the cast hides the undefined that
 * a copy would give.
 */
export const textbookOf = (course: SampleCourse) =>
  TEXTBOOKS.find(({ workbooks }) =>
    workbooks.some(({ courses }) => courses.includes(course)),
  ) as SampleTextbook
/**
 * Rests on each module object sitting in one course; with an object reused in two, the first would
 * be given for both.
 */
export const courseOf = (module: SampleModule) =>
  COURSES.find(course => modulesOf(course).includes(module)) as SampleCourse
