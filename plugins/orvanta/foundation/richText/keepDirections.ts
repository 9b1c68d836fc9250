import { beginsFromRight, hasRightToLeft, readsFromRight } from '../locale/readsFromRight.ts'
import { readWords } from './readWords.ts'

const LINES = 'p, h1, h2, h3, h4, h5, h6, li, td, th, blockquote, div, pre'
const MARK = '\u200f'

/** Browsers set a line by its first letter. An Arabic one that begins with a Latin name gets a mark before it. */
export function keepDirections(holder: Element): void {
  if (!hasRightToLeft(holder.textContent)) return
  const lists = [...holder.querySelectorAll('ul, ol')]
  const arabicLists = new Set(lists.filter((list) => readsFromRight(readWords(list))))
  for (const line of [holder, ...holder.querySelectorAll(LINES)]) {
    const text = wordsOfLine(line)
    if (beginsFromRight(text) !== false) continue
    const list = line.closest('ul, ol')
    if (readsFromRight(text, Boolean(list && arabicLists.has(list)))) line.prepend(MARK)
  }
}

/** Without the lines beneath them, as an item may hold a list. */
function wordsOfLine(line: Element): string {
  let words = ''
  for (const child of line.childNodes) {
    if (child instanceof Element && (child.matches(LINES) || child.querySelector(LINES))) break
    words += child.textContent
  }
  return words
}
