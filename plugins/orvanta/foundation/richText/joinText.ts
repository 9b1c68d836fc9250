import { diffIndices } from 'node-diff3'

/** Pieces that were replaced: where they began, where they ended, and what came in their place. */
interface Change {
  start: number
  end: number
  added: string[]
}

/** Longer texts would keep others waiting. */
const MOST_PIECES = 2000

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
  return toText(applyAll(pieces, [...own, ...theirs]))
}

/** The same for two texts of equal weight: nothing also where both changed the same words, or there are too many. */
export function joinWhole(written: string, wanted: string, present: string): string | undefined {
  const [pieces, own, theirs] = [toPieces(written), toPieces(wanted), toPieces(present)]
  if (Math.max(pieces.length, own.length, theirs.length) > MOST_PIECES) return undefined
  const joined = joinPieces(pieces, own, theirs)
  return joined && toText(joined)
}

/** Both sides' changes of a list, or nothing where they clash. What both have added counts once. */
export function joinPieces(written: string[], wanted: string[], present: string[]): string[] | undefined {
  const theirs = listChanges(written, present)
  const own = listChanges(written, wanted).filter((change) => !theirs.some((one) => holds(one, change)))
  const others = theirs.filter((change) => !own.some((one) => holds(one, change)))
  const isClash = (one: Change, other: Change) =>
    one.start < other.end && other.start < one.end && one.added.length + other.added.length > 0
  if (own.some((change) => others.some((one) => isClash(one, change)))) return undefined
  return applyAll(written, [...others, ...own])
}

/** Whether one change of the same place goes on from the other, or has kept what the other has deleted. */
function holds(longer: Change, shorter: Change): boolean {
  const listOf = ({ added }: Change) => added.map((piece) => `\0${piece}\0`).join('')
  return longer.start === shorter.start && longer.end === shorter.end && listOf(longer).includes(listOf(shorter))
}

function applyAll(pieces: string[], changes: Change[]): string[] {
  // What was put before a piece stays before what has replaced it.
  const inOrder = changes.toSorted((a, b) => a.end - b.end)
  return [...pieces, ''].flatMap((piece, at) => [
    ...inOrder.flatMap(({ start, added }) => (start === at ? added : [])),
    ...(changes.some(({ start, end }) => start <= at && at < end) ? [] : [piece]),
  ])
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

/** Nothing if the pieces are no whole HTML. */
function toText(pieces: string[]): string | undefined {
  if (!isBalanced(pieces)) return undefined
  // Each side may have removed the space on its own side of a word.
  return pieces.map((piece, at) => (isWord(piece) && isWord(pieces[at - 1]) ? ` ${piece}` : piece)).join('')
}

function isBalanced(pieces: string[]): boolean {
  const open: string[] = []
  for (const piece of pieces) {
    const [, slash, name = ''] = /^<(\/?)([\w-]+)/.exec(piece) ?? []
    if (!name || /^(br|img|hr|col|input|source)$/i.test(name)) continue
    if (!slash) open.push(name)
    else if (open.pop() !== name) return false
  }
  return open.length === 0
}
