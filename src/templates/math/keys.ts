/** What a key writes, and how it is drawn when that alone would not tell. */
export type Key = string | [latex: string, face: string]

type Pane = Key[][]

const fraction = String.raw`\frac{}{}`
const power: Key = ['^{}', 'x^{}']
const subscript: Key = ['_{}', 'x_{}']
const root = String.raw`\sqrt{}`
const anyRoot: Key = [String.raw`\sqrt[]{}`, String.raw`\sqrt[{}]{}`]
const degrees: Key = [String.raw`^{\circ}`, String.raw`{}^{\circ}`]
const vector = String.raw`\vec{}`
const bars: Key = [String.raw`\left|\right|`, '|{}|']
const braces: Key = [String.raw`\left\{\right\}`, String.raw`\{{}\}`]

/** What a screen reader says of keys that open a place to fill in. */
const NAMES: Record<string, string> = {
  [fraction]: '分数',
  '^{}': '上标',
  '_{}': '下标',
  '_{}^{}': '上下标',
  [root]: '根号',
  [anyRoot[0]]: 'n次根号',
  [degrees[0]]: '度',
  [vector]: '向量',
  [bars[0]]: '绝对值',
  [braces[0]]: '大括号',
  '\\left(\\right)': '小括号',
  '\\left[\\right]': '中括号',
  '\\overline{}': '上划线',
  '\\overdot{}': '循环点',
  '\\overarc{}': '弧',
}

export const nameOf = (latex: string) => NAMES[latex] ?? latex

/** Words that are long for a key. */
const small = (latex: string): Key => [latex, `\\scriptsize ${latex}`]

const keys = (latex: string): Key[] => latex.split(' ')

/** The keys that are shown first: those of the lower and of the upper secondary school. */
export const DEFAULTS = {
  junior: [
    [fraction, power, subscript, ...keys('7 8 9 + \\times ='), [String.raw`\left[\right]`, '[{}]']],
    [root, anyRoot, degrees, ...keys('4 5 6 - \\div ↑'), [String.raw`\left(\right)`, '({})']],
    keys('\\pm , . 1 2 3 0 ← ↓ →'),
  ],
  senior: [
    [fraction, ...keys('\\infty \\cup 7 8 9 + = [ ]')],
    [root, power, subscript, ...keys('4 5 6 - . ↑ ,')],
    keys('\\cdot ( ) 1 2 3 0 ← ↓ →'),
  ],
} satisfies Record<string, Pane>

const often = [anyRoot, ...keys('\\mid > < %')]

interface Layout {
  defaults: keyof typeof DEFAULTS
  /** Further signs, for what the blank asks. */
  adapted: Pane
}

const junior = (...adapted: Pane): Layout => ({ defaults: 'junior', adapted })
const senior = (...adapted: Pane): Layout => ({ defaults: 'senior', adapted })

/** By the `InputType` of a blank. */
export const LAYOUTS: Record<string, Layout> = {
  math20: junior(
    [...keys('\\ge \\le \\ne \\pi : \\angle'), ["'", "{}'"], ["''", "{}''"]],
    keys('\\perp \\parallel \\triangle \\cong \\sim \\alpha \\beta'),
    [...keys('\\gamma \\theta'), vector, ...keys('> <'), bars],
  ),
  math21: junior(
    [...keys('\\ge \\le \\ne \\pi :'), String.raw`\overdot{}`],
    ['%', String.raw`\overarc{}`, '>', '<', bars],
  ),
  math1: senior(
    [...often, ...keys('\\supseteq \\subseteq')],
    [...keys('\\in \\notin \\varnothing \\cap \\subsetneqq'), braces],
  ),
  math2: senior([...often, '\\Rightarrow'], keys('\\Leftarrow \\Leftrightarrow \\ge \\le \\ne')),
  math3: senior([...often, '\\varnothing'], keys('\\ge \\le \\ne \\pm \\log')),
  math4: senior([...often, '\\in'], keys('\\log \\pm \\pi \\ge \\le')),
  math5: senior(
    [...often, '\\pi', degrees, ...['\\sin', '\\cos', '\\tan'].map(small)],
    [
      ...['\\arcsin', '\\arccos', '\\arctan'].map(small),
      ...keys('\\alpha \\beta'),
      small(String.raw`,k\in Z`),
      braces,
      ...keys('\\ne \\pm'),
    ],
    [...keys('\\gamma \\rho \\theta \\omega \\varphi'), ...['\\sec', '\\cot', '\\csc'].map(small)],
  ),
  math6: senior([...often, vector], ['\\pi', degrees, ...keys('\\lambda \\mu \\theta')]),
  math7: senior(
    [...often, ...keys('\\pi \\perp')],
    [...keys('\\parallel \\alpha \\beta \\gamma \\theta'), degrees],
  ),
  math8: senior(
    [...often, ['_{}^{}', 'x_{}^{}'], '\\cap'],
    [String.raw`\overline{}`, ...keys('\\varnothing \\Omega \\xi \\pi')],
  ),
}

export const LETTERS = ['qwertyuiop', 'asdfghjkl', 'zxcvbnm'].map(row => [...row])
