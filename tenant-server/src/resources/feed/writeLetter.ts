import { convert, type HtmlToTextOptions } from 'html-to-text'
import { writeSigns } from '#question-types/rules/formulas/onOneLine.ts'
import type { Mail } from '../../mail/outbox.ts'

/** Mail programs know none of our styles. */
const STYLES = 'table { border-collapse: collapse } th, td { padding: 4px 8px; border: 1px solid #999 }'

const PLAIN: HtmlToTextOptions = {
  wordwrap: false,
  selectors: [
    { selector: 'a', options: { linkBrackets: ['(', ')'], hideLinkHrefIfSameAsText: true } },
    { selector: 'table', format: 'dataTable', options: { uppercaseHeaderCells: false } },
    ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6'].map((selector) => ({ selector, options: { uppercase: false } })),
    ...['s', 'del', 'strike'].map((selector) => ({ selector, format: 'skip' })),
  ],
}

/** Rich text as a mail shows it, with its plain words for programs that show no HTML. */
export function writeLetter(richText: string): Required<Pick<Mail, 'html' | 'text'>> {
  const body = writeSigns(richText)
  return { html: `<style>${STYLES}</style><div dir="auto">${body}</div>`, text: convert(body, PLAIN).trim() }
}
