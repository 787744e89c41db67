import type { TypeCode } from '../../src/selfStudy/selfStudyService'

interface SampleGameLevel {
  name: string
  /** A word and its meaning, or a sentence and the pieces of its translation. */
  questions: [string, string][]
}

/** One question a line: what stands before the "=" is asked, what stands behind it answers. */
const level = (name: string, lines: string): SampleGameLevel => ({
  name,
  questions: lines
    .trim()
    .split('\n')
    .map(line => line.trim().split(' = ') as [string, string]),
})

/** The levels of each game, by textbook. */
export const GAME_LEVELS: Record<TypeCode, Record<number, SampleGameLevel[]>> = {
  MATCHING_WORD: {
    701: [
      level(
        '校园',
        `classroom = 教室
        library = 图书馆
        playground = 操场
        classmate = 同学
        schoolbag = 书包
        dictionary = 词典
        blackboard = 黑板
        eraser = 橡皮`,
      ),
      level(
        '家人',
        `parents = 父母
        grandmother = 奶奶；外婆
        uncle = 叔叔；舅舅
        aunt = 姑姑；阿姨
        cousin = 堂（表）兄弟姐妹
        daughter = 女儿
        son = 儿子
        together = 一起`,
      ),
      level(
        '食物',
        `breakfast = 早餐
        vegetable = 蔬菜
        strawberry = 草莓
        noodles = 面条
        dumpling = 饺子
        chicken = 鸡肉
        juice = 果汁
        healthy = 健康的
        hungry = 饥饿的
        delicious = 美味的
        supermarket = 超市
        kilogram = 千克；公斤`,
      ),
      level(
        '一天的生活',
        `usually = 通常
        early = 早；早的
        quarter = 一刻钟
        half = 一半；半个
        homework = 家庭作业
        shower = 淋浴
        exercise = 锻炼
        weekend = 周末
        afternoon = 下午
        finish = 完成`,
      ),
      level(
        '运动与爱好',
        `volleyball = 排球
        swim = 游泳
        guitar = 吉他
        violin = 小提琴
        chess = 国际象棋
        club = 俱乐部；社团
        draw = 画画
        collect = 收集
        interesting = 有趣的
        difficult = 困难的`,
      ),
      level(
        '天气与季节',
        `weather = 天气
        season = 季节
        autumn = 秋天
        winter = 冬天
        windy = 多风的
        cloudy = 多云的
        umbrella = 雨伞
        temperature = 温度
        rainbow = 彩虹
        snowman = 雪人
        sunglasses = 太阳镜
        dry = 干燥的`,
      ),
    ],
    702: [
      level(
        '动物朋友',
        `elephant = 大象
        giraffe = 长颈鹿
        panda = 熊猫
        tiger = 老虎
        koala = 考拉
        danger = 危险
        forest = 森林
        save = 拯救；节省`,
      ),
      level(
        '城市出行',
        `subway = 地铁
        bridge = 桥
        crossing = 十字路口
        station = 车站
        ticket = 票
        kilometre = 千米；公里
        minute = 分钟
        between = 在……之间`,
      ),
      level(
        '规则',
        `uniform = 校服
        quiet = 安静的
        noisy = 吵闹的
        hallway = 走廊
        strict = 严格的
        important = 重要的
        follow = 遵守；跟随
        arrive = 到达`,
      ),
      level(
        '假期',
        `mountain = 高山
        museum = 博物馆
        countryside = 乡村
        camp = 营地；扎营
        butterfly = 蝴蝶
        guide = 导游
        surprise = 惊喜
        yesterday = 昨天`,
      ),
    ],
    711: [
      level(
        '我的家',
        `kitchen = 厨房
        bedroom = 卧室
        garden = 花园
        sofa = 沙发
        window = 窗户
        upstairs = 在楼上`,
      ),
      level(
        '节日',
        `festival = 节日
        lantern = 灯笼
        mooncake = 月饼
        sweep = 打扫
        celebrate = 庆祝
        traditional = 传统的`,
      ),
      level(
        '电脑',
        `keyboard = 键盘
        mouse = 鼠标
        screen = 屏幕
        printer = 打印机
        connect = 连接
        document = 文档`,
      ),
    ],
  },
  MATCHING_SENTENCE: {
    701: [
      level(
        '介绍自己',
        `我来自南京。 = I|come|from|Nanjing
        很高兴见到你。 = It's|nice|to|meet|you
        他是我最好的朋友。 = He|is|my|best|friend
        你的书包是什么颜色的？ = What colour|is|your|schoolbag`,
      ),
      level(
        '我的一天',
        `我通常六点半起床。 = I|usually|get up|at|half past six
        她步行去学校。 = She|goes|to school|on foot
        他们放学后打篮球。 = They|play|basketball|after school
        你什么时候做作业？ = When|do|you|do|your homework
        我妹妹从不迟到。 = My sister|is|never|late`,
      ),
      level(
        '在餐桌旁',
        `我早餐吃鸡蛋和面包。 = I|have|eggs and bread|for|breakfast
        我们晚饭吃饺子吧。 = Let's|have|dumplings|for|dinner
        她不喜欢胡萝卜。 = She|doesn't|like|carrots
        蔬菜对你有好处。 = Vegetables|are|good|for|you`,
      ),
      level(
        '社团活动',
        `你会弹吉他吗？ = Can|you|play|the guitar
        我想加入音乐社团。 = I|want|to join|the music club
        他擅长下棋。 = He|is|good at|playing chess
        我们需要你的帮助。 = We|need|your help`,
      ),
    ],
    702: [
      level(
        '问路',
        `附近有邮局吗？ = Is|there|a post office|near here
        沿着这条街直走。 = Go|straight|along|this street
        图书馆在公园对面。 = The library|is|across from|the park`,
      ),
      level(
        '天气',
        `上海的天气怎么样？ = How's|the weather|in|Shanghai
        外面正下着大雨。 = It's|raining|hard|outside
        别忘了带雨伞。 = Don't|forget|to take|your umbrella`,
      ),
      level(
        '周末',
        `我们去爬山了。 = We|went|to climb|the mountain
        你周末过得怎么样？ = How|was|your|weekend
        我帮妈妈打扫了房间。 = I|helped|my mother|clean|the room`,
      ),
    ],
  },
}
