/*
 * Swaps a button for a text field in which a new folder gets its name. The state called name
 * decides which of the two stands there: undefined means the button, and a string, even an empty
 * one, the field. The caller's onCreate makes the folder; a refusal leaves the field open with the
 * reason beside it, while success brings the button back and hands the path to onDidCreate.
 */
import { useState } from 'react'
import type { DialogTexts, NewFile } from '#host/dialogQuestions.ts'

export interface NewFolderProps {
  texts: DialogTexts
  onCreate: (name: string) => Promise<NewFile>
  onDidCreate: (path: string) => unknown
}

/** A button that becomes a field for the folder's name. */
export function NewFolder({ texts, onCreate, onDidCreate }: NewFolderProps) {
  const [name, setName] = useState<string>()
  const [refusal, setRefusal] = useState<string>()

  // Opens the field with an empty string, follows the typing, and puts the field away when called
  // with nothing. An old refusal goes in each case.
  function change(value?: string): void {
    setName(value)
    setRefusal(undefined)
  }

  async function create(): Promise<void> {
    // Enter comes here even when the name is blank, as the disabled button stops only presses on
    // itself.
    if (!name?.trim()) return
    const folder = await onCreate(name)
    if (folder.refusal) return setRefusal(folder.refusal)
    change()
    onDidCreate(folder.path)
  }

  function handleKeyDown(event: React.KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== 'Escape') return
    // The dialog's own answer and its end are for the keys outside this field.
    event.preventDefault()
    // Keeps Escape from the listener on window that closes the dialog, while preventDefault above
    // keeps Enter from submitting the form around this field.
    event.stopPropagation()
    if (event.key === 'Enter') void create()
    else change()
  }

  if (name === undefined) {
    return (
      <button type="button" className="button button-tertiary dialog__new-folder" onClick={() => change('')}>
        <i className="p-icon-plus" />
        {texts.newFolder}
      </button>
    )
  }
  return (
    <span className="dialog__new-folder">
      <input
        // biome-ignore lint/a11y/noAutofocus: it stands in place of the button that was just pressed
        autoFocus
        className="form-control"
        aria-label={texts.newFolder}
        placeholder={texts.newFolder}
        value={name}
        onChange={(event) => change(event.target.value)}
        onKeyDown={handleKeyDown}
      />
      <button type="button" className="button button-secondary" disabled={!name.trim()} onClick={create}>
        {texts.ok}
      </button>
      {refusal && (
        <span role="alert" className="help-block error">
          {refusal}
        </span>
      )}
    </span>
  )
}
