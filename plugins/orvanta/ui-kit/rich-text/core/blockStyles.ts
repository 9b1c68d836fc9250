import type { EditorState, Selection, Transaction } from 'prosemirror-state'
import type { Css } from './css.ts'
import { currentMarks } from './inlineStyles.ts'
import { schema } from './schema.ts'
import { type Block, blocksOfSelection } from './selectedBlocks.ts'
import { cssOf } from './writeInline.ts'

/** A value in the data of the block that the selection ends in; list items and figures take after their first run. */
export function getBlockStyle({ selection: { $head } }: EditorState, key: string): string | undefined {
  const { attrs, firstChild, type } = $head.parent
  const isItem = $head.depth > 1 && $head.node(-1).type === schema.nodes.listItem
  const inherited = type === schema.nodes.figure ? ['font-size', 'color'] : isItem ? ['font-size'] : []
  return firstChild && inherited.includes(key) ? cssOf(firstChild)[key] : attrs.data?.[key]
}

export const hasBlockStyle = (state: EditorState, key: string): boolean => Boolean(getBlockStyle(state, key))

/** Gives every selected block this data in place of its own, or what the function makes of its own and its text. */
export function setBlockData(state: EditorState, data: Css | ((own: Css, text: string) => Css)): EditorState {
  return changeBlocks(state, state.selection, (tr, { node, start }) => {
    tr.setNodeAttribute(start - 1, 'data', typeof data === 'function' ? data(node.attrs.data, node.textContent) : data)
  })
}

/** Puts the text before every block of the selection, which moves along. */
export function insertAtBlockStart(state: EditorState, text: string, selection = state.selection): EditorState {
  return changeBlocks(state, selection, (tr, { node, start }) => {
    const marks = node.firstChild?.marks ?? currentMarks(state)
    tr.insert(start, schema.text(text, schema.marks.link!.removeFromSet(marks)))
  })
}

const INDENTATION = /^[ \t\u00a0\u1680\u180e\u2000-\u200a\u202f\u205f\u3000]{1,4}/

/** Takes what the pattern finds off the start of every block of the selection: by default one indent. */
export function removeAtBlockStart(state: EditorState, pattern = INDENTATION, selection = state.selection) {
  return changeBlocks(state, selection, (tr, { node, start }) => {
    const found = pattern.exec(node.textBetween(0, node.content.size, '', '\ufffc'))
    if (found?.index === 0) tr.delete(start, start + found[0].length)
  })
}

/** From the last block to the first, so that positions hold. The style chosen for typing stays. */
function changeBlocks(state: EditorState, selection: Selection, change: (tr: Transaction, block: Block) => void) {
  const { tr, doc, storedMarks } = state
  const blocks = blocksOfSelection(doc, selection).sort((one, other) => other.start - one.start)
  for (const block of blocks) change(tr, block)
  return tr.docChanged ? state.apply(tr.setStoredMarks(storedMarks)) : state
}
