import type { Node } from 'prosemirror-model'
import { type EditorState, Selection } from 'prosemirror-state'
import { isMediaAddress } from '#foundation/richText/addresses.ts'
import { schema } from './schema.ts'

/** A picture in a block of its own, in place of the selection. */
export function insertMedia(state: EditorState, src: string): EditorState {
  if (!isMediaAddress(src)) return state
  return insertBlock(state, schema.nodes.figure!.create(null, schema.nodes.image!.create({ src })), 'after')
}

/** Puts a block in place of the selection. Text can always go on below it. */
export function insertBlock(state: EditorState, block: Node, caret: 'inside' | 'after'): EditorState {
  const tr = state.tr.replaceSelectionWith(block)
  let start = 0
  tr.doc.descendants((node, position) => {
    if (node.content === block.content) start = position
  })
  const end = start + block.nodeSize
  if (!tr.doc.resolve(end).nodeAfter) tr.insert(end, schema.nodes.paragraph!.create())
  return state.apply(tr.setSelection(Selection.near(tr.doc.resolve(caret === 'inside' ? start : end))))
}
