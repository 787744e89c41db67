import { ask, fill, singleChoice, typedInOrder } from './builders'

export const choices = [
  singleChoice(
    ask(
      '计算 \\(\\frac{1}{2}-\\frac{1}{3}\\) 的结果是（&emsp;）',
      ['\\(\\frac{1}{5}\\)', '*\\(\\frac{1}{6}\\)', '\\(\\frac{2}{5}\\)', '\\(1\\)'],
      '先通分：\\(\\frac{3}{6}-\\frac{2}{6}=\\frac{1}{6}\\)。',
      1,
    ),
  ),
  singleChoice(
    ask(
      '下列各数中，最小的是（&emsp;）',
      ['\\(0\\)', '\\(-1\\)', '*\\(-\\sqrt{3}\\)', '\\(\\frac{1}{2}\\)'],
      '负数小于 0，而 \\(\\sqrt{3}>1\\)，所以 \\(-\\sqrt{3}<-1\\)。',
    ),
  ),
]

export const blanks = [
  typedInOrder(
    fill('方程 \\(2x+6=0\\) 的解是 \\(x=\\) [BLANK]。', [['-3']], '移项得 \\(2x=-6\\)，两边同除以 2。', 1, [
      'math20',
    ]),
  ),
  typedInOrder(
    fill(
      '一个正方形的边长是 4 cm，它的周长是 [BLANK] cm，面积是 [BLANK] cm²。',
      [['16'], ['16']],
      '周长是 \\(4\\times 4\\)，面积是 \\(4^2\\)，数相同，单位不同。',
    ),
  ),
]
