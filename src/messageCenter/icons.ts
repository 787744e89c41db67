import type { Message } from './services'

/** Kinds of messages with an icon of their own; all others get that of a plain notice. */
const DRAWN = [1, 2, 3, 4, 5, 6, 96, 97, 98, 99, 20190605, 20191001, 20191225]

export const iconOf = ({ messageAttribute }: Message) =>
  `images/messageCenter/messageIcon_${DRAWN.includes(messageAttribute) ? messageAttribute : 1}.svg`
