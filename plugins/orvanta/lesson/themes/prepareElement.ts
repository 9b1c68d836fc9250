/*
 * Turns a stored text box into HTML: the font fields become one inline style, wrapped round a
 * non-breaking space for `content` and round the hint text for `placeholder`. The result can be
 * prepared again with another factor, since it keeps the text key and the unscaled font size.
 */
import { lang } from '#foundation/locale/lang.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import type { PreparedElement, ThemeElement } from './theme.ts'

const CENTRED = '<p style="text-align: center;">'

/** The element with the HTML that a new text box starts with, and the HTML that it shows while it is empty. */
export function prepareElement(element: ThemeElement & { _placeholder?: string }, factor = 1): PreparedElement {
  const { fontSize, fontFamily, fontColor, bold, bullet, padding, placeholderColor } = element
  // After a first pass `placeholder` holds HTML, so the key must come from `_placeholder`.
  const key = element._placeholder ?? element.placeholder
  // Sizes keep two decimals: 25 at a factor of 1.3333 gives 33.33px.
  const fontStyles = [
    fontSize ? `font-size: ${Math.round(fontSize * factor * 100) / 100}px;` : '',
    fontFamily ? `font-family: ${fontFamily};` : '',
    fontColor ? `color: ${fontColor};` : '',
  ].join('')

  const wrap = (slot: string): string => {
    const styled = fontStyles ? span(fontStyles, slot) : slot
    const weighted = bold ? `<strong>${styled}</strong>` : styled
    return bullet ? `<ul><li>${weighted}</li></ul>` : `${CENTRED}${weighted}</p>`
  }
  // The hint's colour sits on the inner span and so wins over the font colour.
  const hint = wrap(span(`color: ${placeholderColor || '#AAA'};`, escapeHtml(placeholderText(key))))
  const spacer = padding && !bullet ? `${CENTRED}${span(`font-size: ${padding}px;`, '&nbsp;')}</p>` : ''
  return { ...element, _placeholder: key, fontStyles, content: wrap('&nbsp;'), placeholder: spacer + hint + spacer }
}

const span = (style: string, inner: string): string => `<span style="${escapeHtml(style)}">${inner}</span>`

function placeholderText(key = ''): string {
  const texts: Record<string, string> = lang.core?.text.template ?? {}
  return Object.hasOwn(texts, key) ? texts[key]! : ''
}
