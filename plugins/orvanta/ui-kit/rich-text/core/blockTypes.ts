/*
 * Reads the type of each selected block and changes it. No node stores its type by name: it is
 * worked out from the node itself and from the list or quote around it, so a change of type may
 * have to rebuild those surroundings. A selection inside one list that is to become another kind
 * of list just has its list node exchanged. Otherwise the blocks are first lifted out of what
 * holds them, then given their text node, and last wrapped anew. Each of these steps starts from
 * the state that the one before it returned, as positions shift on the way.
 */
import { autoJoin, lift, wrapIn } from 'prosemirror-commands'
import type { NodeType } from 'prosemirror-model'
import { liftListItem, wrapInList } from 'prosemirror-schema-list'
import { AllSelection, type EditorState } from 'prosemirror-state'
import { applyCommand } from './applyCommand.ts'
import { schema } from './schema.ts'
import { type Block, blocksOfSelection, select } from './selectedBlocks.ts'
import { BLOCK_TYPE, type BlockType } from './styleNames.ts'

/**
 * The order counts: a heading's level is its index here plus one, and `typeOf` goes back from
 * level to index.
 */
export const HEADINGS: BlockType[] = Object.values(BLOCK_TYPE).filter((type) => type.startsWith('header'))

const LISTS: Partial<Record<BlockType, NodeType>> = {
  [BLOCK_TYPE.UNORDERED_LIST_ITEM]: schema.nodes.bulletList,
  [BLOCK_TYPE.ORDERED_LIST_ITEM]: schema.nodes.orderedList,
}

const TEXTBLOCKS: Partial<Record<BlockType, NodeType>> = {
  [BLOCK_TYPE.CODE]: schema.nodes.codeBlock,
  [BLOCK_TYPE.ATOMIC]: schema.nodes.figure,
}

/** The type of each selected block, in order. */
export function selectedBlockTypes({ doc, selection }: EditorState): BlockType[] {
  return blocksOfSelection(doc, selection).map(typeOf)
}

/**
 * The first selected block speaks for all of them.
 */
export const getBlockType = (state: EditorState): BlockType => selectedBlockTypes(state)[0] ?? BLOCK_TYPE.UNSTYLED

/** The selected blocks get the type, or become paragraphs if the first of them has it already. */
export function toggleBlockType(state: EditorState, type: string): EditorState {
  return setBlockType(state, getBlockType(state) === type ? BLOCK_TYPE.UNSTYLED : (type as BlockType))
}

export function setBlockType(before: EditorState, type: BlockType): EditorState {
  // An `AllSelection` resolves at the document itself, and `changeType` counts two levels up from
  // a text block.
  const state = before.selection instanceof AllSelection ? select(before, 0, before.doc.content.size) : before
  const after = changeType(state, type)
  // A changed document drops the stored marks, so the style chosen for typing is set again.
  return before.storedMarks ? after.apply(after.tr.setStoredMarks(before.storedMarks)) : after
}

function changeType(state: EditorState, type: BlockType): EditorState {
  const list = LISTS[type]
  const { $from, $to } = state.selection
  // In a list, the text block's parent is the item and its grandparent the list. Both ends must
  // share that list for a mere exchange.
  const isOneList = LISTS[getBlockType(state)] && $from.sharedDepth($to.pos) >= $from.depth - 2
  if (list && isOneList) return state.apply(state.tr.setNodeMarkup($from.before(-2), list))

  // `indexOf` gives -1 for what is no heading, so level 0 leads on to the other text blocks.
  const level = HEADINGS.indexOf(type) + 1
  const textblock = level > 0 ? schema.nodes.heading! : (TEXTBLOCKS[type] ?? schema.nodes.paragraph!)
  const free = liftAll(state)
  const { tr } = free
  for (const range of free.selection.ranges) {
    // The block keeps its own data. Node types without a `level` ignore it.
    tr.setBlockType(range.$from.pos, range.$to.pos, textblock, (block) => ({ data: block.attrs.data, level }))
  }
  const plain = free.apply(tr)
  // The new list merges with a neighbouring list of the same type instead of standing beside it.
  if (list) return applyCommand(plain, autoJoin(wrapInList(list), [list.name]))
  const isQuote = type === BLOCK_TYPE.BLOCKQUOTE || type === BLOCK_TYPE.PULLQUOTE
  return isQuote ? applyCommand(plain, wrapIn(schema.nodes.blockquote!)) : plain
}

/** Takes every selected block out of its lists and quotes, however deep. */
function liftAll(state: EditorState): EditorState {
  const { doc, selection } = state
  const held = blocksOfSelection(doc, selection).find(
    (block) => LISTS[typeOf(block)] || typeOf(block) === BLOCK_TYPE.BLOCKQUOTE,
  )
  if (!held) return state
  const { tr } = state
  const command = LISTS[typeOf(held)] ? liftListItem(schema.nodes.listItem!) : lift
  // The commands act on a selection: they get one of this block, and their steps go to the real one.
  command(select(state, held.start), ({ steps }) => {
    // Both states share one document, so the steps fit, and the user's selection is mapped through
    // them instead of being replaced.
    for (const step of steps) tr.step(step)
  })
  // Each pass looks the blocks up afresh, one level at a time. A command that made no step ends
  // the recursion.
  return tr.docChanged ? liftAll(state.apply(tr)) : state
}

function typeOf({ node: { type, attrs }, around: [holder, outer] }: Block): BlockType {
  // The node's own type comes first: a heading in a list item counts as a heading.
  if (type === schema.nodes.heading) return HEADINGS[attrs.level - 1]!
  if (type === schema.nodes.codeBlock) return BLOCK_TYPE.CODE
  if (type === schema.nodes.figure) return BLOCK_TYPE.ATOMIC
  if (holder?.type === schema.nodes.blockquote) return BLOCK_TYPE.BLOCKQUOTE
  if (holder?.type !== schema.nodes.listItem) return BLOCK_TYPE.UNSTYLED
  return outer?.type === schema.nodes.orderedList ? BLOCK_TYPE.ORDERED_LIST_ITEM : BLOCK_TYPE.UNORDERED_LIST_ITEM
}
