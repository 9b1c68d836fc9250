import { diffIndices } from 'node-diff3'

/** Pieces that were replaced: where they began, where they ended, and what came in their place. */
interface Change {
  start: number
  end: number
  added: string[]
}

/**
 * Takes the change from `written` to `wanted` over into a text that somebody else has changed since it was written.
 * Where both changed the same words, theirs stay. Nothing when that would break the text's HTML.
 */
export function joinText(written: string, wanted: string, present: string): string | undefined {
  const pieces = toPieces(written)
  const theirs = listChanges(pieces, toPieces(present))
  const isClash = ({ start, end, added }: Change) =>
    added.length > 0 &&
    theirs.some((one) => (one.start < end && start < one.end) || (one.start === start && isSame(one.added, added)))
  const own = listChanges(pieces, toPieces(wanted)).filter((change) => !isClash(change))
  const all = [...own, ...theirs]
  const joined = [...pieces, ''].flatMap((piece, at) => [
    ...all.flatMap(({ start, added }) => (start === at ? added : [])),
    ...(all.some(({ start, end }) => start <= at && at < end) ? [] : [piece]),
  ])
  if (!isBalanced(joined)) return undefined
  // Each side may have removed the space on its own side of a word.
  return joined.map((piece, at) => (isWord(piece) && isWord(joined[at - 1]) ? ` ${piece}` : piece)).join('')
}

const isWord = (piece = '') => /^[^\s<&]/.test(piece)

function listChanges(from: string[], to: string[]): Change[] {
  return diffIndices(from, to).map(({ buffer1: [start, length], buffer2Content: added }) => {
    return { start, end: start + length, added }
  })
}

const isSame = (one: string[], other: string[]) => one.join('') === other.join('')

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
