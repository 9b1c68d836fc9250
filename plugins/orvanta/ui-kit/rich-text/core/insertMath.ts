import { type EditorState, NodeSelection, Selection, TextSelection } from 'prosemirror-state'
import { currentMarks } from './inlineStyles.ts'
import { schema } from './schema.ts'

/**
 * Replaces the formula at `entityKey`, or the selected one; otherwise inserts a new one at the selection's anchor.
 * An empty formula is none. Writing goes on behind it.
 */
export function insertMath(state: EditorState, formula: string, entityKey = selectedFormula(state)?.entityKey) {
  const { tr, doc, selection } = state
  let caret = tr.selection.head
  if (entityKey !== undefined && doc.nodeAt(entityKey)?.type === schema.nodes.formula) {
    if (formula) tr.setNodeAttribute(entityKey, 'formula', formula)
    else tr.delete(entityKey, entityKey + 1)
    caret = entityKey + (formula ? 1 : 0)
  } else if (formula) {
    const { $anchor, $head } = TextSelection.between(selection.$anchor, selection.$head)
    const marks = schema.marks.link!.removeFromSet(currentMarks(state))
    tr.insert($head.end(), schema.text(' ', marks))
    const at = tr.mapping.map($anchor.pos, -1)
    tr.insert(at, schema.nodes.formula!.create({ formula }, null, marks))
    caret = at + 1
    // Behind the space, where nothing else follows.
    if (caret + 1 === tr.doc.resolve(caret).end()) caret++
  }
  return state.apply(tr.setSelection(Selection.near(tr.doc.resolve(caret))))
}

/** The formula that was clicked, or reached with the arrow keys. */
export function selectedFormula({ selection }: EditorState): { formula: string; entityKey: number } | undefined {
  const isFormula = selection instanceof NodeSelection && selection.node.type === schema.nodes.formula
  return isFormula ? { formula: selection.node.attrs.formula, entityKey: selection.from } : undefined
}
