import { beginsFromRight, hasRightToLeft, readsFromRight } from '../locale/readsFromRight.ts'

const LINES = 'p, h1, h2, h3, h4, h5, h6, li, td, th, blockquote, div, pre'
const MARK = '\u200f'

/** Browsers set a line by its first letter. An Arabic one that begins with a Latin name gets a mark before it. */
export function keepDirections(holder: Element): void {
  if (!hasRightToLeft(holder.textContent)) return
  const arabicLists = new Set([...holder.querySelectorAll('ul, ol')].filter((list) => readsFromRight(list.textContent)))
  for (const line of [holder, ...holder.querySelectorAll(LINES)]) {
    const text = line.textContent
    if (beginsFromRight(text) !== false || line.querySelector(LINES)) continue
    const list = line.closest('ul, ol')
    if (readsFromRight(text, Boolean(list && arabicLists.has(list)))) line.prepend(MARK)
  }
}
