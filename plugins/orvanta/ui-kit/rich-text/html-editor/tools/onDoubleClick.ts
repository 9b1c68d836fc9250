import { NodeSelection } from 'prosemirror-state'
import type { EditorProps } from 'prosemirror-view'
import type { HtmlEditor } from '../HtmlEditor.ts'

/** A double click on a node of that type selects it and runs the command. */
export function onDoubleClick(editor: HtmlEditor, type: string, command: string): EditorProps['handleDoubleClickOn'] {
  return (view, _, node, position) => {
    if (node.type.name !== type || editor.readOnly) return false
    view.focus()
    view.dispatch(view.state.tr.setSelection(NodeSelection.create(view.state.doc, position)))
    return editor.execCommand(command)
  }
}
