/** Formulas that only the script of their editor can draw, and fractions that web pages draw as tables in a line. */
const STORED =
  /ql-formula|data-w-e-type="formula|class="katex|type="math\/tex|<span[^>]*>\s*<table|inline-table/i

/** Brings formulas of other kinds into those that the app draws. */
export function drawableFormulas(html: string) {
  if (!STORED.test(html)) return html
  const { body } = new DOMParser().parseFromString(`<body>${html}`, 'text/html')
  for (const formula of body.querySelectorAll(
    '.ql-formula, [data-w-e-type="formula"], .katex, [type^="math/tex"]',
  )) {
    const latex =
      formula.getAttribute('data-value') ?? (formula.querySelector('annotation') ?? formula).textContent
    formula.replaceWith(`\\(${latex}\\)`)
  }
  // The innermost ones first: a fraction may stand in another one.
  for (const table of Array.from(body.querySelectorAll('span > table, [style*="inline-table"]')).reverse()) {
    const [over, under, more] = table.querySelectorAll('td')
    if (!under || more || over.parentElement === under.parentElement) continue
    // It is a table after all.
    if (table.textContent.trim().length > 40) continue
    table.outerHTML = `<math><mfrac><mtext>${over.innerHTML}</mtext><mtext>${under.innerHTML}</mtext></mfrac></math>`
  }
  return body.innerHTML
}
