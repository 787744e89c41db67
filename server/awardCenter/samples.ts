/** What it looks like, its name, price, how many are gone and left, and what the shop says of it. */
type Row = [string, string, number, number, number, string, { label?: string; virtual?: boolean }?]

const ROWS: Row[] = [
  ['toy', 'Nibbo毛绒公仔（招手款）', 180, 326, 24, '抱着睡觉刚刚好，高25厘米。', { label: '新品' }],
  ['pencil-case', '大容量帆布笔袋', 60, 812, 57, '两层拉链，能放30支笔和一把直尺。'],
  ['football', '5号训练足球', 240, 148, 12, '耐磨贴皮，附气针和网袋。'],
  [
    'card',
    '视听说会员30天',
    90,
    1204,
    999,
    '兑换后为你填写的号码开通。',
    { label: '虚拟奖品', virtual: true },
  ],
  ['notebook', '硬壳线圈笔记本', 25, 1560, 3, '80张横线纸，页边有错题栏。'],
  ['mug', 'Nibbo陶瓷马克杯', 120, 403, 0, '容量330毫升，可以用微波炉加热。'],
  [
    'books',
    '少年科学故事集：太空、海洋和昆虫（全3册，附扫码音频）',
    150,
    265,
    18,
    '太空、海洋和昆虫，每册12个故事。',
    { label: '热门' },
  ],
  ['crayons', '24色可水洗蜡笔', 45, 697, 40, '画到桌子上也能擦干净。'],
  ['basketball', '7号室外篮球', 260, 97, 9, '防滑颗粒，水泥地也能打。'],
  ['backpack', '轻便护脊书包', 880, 41, 5, '只有680克，背面有反光条。', { label: '限量' }],
  ['umbrella', '自动折叠雨伞', 130, 219, 16, '一按就开，伞面有防晒涂层。'],
  ['kite', '三角风筝', 70, 184, 22, '附100米线盘，春天的操场等着你。'],
  ['globe', '发光地球仪', 420, 63, 7, '白天看国家，晚上看星座。'],
  [
    'film',
    '微课堂会员7天',
    30,
    2033,
    999,
    '兑换后为你填写的号码开通。',
    { label: '虚拟奖品', virtual: true },
  ],
  ['bricks', '创意积木（120粒）', 200, 175, 14, '能搭三种小车，也能自己设计。'],
  ['lamp', '护眼台灯', 650, 52, 0, '三档亮度，充一次电用8小时。', { label: '热门' }],
  ['bottle', '运动水杯', 85, 536, 33, '单手开盖，倒着放也不漏水。'],
  ['toy-glad', 'Nibbo毛绒公仔（欢呼款）', 180, 287, 11, '考试以后，和它一起庆祝。'],
  ['toy-asleep', 'Nibbo午睡抱枕', 210, 342, 8, '趴在课桌上午睡不硌手。'],
  ['pencil-case', '迷你笔袋', 35, 455, 61, '只带三支笔去考场的时候用它。'],
  ['notebook', '单词小本（5本装）', 15, 2410, 120, '口袋大小，一本记100个单词。'],
  ['books', '英语分级绘本（10册）', 320, 88, 6, '附扫码朗读，从300词开始。'],
  ['crayons', '12色水彩笔', 28, 931, 75, '笔头按不坏，盖子不会丢。'],
  ['football', '迷你足球摆件', 50, 162, 19, '放在书桌上的小冠军。'],
  ['mug', '保温儿童杯', 160, 230, 21, '早上装的热水，中午还是热的。'],
  [
    'card',
    '语文朗读会员30天',
    90,
    640,
    999,
    '兑换后为你填写的号码开通。',
    { label: '虚拟奖品', virtual: true },
  ],
  ['backpack', '手提补习袋', 95, 377, 28, '正好放下A4练习册。'],
  ['tangram', '几何拼板', 55, 208, 36, '拼出100种图形，数学课也用得上。'],
  ['umbrella', '长柄透明雨伞', 75, 301, 0, '下雨天也看得见路。'],
  ['kite', '鲸鱼风筝', 140, 59, 10, '两米长，两个人才放得起来。', { label: '新品' }],
  ['bottle', '便携洗笔筒', 20, 118, 44, '能压扁，画完放进书包。'],
]

/** The shop in its own order; some are sold out, some cost more than any pupil has. */
export const PRIZES = ROWS.map(([look, name, requireCoins, exchangeCount, remainingCount, desc, more]) => ({
  look,
  name,
  requireCoins,
  exchangeCount,
  remainingCount,
  desc,
  ...more,
}))

/** The shop doesn't have it any more, but those who got one keep its record. */
export const WITHDRAWN = { name: '去年的台历', look: 'notebook', requireCoins: 20 }
