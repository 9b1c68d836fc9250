import { select } from '../../core/selectedBlocks.ts'
import type { HtmlEditorPlugin } from '../types.ts'

const COMMANDS: unknown[] = ['bold', 'italic', 'underline', 'justifyleft', 'justifycenter', 'justifyright']

/** With nothing selected, emphasis and alignment act on the whole text, and the caret stays where it was. */
export const formatAll: HtmlEditorPlugin = {
  name: 'formatAll',
  init(editor) {
    let caret: number | undefined
    editor.on('beforeCommandExec', ({ data: command }) => {
      const { selection, doc } = editor.state
      if (!COMMANDS.includes(command) || !selection.empty) return
      const all = select(editor.state, 0, doc.content.size)
      // In an empty text the style is for what is typed next.
      if (all.selection.empty) return
      caret = selection.head
      editor.setState(all)
    })
    editor.on('afterCommandExec', () => {
      if (caret !== undefined) editor.setState(select(editor.state, caret))
      caret = undefined
    })
  },
}
