import type { Token } from './readTokens.ts'

/** What is lowered in another text, such as F_R. */
export interface Index {
  /** In small letters, as it is typed on the line: fr. */
  line: string
  /** How many of them come before what is lowered. */
  base: number
}

/** Lowers each of these indices that stands on the line, as the R of FR, and in what is lowered the 1 of Ek1. */
export function lowerIndices(tokens: Token[], indices: Index[]): Token[] {
  const lowered: Token[] = []
  for (let at = 0, end = 0; at < tokens.length; at = end) {
    const first = tokens[at]!
    const found = indices.find(({ line }) => findEnd(tokens, at, line))
    end = found ? findEnd(tokens, at, found.line) : at + 1
    if (found) {
      // In 1310 for 13₁₀, the index begins within the number.
      const rest = { ...first, text: first.text.slice(found.base) }
      const index = [rest, ...tokens.slice(at + 1, end)].filter(({ text }) => text && text !== '_')
      lowered.push({ ...first, text: first.text.slice(0, found.base) }, sign('_'), sign('('))
      lowered.push(...lowerIndices(index, indices), sign(')'))
    } else lowered.push(first)
  }
  return lowered
}

const sign = (text: string): Token => ({ is: 'sign', text, hasGap: false, hasComma: false })

/** Where an index that begins at this place ends, or 0. It may be typed T_1/2 or E kin, but log a isn't log_a. */
function findEnd(tokens: Token[], start: number, line: string): number {
  let length = 0
  for (let at = start; at < tokens.length && length < line.length; at++) {
    const { text, hasGap } = tokens[at]!
    if (at > start && text === '_') continue
    if (!text || !line.startsWith(text.toLowerCase(), length)) return 0
    if (at > start && hasGap && tokens[start]!.is === 'function') return 0
    length += text.length
    if (length === line.length) return tokens[at + 1]?.text === '_' ? 0 : at + 1
  }
  return 0
}
