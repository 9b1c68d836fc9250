const LISTS = 'ul, ol'

/**
 * The words that tell a list's direction. A list within another goes by its own ones, without those of further lists: read
 * for each list anew, a long text in many lists would hold the page up.
 */
export function wordsOfList(list: Element): string {
  return list.parentElement?.closest(LISTS) ? ownWords(list) : list.textContent
}

function ownWords(parent: Element): string {
  const words = Array.from(parent.childNodes, (child) => {
    if (child instanceof Element) return child.matches(LISTS) ? '' : ownWords(child)
    return child instanceof Text ? child.data : ''
  })
  return words.join('')
}
