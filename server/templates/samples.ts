import type { TaskItem } from '../../src/common-components/homework/taskRecords'
import type { LaunchData, QuestionGroup } from '../../src/templates/player/records'
import { EVERY_STATE, ON_PAPER, TERM } from '../homeWork/samples'
import * as articles from './articles'
import { numbered } from './builders'
import * as chinese from './chinese'
import * as listening from './listening'
import { longTest } from './longTest'
import * as maths from './maths'
import { OTHER_SUBJECTS } from './otherSubjects'
import * as vocabulary from './vocabulary'

export interface SampleTest {
  title: string
  sections: Record<string, QuestionGroup[]>
  /** Days until the deadline; 2 when absent, negative for past homework. */
  due?: number
  launch?: Partial<LaunchData>
  /** The pupil has finished it, with wrong answers to the questions of these numbers. */
  wrong?: number[]
  /** The wrong answers have to be corrected: these alone, or with further practice. */
  emendTypeCode?: 'ERROR_QUESTIONS' | 'ERROR_INTENSIFY_QUESTIONS'
  /** Answers are not published before the deadline. */
  withheld?: boolean
  /** Photographed answers: 4 to be uploaded, 5 being analysed. A test that was begun has 2. */
  statusId?: number
  /** The codes with which the next analyses of its photographs fail; one being analysed has failed already. */
  failures?: number[]
  /** How long after its deadline it was finished. */
  lateHours?: number
  /** Only pupils who are in the club, too, have it. */
  forClub?: boolean
  /** What its record in the lists says otherwise than that of an English test. */
  record?: Partial<TaskItem>
  /** The server does not let the pupil in. */
  refused?: boolean
}

const { unitChoices, severalRight, wordForms, sentenceChanges, figures } = vocabulary
const mixed = [unitChoices[0], articles.theLostUmbrella, articles.sundayMarket, wordForms[0]]

