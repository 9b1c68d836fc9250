/*
 * Opens a formula window for an editor and puts the result back into its text. The toolbar, a
 * double click on a formula and the context menu lead to the same command, which locks the
 * selection before the window is made and unlocks it when the window reports that it has closed.
 * The open window is remembered per editor, so that it can be closed from outside or when the
 * editor is destroyed.
 */
import { lang } from '#foundation/locale/lang.ts'
import { selectedFormula } from '../../core/insertMath.ts'
import { schema } from '../../core/schema.ts'
import { select } from '../../core/selectedBlocks.ts'
import { EquationEditorWindow } from '../../math/EquationEditorWindow.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import { item } from '../tools/basics.ts'
import { onDoubleClick } from '../tools/onDoubleClick.ts'
import type { HtmlEditorPlugin } from '../types.ts'

/**
 * Weak keys, so an entry doesn't keep an editor in memory.
 */
const windows = new WeakMap<HtmlEditor, EquationEditorWindow>()

/** Writes a new formula, or edits the selected one, in the formula window. */
export const equationedit = {
  name: 'equationedit',
  commands: { equationEdit: { exec: equationEdit, canRun: ({ hasFocus }) => hasFocus } },
  items: { EquationEdit: item('EquationEdit', 'qt-math-formula', 'equationEdit') },
  init: (editor) => void editor.on('destroy', () => closeDialog(editor)),
  viewProps: (editor) => ({
    handleDoubleClickOn: onDoubleClick(editor, 'formula', 'equationEdit'),
  }),
  contextMenu: (editor) => {
    const onSelect = () => editor.execCommand('equationEdit')
    const label = lang.elementEditor.htmlTools.EquationEdit
    return selectedFormula(editor.state) ? [{ key: 'EquationEdit', label, onSelect }] : []
  },
} satisfies HtmlEditorPlugin

/** Closes the editor's formula window, if it has one. */
export function closeDialog(editor: HtmlEditor): void {
  windows.get(editor)?.closeDialog()
}

function equationEdit(editor: HtmlEditor): void {
  // The lock doubles as a guard: a second call while the window is open returns here, so the first
  // window isn't replaced in the map.
  if (editor.isSelectionLocked) return
  editor.lockSelection()
  const equationText = selectedFormula(editor.state)?.formula
  const window = new EquationEditorWindow({ showLatex: true, equationText })
  windows.set(editor, window)
  window.bind('onSelected', ({ equation }: { equation: string }) => {
    // An emptied formula deletes the one that was being edited; if there was none, an empty result
    // changes nothing.
    if (equation) editor.insertNode(schema.nodes.formula!.create({ formula: equation }))
    else if (equationText) editor.view.dispatch(editor.state.tr.deleteSelection())
  })
  window.bind('onClosed', () => {
    windows.delete(editor)
    // Read afresh, as the state from the opening may have been replaced by an insertion or a
    // deletion.
    const { state } = editor
    // What is typed next would take the place of a formula that stays selected.
    if (selectedFormula(state)) editor.setState(select(state, state.selection.to))
    editor.unlockSelection()
  })
  void window.render().then(() => window.showDialog())
}
