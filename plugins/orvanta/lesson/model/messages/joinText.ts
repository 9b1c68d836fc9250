import { diff3Merge } from 'node-diff3'

/**
 * Takes the change from `written` to `wanted` over into a text that somebody else has changed since it was written.
 * Where both changed the same words, theirs stay. Nothing when that would break the text's HTML.
 */
export function joinText(written: string, wanted: string, present: string): string | undefined {
  const regions = diff3Merge(toPieces(wanted), toPieces(written), toPieces(present))
  const joined = regions.flatMap(({ ok, conflict }) => ok ?? joinRegion(conflict.a, conflict.o, conflict.b))
  return isBalanced(joined) ? joined.join('') : undefined
}

/** What somebody else has written right beside the changed words leaves those free to change. */
function joinRegion(wanted: string[], written: string[], present: string[]): string[] {
  const added = present.length - written.length
  const isAt = (start: number) => added >= 0 && written.every((piece, index) => piece === present[start + index])
  if (isAt(0)) return [...wanted, ...present.slice(written.length)]
  return isAt(added) ? [...present.slice(0, added), ...wanted] : present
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
