import { diff3Merge } from 'node-diff3'

/**
 * Takes the change from `written` to `wanted` over into a text that somebody else has changed since it was written.
 * Where both changed the same words, theirs stay. Nothing when that would break the text's HTML.
 */
export function joinText(written: string, wanted: string, present: string): string | undefined {
  const regions = diff3Merge(toPieces(wanted), toPieces(written), toPieces(present))
  const joined = regions.flatMap(({ ok, conflict }) => ok ?? conflict.b)
  return isBalanced(joined) ? joined.join('') : undefined
}

/** Tags, words, and what stands between them. */
function toPieces(html: string): string[] {
  return html.match(/<[^>]*>|&\w+;|\s+|[^\s<&]+|./g) ?? []
}

function isBalanced(pieces: string[]): boolean {
  const open: string[] = []
  for (const piece of pieces) {
    const [, slash, name = ''] = /^<(\/?)([\w-]+)/.exec(piece) ?? []
    if (!name || /^(br|img|hr|col|input)$/i.test(name)) continue
    if (!slash) open.push(name)
    else if (open.pop() !== name) return false
  }
  return open.length === 0
}