/** The homework of every class. Ids follow from the place in this list: add new ones at its end. */
export const HOMEWORK: SampleTest[] = [
  {
    title: 'Unit 6 课后作业',
    sections: { 单项选择: [unitChoices[0]], 阅读理解: [articles.schoolGarden] },
    due: 0,
    launch: { TimerMode: 2, TimerDuration: 600 },
  },
  { title: 'Unit 6 单项选择', sections: { 单项选择: unitChoices } },
  { title: 'Unit 6 多项选择', sections: { 多项选择: severalRight } },
  { title: 'Unit 6 词汇运用', sections: { 词汇运用: wordForms } },
  { title: 'Unit 6 句型转换', sections: { 句型转换: sentenceChanges } },
  { title: '首字母填空：A Letter Home', sections: { 首字母填空: [articles.aLetterHome] }, due: 3 },
  { title: '短文填空：Saving Water at Home', sections: { 短文填空: [articles.waterAtHome] }, due: 3 },
  { title: '阅读理解：Our School Garden', sections: { 阅读理解: [articles.schoolGarden] }, due: 3 },
  { title: '完形填空：The Lost Umbrella', sections: { 完形填空: [articles.theLostUmbrella] }, due: 3 },
  { title: '选词填空：A Sunday at the Market', sections: { 选词填空: [articles.sundayMarket] }, due: 4 },
  { title: '补全短文：Learning to Swim', sections: { 补全短文: [articles.learningToSwim] }, due: 4 },
  { title: '方框填词：Library Rules', sections: { 方框填词: [articles.libraryRules] }, due: 4 },
  {
    title: '词句配对练习',
    sections: {
      词语配对: [articles.wordsOfTheTrip],
      同义替换: [articles.sameMeaning],
      句子配对: [articles.phoneCall],
    },
    due: 4,
  },
  {
    title: '视频听力：海上小船',
    sections: { 视频听力: [listening.boatTrip, listening.whiteSails] },
    due: 5,
    launch: { ShowSubTitle: true },
  },
  { title: '听力：听句子填单词', sections: { 听力填空: listening.heardWords }, due: 5 },
  { title: '听力：听对话选答案', sections: { 听力选择: listening.heardChoices }, due: 5 },
  { title: '听力：A New Classmate', sections: { 短文听力: [listening.newClassmate] }, due: 5 },
  { title: '听力：Sports Day', sections: { 听力填空: [listening.sportsDay] }, due: 5 },
  {
    title: '期中综合复习',
    sections: longTest([
      articles.schoolGarden,
      articles.theLostUmbrella,
      articles.sundayMarket,
      listening.newClassmate,
      articles.learningToSwim,
      articles.sameMeaning,
      listening.heardChoices[0],
      articles.aLetterHome,
      articles.waterAtHome,
      listening.sportsDay,
    ]),
    due: 7,
  },
  {
    title: '课堂限时小测',
    sections: { 单项选择: unitChoices.slice(0, 3) },
    due: 1,
    launch: { TimerMode: 2, TimerDuration: 20 },
  },
  { title: 'Unit 5 单元检测', sections: { 综合: mixed }, due: 1, withheld: true },
  {
    title: 'Unit 6 随堂测验',
    sections: { 综合: mixed },
    due: 1,
    launch: { DisabledFeedback: true },
  },
  {
    title: 'Unit 5 复习与订正',
    sections: { 综合: [...mixed, listening.boatTrip, listening.sportsDay] },
    due: 1,
    wrong: [1, 3, 8, 12, 15],
    emendTypeCode: 'ERROR_INTENSIFY_QUESTIONS',
  },
  {
    title: 'Unit 4 词汇闯关（可重做）',
    sections: { 词汇: [...unitChoices.slice(0, 2), ...wordForms] },
    due: 1,
    wrong: [2],
    launch: { AssessmentType: 4 },
  },
  {
    title: 'Unit 6 预习（题目缺失）',
    sections: { 单项选择: [unitChoices[0], { GroupType: 2, UserTimeSpent: 0 }] },
    due: 6,
  },
  { title: 'Unit 7 预习（未开放）', sections: { 单项选择: [unitChoices[0]] }, due: 6, refused: true },
  {
    title: '期末题型大练兵',
    sections: {
      词汇与句型: [unitChoices[0], severalRight[0], wordForms[0], sentenceChanges[0]],
      填空: [articles.aLetterHome, articles.waterAtHome, articles.libraryRules],
      阅读: [articles.schoolGarden, articles.theLostUmbrella, articles.sundayMarket, articles.learningToSwim],
      配对: [articles.wordsOfTheTrip, articles.sameMeaning, articles.phoneCall],
      听力: [
        listening.boatTrip,
        listening.heardWords[0],
        listening.heardChoices[0],
        listening.newClassmate,
        listening.sportsDay,
      ],
    },
    due: 7,
  },
  {
    title: 'Unit 7 图表与长文',
    sections: {
      图表理解: [...figures, articles.threeTrains],
      短文填空: [articles.classTimetable, articles.firstWeekAway],
    },
    due: 6,
  },
  {
    title: 'Unit 5 选择题订正',
    sections: { 单项选择: unitChoices },
    due: 1,
    wrong: [1, 3],
    emendTypeCode: 'ERROR_QUESTIONS',
  },
  ...OTHER_SUBJECTS,
  ...EVERY_STATE,
  ...TERM,
  ...ON_PAPER,
]

/** The rounded numbers of neighbouring ids are equal: whoever drops the texts opens the wrong test. */
const FIRST_ASSESSMENT_ID = 1_328_541_900_734_021_632n

export const assessmentIdOf = (test: SampleTest) =>
  String(FIRST_ASSESSMENT_ID + BigInt(HOMEWORK.indexOf(test) + 1))

export const findHomework = (assessmentId?: string) =>
  HOMEWORK.find(test => assessmentIdOf(test) === assessmentId)

/** A test as no pupil has touched it. */
export const launchDataOf = (
  title: string,
  sections: SampleTest['sections'],
  number: number,
): LaunchData => ({
  AssessmentTitle: title,
  AssessmentType: 1,
  SubjectId: 1,
  LanguageId: 1,
  IsPreview: 0,
  CategoryIndex: 0,
  GroupIndex: 0,
  QuestionIndex: 0,
  ActiveIndex: 0,
  IsAssessmentCompleted: false,
  TimerMode: 0,
  TimerDuration: 0,
  UserTimeSpent: 0,
  DisabledFeedback: false,
  ShowSubTitle: false,
  ImageResourceUUIDList: [],
  WritingTotalScore: 0,
  WritingScore: null,
  TotalScore: 100,
  ObjectiveTotalScore: 100,
  ObjectiveScore: null,
  CityId: null,
  QuestionCategorys: numbered(number, sections),
})

type BySubject = Record<number, SampleTest['sections']>

/** What follows a correction. */
export const INTENSIFIED_PRACTICE: BySubject = {
  1: { 强化练习: [unitChoices[1], unitChoices[4], wordForms[2]] },
  2: { 强化练习: [maths.choices[1], maths.blanks[0]] },
  3: { 强化练习: [chinese.choices[1], chinese.firstSnow] },
}
