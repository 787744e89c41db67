const delimiters = [
  { left: '$$', right: '$$', display: true },
  { left: '\\(', right: '\\)', display: false },
  { left: '\\[', right: '\\]', display: true },
]

/** Commands of stored formulas that KaTeX knows by other names. */
const macros = {
  '\\overarc': '\\overgroup{#1}',
  '\\overdot': '\\dot{#1}',
  '\\notsubseteq': '\\nsubseteq',
}

/** A formula that can't be broken into lines and is wider than its text is drawn smaller, as a picture is. */
function fitIn(element: HTMLElement) {
  for (const part of element.querySelectorAll<HTMLElement>('.katex-base')) {
    const room = element.clientWidth / part.offsetWidth
    if (room > 0 && room < 1) part.style.fontSize = `${room}em`
  }
}

/** Draws the formulas in a text. The drawing module is large and loaded only when there is one. */
export async function typeset(element: HTMLElement) {
  const text = element.textContent ?? ''
  if (!delimiters.some(({ left, right }) => text.includes(left) && text.includes(right))) return
  const [{ default: renderMathInElement }] = await Promise.all([
    import('katex/contrib/auto-render'),
    import('katex/dist/katex.min.css'),
  ])
  renderMathInElement(element, {
    delimiters,
    // What stands in the places of blanks belongs to live components.
    ignoredClasses: ['blank-place'],
    // A copy: a formula may define commands of its own, for itself.
    macros: { ...macros },
    trust: false,
    throwOnError: false,
    // Chinese signs may stand in a formula.
    strict: false,
    // In em: a formula must not cover the page.
    maxSize: 20,
  })
  // Without its fonts a formula has other widths.
  await document.fonts?.ready
  fitIn(element)
}
