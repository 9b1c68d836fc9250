import type { Token } from './readTokens.ts'

const LINK = /^[,;∧∨]$/
const RELATION = /^[=<>≤≥≠≈≡≅~→←↔⇒⇔⇌⇄]$/

/**
 * Where each equation of x₁ = 2, x₂ = 3 begins and ends. All have the same letter on their left, and between them stands a
 * comma, a semicolon, or one of the words for "and" and "or".
 */
export function findSolutions(tokens: Token[], words: readonly string[]): [from: number, to: number][] {
  const isSign = (at: number, sign: string) => tokens[at]?.is === 'sign' && tokens[at].text === sign
  const relations = tokens.flatMap(({ is, text }, at) => (is === 'sign' && RELATION.test(text) ? [at] : []))
  const letters = new Set<string>()
  const solutions: [number, number][] = []
  for (const relation of relations) {
    const start = findUnknown(relation)
    const end = solutions.length > 0 ? start - lengthOfLink(start) : start
    if (!isSign(relation, '=') || tokens[start]?.is !== 'letter' || (solutions.length > 0 ? end === start : start > 0))
      return []
    letters.add(tokens[start].text)
    if (solutions.length > 0) solutions.at(-1)![1] = end
    solutions.push([start, tokens.length])
  }
  return solutions.length > 1 && letters.size === 1 ? solutions : []

  /** Before the equals sign, with or without an index: x, x1, x_1 and x_{12}. */
  function findUnknown(end: number): number {
    const open = isSign(end - 1, '}') ? tokens.findLastIndex(({ text }, at) => at < end && text === '{') : end - 1
    if (isSign(open - 1, '_')) return open - 2
    return tokens[open]?.is === 'number' ? open - 1 : open
  }

  function lengthOfLink(end: number): number {
    const last = tokens[end - 1]
    if (last?.is === 'sign' && LINK.test(last.text)) return 1
    const start = tokens.findLastIndex(({ is }, at) => at < end && is !== 'letter') + 1
    const written = tokens.slice(start, end).map(({ text }) => text)
    return words.find((word) => written.join('').toLowerCase().endsWith(word))?.length ?? 0
  }
}
