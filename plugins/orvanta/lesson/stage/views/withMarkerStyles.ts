import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { readWords } from '#foundation/richText/readWords.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { inkOfWords } from './inkOn.ts'

const MARKER_PROPERTIES = ['font-size', 'font-family', 'color']

/**
 * Tells each list item the style of its first words, as the editor does: its bullet and its indent follow from that. Lists
 * in Arabic have their numbers at the right, and all cells of an Arabic table begin there. Words can be read on their
 * highlight and the fill of their box.
 */
export function withMarkerStyles(html: string, fill?: string): string {
  if (!/<(?:li|table)\b|color/.test(html)) return html
  const holder = parseHtml(html)
  // The innermost items first: one that begins with another item has its first words, too.
  for (const item of [...holder.querySelectorAll('li')].reverse()) {
    for (let inner = item.firstChild; inner instanceof HTMLElement; inner = inner.firstChild) {
      const isItem = inner.localName === 'li'
      for (const property of MARKER_PROPERTIES) {
        const marker = `--ov-marker-${property}`
        const value = (isItem && inner.style.getPropertyValue(marker)) || inner.style.getPropertyValue(property)
        if (value) item.style.setProperty(marker, value)
      }
      if (isItem) break
    }
  }
  for (const word of holder.querySelectorAll<HTMLElement>('[style*="color"]')) {
    const ink = inkOfWords(word.style.color, word.style.backgroundColor, fill)
    if (ink) word.style.color = ink
  }
  for (const list of holder.querySelectorAll<HTMLElement>('ul, ol')) {
    if (readsFromRight(readWords(list))) list.style.direction = 'rtl'
  }
  for (const table of holder.querySelectorAll('table')) {
    if (readsFromRight(readWords(table))) table.style.textAlign = 'right'
  }
  return holder.innerHTML
}
