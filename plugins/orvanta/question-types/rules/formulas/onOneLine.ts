import { plainText, toHtml } from '../plainText.ts'
import { readFormula } from './readFormula.ts'
import { writeFormula } from './writeFormula.ts'

const FORMULA = /(<span class="mathquill-embedded-latex">)([^<]*)/g

/** The words of rich text for a place that has no room for a formula as it is drawn: 1/2 in place of \frac{1}{2}. */
export function onOneLine(html: string): string {
  const write = (latex: string) => (latex.includes('\\') ? toHtml(writeFormula(readFormula(plainText(latex)))) : latex)
  return plainText(html.replace(FORMULA, (_, tag: string, latex: string) => tag + write(latex)))
}
