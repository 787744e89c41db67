import { expect, test } from 'vitest'
import { formulaField } from './formulaField'
import { DEFAULTS, LAYOUTS } from './keys'

function open(answer = '') {
  const answers = [answer]
  const field = formulaField(document.createElement('span'), text => answers.push(text))
  field.load(answer)
  return {
    answers,
    type(...keys: string[]) {
      keys.forEach(field.press)
      return answers.at(-1) as string
    },
  }
}

const signs = [...Object.values(DEFAULTS), ...Object.values(LAYOUTS).map(({ adapted }) => adapted)]
  .flat(2)
  .map(key => (typeof key === 'string' ? key : key[0]))
  .filter(key => !/^[\d←→↑↓]$/.test(key))

test.each([...new Set(signs)])('what %s writes can be read again', key => {
  const written = open().type(key, '7')
  expect(written).toMatch(/.7/)
  const again = open(written)
  expect(again.answers).toHaveLength(1)
  expect(again.type('x')).toBe(`${written}x`)
})

const T = String.raw

test.each([
  [[T`\frac{}{}`, '1', '→', '2', '→', '+', 'x'], T`\frac{1}{2}+x`],
  [[T`\sqrt[]{}`, '3', '→', '8', '→', 'x'], T`\sqrt[3]{8}x`],
  [['C', '_{}^{}', '5', '→', '2', '→', 'x'], 'C_5^2x'],
  [['x', '^{}', '1', '0', '→', '_{}', '1'], 'x_1^{10}'],
  [['x', '^{}', '2', '→', '+', '1'], 'x^2+1'],
  [[T`\left(\right)`, '1', ',', '2', '→', 'x'], T`\left(1,2\right)x`],
  [['[', '1', ',', T`\infty`, ')'], T`[1,\infty)`],
  [['0', '.', T`\overdot{}`, '3'], T`0.\overdot{3}`],
  [['A', T`\subsetneqq`, 'B'], T`A\subsetneqq B`],
  [['s', 'i', 'n', 'x', '<', 'y'], T`\sin x< y`],
  [['7', '^{}'], '7^{ }'],
  [['x', '⌫'], ''],
  [[T`\frac{}{}`], ''],
  [[T`\sqrt[]{}`], ''],
  [[T`\left\{\right\}`], T`\left\{\right\}`],
  [[T`\left(\right)`], ''],
  [[T`\frac{}{}`, T`\vec{}`], ''],
  [['['], '['],
  [[T`\pi`], T`\pi`],
])('%j gives %s', (keys, answer) => {
  expect(open().type(...keys)).toBe(answer)
})

test('an answer that the editor can’t read stays until the pupil types', () => {
  const { answers, type } = open(T`x\unheardof 1`)
  type('←')
  expect(answers).toHaveLength(1)
  expect(type('2')).toBe('2')
})
