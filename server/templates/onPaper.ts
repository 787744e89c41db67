import { PHONETICS } from '../resources'
import { ask, dictated, fill, writing } from './builders'

/** The symbols of sounds: these recordings are there anyway. */
export const phonetics = Object.entries(PHONETICS).map(([symbol, sound]) =>
  dictated(fill(symbol, [[symbol]], '听清元音的长短，再写出音标。'), sound),
)

export const letterToAFriend = writing(
  ask(
    `<p>假如你是李华，你的英国笔友 Peter 想了解你的周末生活。请给他写一封回信。</p>
<p>内容包括：<br>1. 你周末通常做什么；<br>2. 你最喜欢的活动和理由；<br>3. 邀请他来中国一起过周末。</p>
<p>要求：不少于 60 词，书写工整。</p>`,
    [],
    '注意书信的格式，用一般现在时。',
    3,
  ),
)
