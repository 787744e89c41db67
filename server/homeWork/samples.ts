import type { QuestionGroup } from '../../src/templates/player/records'
import * as articles from '../templates/articles'
import * as chinese from '../templates/chinese'
import * as listening from '../templates/listening'
import * as maths from '../templates/maths'
import { letterToAFriend, phonetics } from '../templates/onPaper'
import type { SampleTest } from '../templates/samples'
import * as speaking from '../templates/speaking'
import * as vocabulary from '../templates/vocabulary'

const { unitChoices, wordForms, sentenceChanges, severalRight } = vocabulary
const short = { 综合: [unitChoices[0], unitChoices[2], articles.theLostUmbrella] }
const dictation = { sections: { 听写: phonetics }, record: { homeworkType: 'OCR' } }
const oral = { isOral: true, homeworkType: 'ORAL', templateType: 4 }
const essay = { sections: { 书面表达: [letterToAFriend] }, launch: { WritingTotalScore: 20 } }

/** A homework in every state that a list can show. Those without sections belong to other players. */
export const EVERY_STATE: SampleTest[] = [
  {
    title: '【周五晨读】Unit 6 Section A 单词、课文朗读自测（家长签字后拍照，下周一早上交给组长）',
    sections: short,
    due: 0,
    statusId: 2,
  },
  { title: 'Unit 5 错题回顾', sections: short, due: 1, wrong: [1, 4], emendTypeCode: 'ERROR_QUESTIONS' },
  {
    title: 'Unit 5 阶段小测',
    sections: short,
    due: 2,
    wrong: [2],
    emendTypeCode: 'ERROR_QUESTIONS',
    withheld: true,
  },
  { title: 'Unit 5 满分挑战', sections: short, due: 2, wrong: [], emendTypeCode: 'ERROR_QUESTIONS' },
  {
    title: '假期阅读小报',
    sections: short,
    due: 8,
    record: { AssessmentType: 3, personality: 1, optional: false },
  },
  {
    title: '小作文：My Weekend',
    ...essay,
    due: 2,
    wrong: [],
    record: { writingTotalScore: 20, writingScore: null },
  },
  {
    title: 'Unit 6 课文朗读',
    sections: {
      [speaking.SPEAKING]: [
        ...speaking.words,
        speaking.guessedWord,
        speaking.sentences,
        speaking.passage,
        speaking.topic,
      ],
    },
    due: 1,
    record: oral,
  },
  {
    title: '有理数的加减',
    sections: { 选择题: maths.choices, 填空题: maths.blanks },
    due: 1,
    launch: { SubjectId: 2 },
  },
  {
    title: '《济南的冬天》课后练习',
    sections: { 基础: chinese.choices, 阅读: [chinese.theOldLocust, chinese.firstSnow] },
    launch: { SubjectId: 3 },
  },
  { ...dictation, title: 'Unit 6 音标听写', due: 1 },
  { ...dictation, title: 'Unit 5 音标听写', due: 1, statusId: 4, failures: [-9003] },
  { ...dictation, title: 'Unit 4 音标听写', due: 2, statusId: 5 },
  { ...dictation, title: 'Unit 3 音标听写', due: 2, statusId: 5, failures: [-1308] },
  { ...dictation, title: 'Unit 2 音标听写', due: 2, wrong: [4] },
  { title: '绘本故事会', sections: { 阅读理解: [articles.schoolGarden] }, due: 3, forClub: true },
  {
    title: 'Unit 6 口语大练兵',
    sections: {
      [speaking.SPEAKING]: [
        speaking.soundWord,
        speaking.aboutShopping,
        speaking.atTheShop,
        speaking.pictures,
      ],
    },
    due: 3,
    record: oral,
  },
  { title: 'Unit 5 预习单', sections: short, due: -1 },
  {
    title: '2026-2027学年第一学期七年级英语Unit5周末综合练习（含听力，限时45分钟）',
    sections: short,
    due: -2,
    wrong: [3],
    lateHours: 30,
  },
  { title: 'Unit 4 单元订正', sections: short, due: -2, wrong: [2, 5], emendTypeCode: 'ERROR_QUESTIONS' },
]

/** Answered on paper. */
export const ON_PAPER: SampleTest[] = [
  { ...dictation, title: 'Unit 1 音标听写', due: 2, statusId: 4, failures: [7] },
  { ...essay, title: '书面表达：给笔友的回信', due: 2 },
]

const KINDS: Record<string, QuestionGroup[]> = {
  单项选择: unitChoices,
  词汇运用: wordForms,
  阅读理解: [articles.schoolGarden],
  听力选择: listening.heardChoices,
  完形填空: [articles.theLostUmbrella],
  句型转换: sentenceChanges,
  首字母填空: [articles.aLetterHome],
  选词填空: [articles.sundayMarket],
  听力填空: listening.heardWords,
  短文填空: [articles.waterAtHome],
  多项选择: severalRight,
  补全短文: [articles.learningToSwim],
}

/** What was done since the term began: 60 finished tests, the newest first. */
export const TERM: SampleTest[] = [5, 4, 3, 2, 1]
  .flatMap(unit => Object.entries(KINDS).map(([kind, groups]) => ({ unit, kind, groups })))
  .map(({ unit, kind, groups }, index) => ({
    title: `Unit ${unit} ${kind}`,
    sections: { [kind]: groups },
    due: -3 - Math.floor(index * 0.7),
    wrong: [1, 2, 3].slice(0, index % 4),
  }))
