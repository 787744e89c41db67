import type { Message } from './services'

/** Kinds that the servers invent later look like a plain notice. */
const DRAWN = [1, 2, 3, 4, 5, 6, 96, 97, 98, 99, 20190605, 20191001, 20191225]

export const iconOf = ({ messageAttribute }: Message) =>
  `images/messageCenter/messageIcon_${DRAWN.includes(messageAttribute) ? messageAttribute : 1}.svg`
