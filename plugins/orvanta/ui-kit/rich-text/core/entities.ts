import type { Node } from 'prosemirror-model'
import { AllSelection, type EditorState, type Selection, TextSelection } from 'prosemirror-state'
import type { Entity } from './EditorPlugin.ts'
import { schema } from './schema.ts'

const OWN_TYPES: Record<string, string> = { formula: 'FORMULA', image: 'IMAGE', audio: 'AUDIO' }

export const ENTITY_NODES = ['entity', ...Object.keys(OWN_TYPES)]

/** What a node is to plug-ins; text and blocks are no entities. */
export function entityOf(node: Node): Entity | undefined {
  if (node.type === schema.nodes.entity) return node.attrs as Entity
  const type = OWN_TYPES[node.type.name]
  return type ? { type, data: node.attrs } : undefined
}

/** The selected words; of a selection over several blocks, those of the first. */
export function getSelectedText(state: EditorState): string {
  const { $from, to } = withinText(state.selection)
  return state.doc.textBetween($from.pos, Math.min(to, $from.end()))
}

/**
 * Turns the selected words into an entity, without the spaces around them: a double click may select the one behind a word. An
 * entity that ends its block is followed by a space, to go on writing from.
 */
export function applyEntity(state: EditorState, entity: Entity): EditorState {
  const { $from, to } = withinText(state.selection)
  if (!$from.parent.isTextblock) return state
  const selected = getSelectedText(state)
  const text = selected.trim()
  const start = $from.pos + selected.indexOf(text)
  const end = Math.min(to, $from.end()) - (text ? selected.length - selected.trimEnd().length : 0)
  const node = schema.nodes.entity!.create({ text, ...entity }, null, $from.nodeAfter?.marks)
  return state.apply(state.tr.replaceWith(start, end, end === $from.end() ? [node, schema.text(' ')] : node))
}

/** "Select all" begins before the first block, where no words are. */
function withinText(selection: Selection): Selection {
  return selection instanceof AllSelection ? TextSelection.between(selection.$from, selection.$to) : selection
}
