import type { Token } from './readTokens.ts'

const OPENING: Record<string, string> = { ')': '(', ']': '[', '}': '{', '\\}': '\\{' }

/** Where each bracket closes, by the place where it opens. Those of [1, 2) stay alone, and of three bars the last. */
export function findPartners(tokens: Token[]): Map<number, number> {
  const partners = new Map<number, number>()
  const open: number[] = []
  const textAt = (place?: number) => (place === undefined ? undefined : tokens[place]!.text)
  tokens.forEach(({ is, text }, at) => {
    if (is !== 'sign') return
    if (text === '|' && textAt(open.at(-1)) === '|') partners.set(open.pop()!, at)
    else if (/^(?:\\?\{|[([|])$/.test(text)) open.push(at)
    else if (OPENING[text]) {
      const place = open.findLastIndex((start) => textAt(start) === OPENING[text])
      if (place >= 0) partners.set(open[place]!, at)
      if (place >= 0) open.length = place
    }
  })
  // Who forgets the last bracket means it at the end, unless it is that of (1, 2].
  const closing = new Set(partners.values())
  const isInterval = tokens.some(({ is, text }, at) => is === 'sign' && text === ']' && !closing.has(at))
  if (!isInterval) for (const at of open) if (tokens[at]!.text === '(') partners.set(at, tokens.length)
  return partners
}
