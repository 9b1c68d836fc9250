import { diffIndices, type IDiffIndicesResult } from 'node-diff3'
import { closeHistory } from 'prosemirror-history'
import type { Node } from 'prosemirror-model'
import { type EditorState, Selection } from 'prosemirror-state'
import { Transform } from 'prosemirror-transform'
import { MOST_COMPARED } from '#foundation/richText/joinText.ts'

/** Scripts without spaces come letter by letter. */
const WORDS = /\s*(?:\p{Lo}|[\p{L}\p{M}\p{N}]+|\S)|\s+/gu

/** A word, a picture, or the beginning or end of a block. */
interface Piece {
  key: string
  size: number
}

/** Pieces that were changed, with their places among the blocks. */
interface Change {
  old: Piece[]
  given: Piece[]
  from: number
  to: number
  start: number
  end: number
}

interface Options {
  /** An undo then takes back only what was typed here. */
  isOfOthers?: boolean
}

/**
 * Takes other content as one step that can be undone. The caret stays by its words, whatever has changed around them, and
 * behind the space that was typed last: HTML has none at the end of a line and only one between words, and the next word
 * would stick to its neighbour.
 */
export function replaceContent(state: EditorState, content: Node, { isOfOthers = false }: Options = {}): EditorState {
  const tr = closeHistory(state.tr).setMeta('addToHistory', !isOfOthers)
  const space = isBehindSpace(state.selection) ? ' ' : ''
  const spaces = state.selection.$head.nodeAfter ? countSpaces(state.selection) : Infinity
  if (space) tr.delete(tr.selection.head - 1, tr.selection.head)
  const { doc, selection } = tr
  const neighbour = signBefore(selection)
  const [first, behind] = countSame(doc, content)
  const [old, given] = [doc, content].map(({ children }) => children.slice(first, children.length - behind))
  if (old!.length + given!.length > 0) {
    const start = sizeOf(doc.children.slice(0, first))
    const caret = selection.head - start
    const isWithin = caret > 0 && caret < sizeOf(old!)
    const changes = isOfOthers || isWithin ? listChanges(old!, given!) : []
    const steps = isOfOthers ? replaceWords(doc, content, start, changes) : undefined
    if (steps) for (const step of steps) tr.step(step)
    else tr.replaceWith(start, start + sizeOf(old!), given!)
    if (isWithin) tr.setSelection(Selection.near(tr.doc.resolve(start + movePlace(caret, changes))))
  }
  if (!space || signBefore(tr.selection) !== neighbour) return state.apply(tr)
  if (countSpaces(tr.selection) < spaces) tr.insertText(space)
  else tr.setSelection(Selection.near(tr.doc.resolve(tr.selection.head + 1)))
  return state.apply(tr)
}

/** The next word is to be typed there. */
function isBehindSpace({ $head, empty }: Selection): boolean {
  const { nodeBefore, nodeAfter } = $head
  return empty && Boolean(nodeBefore?.text?.endsWith(' ')) && (!nodeAfter || /^\s/.test(nodeAfter.text ?? ''))
}

/** The letter or picture that the caret stands behind. */
const signBefore = ({ $head: { nodeBefore } }: Selection) => nodeBefore?.text?.at(-1) ?? nodeBefore?.type.name

/** Those on both sides of the caret. */
function countSpaces({ $head: { nodeBefore, nodeAfter } }: Selection): number {
  const [before, behind] = [nodeBefore?.text ?? '', nodeAfter?.text ?? '']
  return before.length - before.trimEnd().length + behind.length - behind.trimStart().length
}

/** How many blocks are the same from the start, and how many of the others from the end. */
function countSame(one: Node, other: Node): [head: number, tail: number] {
  const least = Math.min(one.childCount, other.childCount)
  let [head, tail] = [0, 0]
  while (head < least && one.child(head).eq(other.child(head))) head++
  while (tail < least - head && one.child(one.childCount - 1 - tail).eq(other.child(other.childCount - 1 - tail)))
    tail++
  return [head, tail]
}

/**
 * Where a place in some blocks is after their change. Within changed words it stays behind what stood before it, if that is
 * as it was, and otherwise keeps its distance from their end.
 */
function movePlace(place: number, changes: readonly Change[]): number {
  let shift = 0
  for (const { old, given, from, to, start, end } of changes) {
    if (place <= from) break
    const signs = toSigns(old).slice(0, place - from)
    const givenSigns = toSigns(given)
    if (place < to && signs.every((sign, at) => sign === givenSigns[at])) return start + signs.length
    if (place <= to) return Math.max(start, end - (to - place))
    shift = end - to
  }
  return place + shift
}

function listChanges(blocks: readonly Node[], changed: readonly Node[]): Change[] {
  const [before, after] = [blocks.flatMap(toPieces), changed.flatMap(toPieces)]
  const keysOf = (pieces: Piece[]) => pieces.map(({ key }) => key)
  return compare(keysOf(before), keysOf(after)).map(({ buffer1: [at, count], buffer2: [givenAt, givenCount] }) => {
    const [old, given] = [before.slice(at, at + count), after.slice(givenAt, givenAt + givenCount)]
    const [from, start] = [sizeOf(before.slice(0, at)), sizeOf(after.slice(0, givenAt))]
    return { old, given, from, to: from + sizeOf(old), start, end: start + sizeOf(given) }
  })
}

/** What differs, word by word. In a very long text it is all from the first change to the last. */
function compare(old: string[], given: string[]): Pick<IDiffIndicesResult<string>, 'buffer1' | 'buffer2'>[] {
  if (Math.max(old.length, given.length) <= MOST_COMPARED) return diffIndices(old, given)
  const least = Math.min(old.length, given.length)
  let [head, tail] = [0, 0]
  while (head < least && old[head] === given[head]) head++
  while (tail < least - head && old.at(-1 - tail) === given.at(-1 - tail)) tail++
  return [{ buffer1: [head, old.length - head - tail], buffer2: [head, given.length - head - tail] }]
}

/** Leaves the words around the changed ones in their place, as an undo goes by that. Nothing if more than words differs. */
function replaceWords(doc: Node, content: Node, blocks: number, changes: readonly Change[]) {
  const words = new Transform(doc)
  for (const { from, to, start, end } of changes.toReversed())
    words.replace(blocks + from, blocks + to, content.slice(blocks + start, blocks + end))
  return words.doc.eq(content) ? words.steps : undefined
}

/** One for each place. */
function toSigns(pieces: readonly Piece[]): string[] {
  return pieces.flatMap(({ key, size }) => (key.length === size ? key.split('') : Array<string>(size).fill(key)))
}

function toPieces(node: Node): Piece[] {
  const { name } = node.type
  if (node.isText) return node.text!.match(WORDS)!.map((key) => ({ key, size: key.length }))
  if (node.isLeaf) return [{ key: `${name} ${JSON.stringify(node.attrs)}`, size: node.nodeSize }]
  return [{ key: `<${name}>`, size: 1 }, ...node.children.flatMap(toPieces), { key: `</${name}>`, size: 1 }]
}

const sizeOf = (pieces: readonly (Piece | Node)[]) =>
  pieces.reduce((sum, piece) => sum + ('size' in piece ? piece.size : piece.nodeSize), 0)
