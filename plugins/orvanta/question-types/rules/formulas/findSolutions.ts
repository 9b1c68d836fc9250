import type { Token } from './readTokens.ts'

const LINK = /^[,;∧∨]$/
const RELATION = /^[=<>≤≥≠≈≡≅~→←↔⇒⇔⇌⇄]$/

/**
 * Where each equation of x₁ = 2, x₂ = 3 begins and ends. All have the same letter on their left, and between them stands a
 * comma, a semicolon, or one of the words for "and" and "or".
 */
export function findSolutions(tokens: Token[], words: readonly string[]): [from: number, to: number][] {
  const isSign = (at: number, text: string) => tokens[at]?.is === 'sign' && tokens[at].text === text
  const relations = tokens.flatMap(({ is, text }, at) => (is === 'sign' && RELATION.test(text) ? [at] : []))
  if (relations.length < 2 || !relations.every((at) => isSign(at, '='))) return []
  const starts = relations.map(findUnknown)
  const ends = starts.slice(1).map((start) => start - lengthOfLink(start))
  const isSameUnknown = starts.every((at) => tokens[at]?.is === 'letter' && tokens[at].text === tokens[0]!.text)
  if (starts[0] !== 0 || !isSameUnknown || ends.some((end, at) => end === starts[at + 1])) return []
  // Phones set a full stop after two blanks.
  const last = isSign(tokens.length - 1, '.') ? tokens.length - 1 : tokens.length
  return starts.map((start, at) => [start, ends[at] ?? last])

  /** Before the equals sign, with or without an index: x, x1, x_1 and x_{12}. */
  function findUnknown(end: number): number {
    const index = isSign(end - 1, '}') ? tokens.findLastIndex(({ text }, at) => at < end && text === '{') : end - 1
    if (isSign(index - 1, '_')) return index - 2
    return tokens[index]?.is === 'number' ? index - 1 : index
  }

  function lengthOfLink(end: number): number {
    const last = tokens[end - 1]
    if (last?.is === 'sign' && LINK.test(last.text)) return 1
    const start = tokens.findLastIndex(({ is }, at) => at < end && is !== 'letter') + 1
    const letters = tokens.slice(start, end).map(({ text }) => text)
    return words.find((word) => letters.join('').toLowerCase().endsWith(word))?.length ?? 0
  }
}
