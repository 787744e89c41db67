import { globalNavigator } from '@/core/navigator'
import type { PageLife } from '@/core/page'
import type { GameLevel } from '../selfStudyService'

/** What differs between the two games. */
interface Game {
  title: string
  /** Where its pages and pictures stand. */
  folder: 'vocabularyEliminate' | 'vocabularyConnect'
  winPicture: string
  rulesPage: string
  rules: { text: string; parts?: string[] }[]
}

const ONCE_A_DAY = { text: '为了加深记忆，已解锁的关卡，每天只能闯关一次' }

const WORDS: Game = {
  title: '词汇消消乐',
  folder: 'vocabularyEliminate',
  winPicture: 'pic_win.png',
  rulesPage: 'explain',
  rules: [
    {
      text: '左右两边各点击一个词，判断一次结果',
      parts: ['匹配正确的两个词会消失', '匹配错误的单词以及对应的正确解释会消失，并且在后面单词中再次出现'],
    },
    ONCE_A_DAY,
  ],
}

const SENTENCES: Game = {
  title: '连词成句',
  folder: 'vocabularyConnect',
  winPicture: 'pic_win2.png',
  // The spelling is part of the page's path since the first version.
  rulesPage: 'explan',
  rules: [
    {
      text: '点击答案区的词组，根据点击的先后顺序进行排序',
      parts: ['回答正确，自动跳转下一题', '回答错误也会自动跳转下一题，但是错误的题目会在后面再次出现'],
    },
    ONCE_A_DAY,
  ],
}

/** The game that a page belongs to: both have the same pages, at paths of their own. */
export function gameOf({ page }: PageLife) {
  const game = page.path.includes(SENTENCES.folder) ? SENTENCES : WORDS
  return {
    ...game,
    pathOf: (name: string) => `pages/selfStudy/${game.folder}/${name}`,
    pictureOf: (name: string) => `images/selfStudy/${game.folder}/${name}` as const,
  }
}

export function openRanking({ levelName, levelId, textbookId, typeCode }: GameLevel) {
  const data = { levelName, levelId, textbookId, typeCode }
  return globalNavigator.pushPage('pages/selfStudy/levelRanking', { data })
}
