import { plainText, toHtml } from '../plainText.ts'
import { readFormula } from './readFormula.ts'
import { toSmall, writeFormula } from './writeFormula.ts'

const FORMULA = /(<span class="mathquill-embedded-latex">)([^<]*)/g
/** Arrows and strokes over a letter have no place on a line. */
const OVER = /\\(?:vec|hat|bar|dot|tilde|overline|underline|overrightarrow)(?=\{)/g

const SMALL_SIGNS = /<(sup|sub)>([\d+\u2212-]+)<\/\1>/g

/**
 * The words of rich text for a list, a title or a report, which have no room for a formula as it is drawn: 1/2 in place
 * of \frac{1}{2}. Small digits stay small, as they mean another number on the line: 5², CO₂.
 */
export const onOneLine = (html?: string | null): string => plainText(writeSigns(html ?? ''))

/** Rich text whose formulas and small digits are written in plain letters. */
export function writeSigns(html: string): string {
  return html
    .replace(FORMULA, (_, tag: string, latex: string) => tag + writeLine(plainText(latex)))
    .replace(SMALL_SIGNS, (_, kind: string, signs: string) => toSmall(kind === 'sup' ? '^' : '_', signs))
}

/** As rich text. */
const writeLine = (latex: string) =>
  toHtml(writeFormula(readFormula(latex.replace(OVER, '\\mathrm')))).replaceAll('*', '·')
