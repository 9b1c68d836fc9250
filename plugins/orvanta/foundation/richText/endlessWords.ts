/**
 * Letters that join or stand close are shaped together up to the next space. In a word without end a browser does so anew for each
 * line, so its time grows with the square of the word's length, wherever it stands.
 */
const LONGEST_WORD = 500
/** Scripts without spaces, emojis, lines to write on, and what long numbers and genes are full of. Such signs are shaped apart. */
const APART =
  /CC|GG|__|--|\.\.|……|[\s\u200b02-9\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Hangul}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmer}\p{sc=Myanmar}\p{sc=Tibetan}\p{ExtPict}]+/u

/** How many of a text's letters stand in words without end. */
export function lettersOfEndlessWords(text: string): number {
  if (text.length <= LONGEST_WORD) return 0
  return text.split(APART).reduce((sum, { length }) => sum + (length > LONGEST_WORD ? length : 0), 0)
}

/** The beginning of a text that has one, where nothing can lay it out piece by piece. */
export const endWords = (text: string): string => (lettersOfEndlessWords(text) > 0 ? text.slice(0, LONGEST_WORD) : text)
