import { READING_WEEK_NOTICE } from '../entrance/messages'
import type { Pupil } from '../samplePupils'
import type { State } from '../state'

/** A message as its page shows it; what the list needs besides is made from it. */
export interface SampleMessage {
  messageAttribute: number
  messageTitle: string
  messageShortDescription: string
  messageContent?: string
  /** The page that it consists of, as a path of this server. */
  page?: string
  /** 5: without its time. */
  messagePushType?: number
  /** The title of the homework that it leads to; one that is unknown was deleted by its teacher. */
  homework?: string
}

const text = (...paragraphs: string[]) => paragraphs.map(each => `<p>${each}</p>`).join('')

/** Put together in an editor for illustrated articles. */
const SPORTS_DAY = `<section style="margin: 10px auto; width: 677px; padding: 12px 20px; text-align: center; color: #ffffff; background-image: linear-gradient(90deg, #ff8f5a, #f25c78);"><strong style="font-size: 20px; letter-spacing: 2px;">秋季运动会</strong></section>
<p style="text-indent: 2em; line-height: 2;">同学们好！本周五下午开运动会，请准备好：</p>
<ol class="list-paddingleft-2" style="list-style-type: decimal;"><li><p>运动鞋和校服；</p></li><li><p>水杯和毛巾；</p></li><li><p><span style="color: rgb(255, 0, 0); text-decoration: underline;">不要带零食。</span></p></li></ol>
<table width="677"><tbody><tr class="firstRow"><td width="160" valign="top" style="background-color: rgb(253, 234, 218);">地点</td><td width="160" valign="top" style="background-color: rgb(253, 234, 218);">时间</td><td width="357" valign="top" style="background-color: rgb(253, 234, 218);">项目</td></tr>
<tr><td width="160" rowspan="2">大操场</td><td width="160">13:30</td><td width="357">入场式</td></tr><tr><td width="160">15:20</td><td width="357">接力赛</td></tr>
<tr><td width="160">东侧跑道</td><td width="160">14:00</td><td width="357">60米、跳远</td></tr></tbody></table>
<p style="text-align: right;">林老师</p>`

/** One of every kind, the newest first. */
const EVERY_KIND: SampleMessage[] = [
  {
    messageAttribute: 98,
    messageTitle: '林老师布置了新作业',
    messageShortDescription: 'Unit 6 单项选择，请按时完成。',
    homework: 'Unit 6 单项选择',
  },
  {
    messageAttribute: 1,
    messageTitle: '关于举行2026年秋季田径运动会及邀请家长到校观赛的通知',
    messageShortDescription: '请穿运动鞋，带好水杯和毛巾，家长可以在看台上给大家加油。',
    messageContent: SPORTS_DAY,
  },
  {
    messageAttribute: 98,
    messageTitle: '林老师布置了新作业',
    messageShortDescription: 'Unit 6 口语小短剧，请按时完成。',
    homework: 'Unit 6 口语小短剧',
  },
  {
    messageAttribute: 2,
    messageTitle: '读书周开始啦',
    messageShortDescription: '每天读一篇，读满5天，一起攒星星。',
    page: '/static_res/pages/readingWeek/index.html',
  },
  {
    messageAttribute: 96,
    messageTitle: '有3份作业快截止了',
    messageShortDescription: '去作业中心看看，别忘了交哦。',
  },
  {
    messageAttribute: 3,
    messageTitle: '本周学习小结',
    messageShortDescription: '你这周完成了6份作业，比上周多2份！',
    messageContent: text('这一周你完成了 <b>6</b> 份作业，比上周多 2 份。', '单词拼写进步最大，继续加油！'),
    messagePushType: 5,
  },
  {
    messageAttribute: 97,
    messageTitle: '王老师给你点了个赞',
    messageShortDescription: '第二章的订正做得很认真！',
  },
  {
    messageAttribute: 4,
    messageTitle: '今晚系统维护',
    messageShortDescription: '22:30 到 23:30 不能交作业，请早一点完成。',
    messageContent: text(
      '今晚 22:30 到 23:30 系统维护，这段时间不能交作业。',
      '有问题请打电话 <a href="tel:4000000000">400-000-0000</a>，或者看看<a href="/static_res/pages/customerService/index.html">帮助中心</a>。',
    ),
  },
  {
    messageAttribute: 5,
    messageTitle: '你获得了“坚持之星”',
    messageShortDescription: '连续7天完成作业，真了不起！',
    messageContent: text('连续 7 天完成作业，真了不起！', '新的一周，试试连续 10 天吧。'),
  },
  {
    messageAttribute: 6,
    messageTitle: '新版本有什么不一样',
    messageShortDescription: '错题本可以按单元复习了。',
    messageContent: text('错题本可以按单元复习了，做错的题再也跑不掉。'),
  },
  {
    messageAttribute: 99,
    messageTitle: '请填写一份小问卷',
    messageShortDescription: '只要两分钟，告诉我们你喜欢什么样的练习。',
    messageContent: text('只要两分钟，告诉我们你喜欢什么样的练习。', '问卷在周日晚上结束。'),
  },
  {
    messageAttribute: 20191225,
    messageTitle: '冬日单词大挑战',
    messageShortDescription: '和同学一起收集雪花，看谁认识的单词多。',
  },
  {
    messageAttribute: 20191001,
    messageTitle: '国庆假期怎么玩',
    messageShortDescription: '用英语写三句话，介绍你去过的地方。',
    messageContent: text('假期里用英语写三句话，介绍一个你去过的地方，回来讲给同学听。'),
  },
  {
    messageAttribute: 20190605,
    messageTitle: '端午节的小故事',
    messageShortDescription: '粽子为什么是三角形的？',
    messageContent: text('粽子为什么是三角形的？', '问问爷爷奶奶，把你听到的故事写下来。'),
  },
]

