import type { LegacyView } from '../../../legacy/core/LegacyView.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin, SourceComponent } from '../types.ts'

/** Inserts a picture or a sound from the resource picker. */
export const addresource: HtmlEditorPlugin = {
  name: 'addresource',
}

/** Shows the picker through the screen that owns the editor, and inserts what is chosen in it. */
export function promptPicker(editor: HtmlEditor, source: SourceComponent, picker: LegacyView): void {
  picker.bind(picker.EVENTS.RESOURCE_SELECT!, ({ htmlValue }: { htmlValue: string }) => {
    editor.insertHtml(htmlValue)
    editor.unlockSelection()
  })
  promptThrough(source, picker)
}

/** The panels that a panel opens, at any depth, go the same way. */
function promptThrough(source: SourceComponent, panel: LegacyView): void {
  Object.assign(panel, { prompt: (next: LegacyView) => promptThrough(source, next) })
  source.prompt(panel)
}
