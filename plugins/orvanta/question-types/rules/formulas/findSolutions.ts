import type { Token } from './readTokens.ts'

/** The words for "and" and "or" that may stand between equations. */
export interface Links {
  and: readonly string[]
  or: readonly string[]
}

const RELATION = /[=<>≤≥≠≈≡≅~→←↔⇒⇔⇌⇄]/g

/**
 * Where each equation of x₁ = 2, x₂ = 3 and of x = 2, y = 3 begins and ends. Neither their order says anything, nor what
 * links them, but for an "or" between different unknowns.
 */
export function findSolutions(tokens: Token[], links: Links): [from: number, to: number][] {
  // A sign for each token, and a comma before the first equation.
  const line = `,${tokens.map(({ is, text }) => (is === 'number' ? '1' : text.length === 1 ? text : '?')).join('')}`
  const relations = line.match(RELATION) ?? []
  if (relations.length < 2) return []
  const [and, or] = [[',', ';', '∧', ...links.and].join('|'), ['∨', ...links.or].join('|')]
  const beginning = new RegExp(`((${or})|${and})(\\p{L})(?:_?1|_\\p{L}|_[{(][^{}()]*[)}])?=`, 'giu')
  const found = [...line.matchAll(beginning)]
  if (found.length < relations.length || found[0]!.index > 0) return []
  const unknowns = new Set(found.map(([, , , unknown]) => unknown))
  const isSystem = unknowns.size === found.length && !found.some(([, , isOr]) => isOr)
  if (unknowns.size > 1 && !isSystem) return []
  // Phones set a full stop after two blanks.
  const ends = [...found.slice(1).map(({ index }) => index), line.replace(/\.$/, '').length]
  return found.map(({ 1: link, index }, at) => [index + link!.length - 1, ends[at]! - 1])
}