const finished = (unit: number, kind: string): SampleMessage => ({
  messageAttribute: 98,
  messageTitle: '作业报告出来了',
  messageShortDescription: `看看你的《Unit ${unit} ${kind}》做得怎么样。`,
  homework: `Unit ${unit} ${kind}`,
})

const WEEK: SampleMessage = {
  messageAttribute: 3,
  messageTitle: '本周学习小结',
  messageShortDescription: '看看这一周你学会了什么。',
  messageContent: text('这一周你按时完成了所有的作业。', '听力还可以多练一练，每天听一段小对话吧。'),
}

/** 45 in all: three full pages of the list. */
export const MESSAGES = [
  ...EVERY_KIND,
  ...[5, 4, 3, 2, 1].flatMap(unit => [
    ...['单项选择', '词汇运用', '阅读理解', '完形填空', '句型转换'].map(kind => finished(unit, kind)),
    WEEK,
  ]),
  {
    messageAttribute: 1,
    messageTitle: '欢迎来到Tolvane网',
    messageShortDescription: '在这里做作业、练听说、攒星星。',
    messageContent: text('欢迎你！在这里可以做作业、练听说、攒星星。', '遇到问题，问问老师或者爸爸妈妈。'),
  },
]

/** Messages that no list holds: the notice on the home page and the class scores of a course lead to them. */
export const UNLISTED: Record<string, SampleMessage> = {
  [READING_WEEK_NOTICE._id]: {
    messageAttribute: 1,
    messageTitle: '读书周开始啦',
    messageShortDescription: READING_WEEK_NOTICE.contentDescription,
    messageContent: READING_WEEK_NOTICE.messageContent,
    messagePushType: 5,
  },
  50291: {
    messageAttribute: 1,
    messageTitle: '校园英语导览',
    messageShortDescription: '用英语介绍我们的学校。',
    messageContent: text(
      '学完 Unit 5，来当一次小导游：用英语介绍图书馆、操场或者你的教室。',
      '周五的英语课上，每组讲两分钟。',
    ),
  },
}

/** The first pupils of the class have got messages; all others find an empty list. */
export const hasMessages = ({ pupils }: State, pupil: Pupil) => pupils.indexOf(pupil) < 2
