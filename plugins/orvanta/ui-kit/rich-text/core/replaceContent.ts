import { diffIndices } from 'node-diff3'
import { closeHistory } from 'prosemirror-history'
import type { Node } from 'prosemirror-model'
import { type EditorState, Selection } from 'prosemirror-state'

/** Scripts without spaces come letter by letter. */
const WORDS = /\s*(?:\p{Lo}|[\p{L}\p{M}\p{N}]+|\S)|\s+/gu

/** A word, a picture, or the beginning or end of a block. */
interface Piece {
  key: string
  size: number
}

/**
 * Takes other content as one step that can be undone. The caret stays by its words, whatever has changed around them, and
 * behind the space that was typed last: HTML has none at the end of a line and only one between words, and the next word
 * would stick to its neighbour.
 */
export function replaceContent(state: EditorState, content: Node): EditorState {
  const tr = closeHistory(state.tr)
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
    tr.replaceWith(start, start + sizeOf(old!), given!)
    if (caret > 0 && caret < sizeOf(old!))
      tr.setSelection(Selection.near(tr.doc.resolve(start + movePlace(caret, old!, given!))))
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
function movePlace(place: number, blocks: readonly Node[], changed: readonly Node[]): number {
  const [before, after] = [blocks, changed].map((nodes) => nodes.flatMap(toPieces))
  const keysOf = (pieces: Piece[]) => pieces.map(({ key }) => key)
  let shift = 0
  for (const { buffer1, buffer2 } of diffIndices(keysOf(before!), keysOf(after!))) {
    const [from, to] = [sizeOf(before!.slice(0, buffer1[0])), sizeOf(before!.slice(0, buffer1[0] + buffer1[1]))]
    if (place <= from) break
    const start = sizeOf(after!.slice(0, buffer2[0]))
    const end = start + sizeOf(after!.slice(buffer2[0], buffer2[0] + buffer2[1]))
    const signs = toSigns(before!.slice(buffer1[0], buffer1[0] + buffer1[1])).slice(0, place - from)
    const given = toSigns(after!.slice(buffer2[0], buffer2[0] + buffer2[1]))
    if (place < to && signs.every((sign, at) => sign === given[at])) return start + signs.length
    if (place <= to) return Math.max(start, end - (to - place))
    shift = end - to
  }
  return place + shift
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
