/** A short lesson; its place in the list makes its id. */
export interface Lesson {
  subjectId: 1 | 2
  /** Its knowledge point. */
  taxonomy: string
  title: string
  /** Name of its drawing under media/resources/, without "lesson-". */
  picture: string
  /** Seconds. */
  duration: number
  viewCount: number
  /** Kinds of question groups that it helps with. */
  explains: number[]
}

const lessons = (
  subjectId: Lesson['subjectId'],
  taxonomy: string,
  ...rows: [title: string, picture: string, duration: number, viewCount: number, explains?: number[]][]
): Lesson[] =>
  rows.map(([title, picture, duration, viewCount, explains = []]) => ({
    subjectId,
    taxonomy,
    title,
    picture,
    duration,
    viewCount,
    explains,
  }))

export const LESSONS: Lesson[] = [
  ...lessons(
    1,
    '介词',
    ['介词 at、on、in 到底怎么选？', 'clock', 186, 2310, [1]],
    ['in front of 还是 in the front of？', 'words', 142, 1287],
    ['by bus、on foot：出行怎么说', 'clock', 165, 990],
    ['for 和 since：时间长短说清楚', 'clock', 204, 1542],
  ),
  ...lessons(
    1,
    '阅读',
    ['阅读文章：先看问题，再找答案', 'reading', 254, 1874, [2]],
    ['生词不认识？从上下文猜出来', 'reading', 231, 1406],
    ['一分钟找到段落大意', 'reading', 118, 2033],
    ['完形填空：空格前后的三个线索', 'reading', 276, 1765],
  ),
  ...lessons(
    1,
    '听力',
    ['听力小窍门：抓住人物、时间和地点', 'listening', 305, 956, [3, 7, 8, 9, 10]],
    ['thirteen 和 thirty，你听对了吗？', 'listening', 133, 2218],
    ['听力开始之前的十秒钟做什么', 'listening', 97, 1130],
  ),
  ...lessons(
    1,
    '词形变化',
    ['填空题里的单复数和动词形式，一次讲清楚', 'words', 3728, 642, [1, 15, 16]],
    ['动词过去式：规则变化的四种情况', 'words', 218, 1693],
    ['不规则动词这样记，不容易忘', 'words', 263, 2475],
    ['big、bigger、biggest：比较级和最高级', 'words', 241, 1358],
    ['形容词怎么变成副词', 'words', 156, 870],
  ),
  ...lessons(
    1,
    '时态',
    ['一般现在时：第三人称别忘了 s', 'clock', 172, 2954],
    ['正在做什么？现在进行时', 'clock', 189, 1620],
    ['will 和 be going to 有什么不同', 'clock', 226, 1482],
  ),
  ...lessons(
    1,
    '写作',
    ['给笔友写一封信：开头和结尾', 'letter', 284, 1215],
    ['五句话写好我的周末', 'letter', 247, 1048],
    ['让句子连起来：and、but、so、because', 'letter', 198, 1333],
  ),
  ...lessons(
    2,
    '有理数',
    ['数轴：正数和负数住在哪里', 'number-line', 195, 1876],
    ['负负得正是怎么来的', 'number-line', 228, 2641, [1, 15, 16]],
    ['绝对值就是到原点的距离', 'number-line', 174, 1503],
  ),
  ...lessons(
    2,
    '方程',
    ['方程像天平：两边要一样重', 'balance', 236, 1987],
    ['移项要变号，为什么？', 'balance', 203, 2290],
    ['把应用题翻译成方程', 'balance', 318, 1764],
  ),
  ...lessons(
    2,
    '图形与统计',
    ['三角形的内角和，撕一撕就知道', 'triangle', 187, 1429],
    ['扇形统计图怎么读', 'pie', 164, 968],
  ),
]
