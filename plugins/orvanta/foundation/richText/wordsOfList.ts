import { readWords } from './readWords.ts'

const LISTS = 'ul, ol'

/**
 * The words that tell a list's direction. A list within another goes by its own ones, without those of further lists: read
 * for each list anew, a long text in many lists would hold the page up.
 */
export function wordsOfList(list: Element): string {
  const isInner = list.parentElement?.closest(LISTS)
  return readWords(list, isInner ? (element) => element.matches(LISTS) : undefined)
}
