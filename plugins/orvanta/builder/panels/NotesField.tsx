/*
 * Draws the rich text field for notes and, once the field prompts with a view, keeps that view in
 * state and shows it in a dialog until closed. `editor` and `onPrompt` follow the spread, so a
 * caller can't override them.
 */
import { type Ref, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { PanelDialog } from '#ui-kit/legacy/windows/PanelDialog.tsx'
import { RichTextField, type RichTextFieldProps } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'

/** The teacher's notes. A window over the page chooses their pictures. */
export function NotesField(props: RichTextFieldProps & { ref?: Ref<RichTextField> }) {
  const [picker, setPicker] = useState<LegacyView>()
  const title = lang.elementEditor.htmlTools.AddResource
  return (
    <>
      <RichTextField {...props} editor="notes" onPrompt={setPicker} />
      {picker && <PanelDialog title={title} panel={picker} onClose={() => setPicker(undefined)} />}
    </>
  )
}
