/*
 * Offers a dialog that adds, changes or removes a link at the selection. The link's range and
 * address are looked up when the dialog opens, to fill in the fields; applying or removing hands
 * the editor's current state to setLink, which looks up the range again.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../../../elements/buttons/Button.tsx'
import { EditorDialog, Field } from '../EditorDialog.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin } from '../types.ts'
import { item } from './basics.ts'
import { findLink, readAddress, setLink } from './editLink.ts'

export const link: HtmlEditorPlugin = {
  name: 'link',
  commands: {
    link: {
      exec: (editor) => editor.frame.showOverlay(<LinkDialog editor={editor} />),
      // A caret that only touches a link also counts, because findLink looks at both sides of it.
      isOn: (state) => findLink(state).href !== undefined,
    },
  },
  items: { Link: item('Link', 'chain', 'link') },
}

function LinkDialog({ editor }: { editor: HtmlEditor }) {
  // Kept from the opening, so the choice of fields doesn't change while the user types.
  const [found] = useState(() => findLink(editor.state))
  const [typed, setTyped] = useState(found.href ?? '')
  const [text, setText] = useState('')
  const [isRefused, setRefused] = useState(false)
  const texts = lang.elementEditor.html.link

  const handleApply = () => {
    const href = readAddress(typed)
    // The text matters only when there are no words to link; if it is blank, the address as typed
    // becomes the visible text.
    if (href) editor.setState(setLink(editor.state, href, text.trim() || typed.trim()))
    setRefused(!href)
    // Tells the dialog whether the address was accepted; a refused one leaves the document
    // unchanged and shows the message.
    return Boolean(href)
  }
  // This button isn't the dialog's apply button, so it closes the overlay itself.
  const handleRemove = () => {
    editor.setState(setLink(editor.state, undefined))
    editor.frame.closeOverlay()
  }
  return (
    <EditorDialog
      editor={editor}
      title={lang.elementEditor.htmlTools.Link}
      extraButton={
        found.href && <Button buttonType={3} wrapperCls="caution" text={texts.remove} action={handleRemove} />
      }
      onApply={handleApply}
    >
      <Field label={texts.address}>
        <input
          className="form-control"
          type="url"
          dir="ltr"
          value={typed}
          aria-invalid={isRefused}
          onChange={({ target }) => setTyped(target.value)}
        />
      </Field>
      {isRefused && (
        <p className="help-block error p-icon-exclamation" role="alert">
          {texts.invalid}
        </p>
      )}
      {found.from === found.to && (
        <Field label={texts.text}>
          <input className="form-control" value={text} onChange={({ target }) => setText(target.value)} />
        </Field>
      )}
    </EditorDialog>
  )
}
