import type { Node, ResolvedPos } from 'prosemirror-model'
import { type EditorState, type Selection, TextSelection } from 'prosemirror-state'

/** A block of text with the position of its first character. */
export interface Block {
  node: Node
  start: number
  /** What it stands in, such as a list's item, and what that stands in. */
  around: [holder?: Node | null, outer?: Node | null]
}

/** The blocks of text from one position to another, both included. */
export function getSelectedBlocks(content: Node, from: number, to: number): Block[] {
  const blocks: Block[] = []
  if (from > to || to > content.content.size) return blocks
  // To resolve a position takes the longer, the more blocks stand before it.
  const holders = new Map<Node | null, Node | null>()
  content.nodesBetween(from, to, (node, position, holder) => {
    if (node.isTextblock) blocks.push({ node, start: position + 1, around: [holder, holders.get(holder)] })
    else holders.set(node, holder)
    return !node.isTextblock
  })
  return blocks
}

/** The blocks that a selection touches; selected cells needn't be neighbours in the text. */
export function blocksOfSelection(content: Node, { ranges }: Selection): Block[] {
  return ranges.flatMap(({ $from, $to }) => getSelectedBlocks(content, $from.pos, $to.pos))
}

/** Stretches a caret over its block; a selection stays. */
export function selectCurrentBlock(state: EditorState): EditorState {
  const { empty, $anchor } = state.selection
  return empty ? select(state, $anchor.start(), $anchor.end()) : state
}

/** Selects by offsets in the blocks that the selection's ends are in. */
export function selectByRange(state: EditorState, start = 0, end = 0): EditorState {
  const at = ($end: ResolvedPos, offset: number) => Math.min($end.start() + offset, $end.end())
  return select(state, at(state.selection.$anchor, start), at(state.selection.$head, end))
}

export function select(state: EditorState, anchor: number, head = anchor): EditorState {
  const { doc, tr } = state
  return state.apply(tr.setSelection(TextSelection.between(doc.resolve(anchor), doc.resolve(head))))
}

/**
 * Calls the modifier for each selected block with that block's part of the selection. Afterwards the same offsets are
 * selected; if the first extra argument is truthy, what the modifier left selected in the first and last block.
 */
export function callModifierForSelectedBlocks<Extra extends unknown[]>(
  state: EditorState,
  modifier: (state: EditorState, selection: Selection, ...extra: Extra) => EditorState,
  ...extra: Extra
): EditorState {
  const allBlocks = ({ doc }: EditorState) => getSelectedBlocks(doc, 0, doc.content.size)
  const { from, to, anchor, head } = state.selection
  // Positions move with each change, so a block is found again by its number.
  const parts = allBlocks(state)
    .map(({ node, start }, index) => ({ index, size: node.content.size, from: from - start, to: to - start }))
    .filter((part) => part.from <= part.size && part.to >= 0)
  if (parts.length === 0) return state
  const positionIn = (current: EditorState, index: number, offset: number) => {
    const { node, start } = allBlocks(current)[index] ?? allBlocks(current).at(-1)!
    return start + Math.max(0, Math.min(offset, node.content.size))
  }
  let next = state
  for (const part of parts) {
    next = select(next, positionIn(next, part.index, part.from), positionIn(next, part.index, part.to))
    next = modifier(next, next.selection, ...extra)
    if (extra[0]) Object.assign(part, { from: next.selection.$from.parentOffset, to: next.selection.$to.parentOffset })
  }
  const first = positionIn(next, parts[0]!.index, parts[0]!.from)
  const last = positionIn(next, parts.at(-1)!.index, parts.at(-1)!.to)
  return anchor > head ? select(next, last, first) : select(next, first, last)
}
