/**
 * Letters that join or stand close are shaped together up to the next space. In a word without end a browser does so anew for each
 * line, so its time grows with the square of the word's length, wherever it stands.
 */
const LONGEST_WORD = 500
const PIECE = /(\S{500})/u
/** Scripts without spaces, emojis, lines to write on, and what long numbers and genes are full of. Such signs are shaped apart. */
const APART =
  /CC|GG|__|--|\.\.|……|[\s\u200b02-9\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Hangul}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmer}\p{sc=Myanmar}\p{sc=Tibetan}\p{ExtPict}]+/u

const holdsEndless = (text: string): boolean =>
  text.length > LONGEST_WORD && text.split(APART).some(({ length }) => length > LONGEST_WORD)

/** Lets a browser shape the words without end of a text piece by piece. */
export function partWords(text: Element): void {
  const walker = text.ownerDocument.createTreeWalker(text, NodeFilter.SHOW_TEXT)
  const endless: Text[] = []
  while (walker.nextNode())
    if (holdsEndless((walker.currentNode as Text).data)) endless.push(walker.currentNode as Text)
  for (const node of endless) {
    const pieces = node.data.split(PIECE).filter(Boolean)
    node.replaceWith(...pieces.flatMap((piece) => [piece, text.ownerDocument.createElement('wbr')]).slice(0, -1))
  }
}

/** The beginning of a text that has one, where nothing can lay it out piece by piece. */
export const endWords = (text: string): string => (holdsEndless(text) ? text.slice(0, LONGEST_WORD) : text)
