/*
 * One form serves three questions: opening a file, saving one and choosing a folder. Every move to
 * a folder goes through enter, which asks the service for the contents and keeps the pending
 * promise in a ref. Submitting waits for that promise, so the answer goes by the folder pressed
 * last and not by the one still on screen. For saving, the service first describes the target,
 * which leads to a refusal under the name field, to a question about replacing the file, or
 * straight to the answer.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import type { DialogService, FileQuestion, FolderContents, FolderEntry } from '#host/dialogQuestions.ts'
import type { Remote } from '#host/page/index.ts'
import { MessageDialog } from './MessageDialog.tsx'
import { NewFolder } from './NewFolder.tsx'

export interface FileDialogProps {
  question: FileQuestion
  service: Remote<DialogService>
  onDidCancel: () => void
}

/** Finds a file to open, a place to save one, or a folder. */
export function FileDialog({ question, service, onDidCancel }: FileDialogProps) {
  const { type, title, places, texts } = question
  const [folder, setFolder] = useState<FolderContents>()
  const [isUnreadable, setUnreadable] = useState(false)
  // Holds the selection too when a file is to be opened: a press on a file puts its name here, and
  // chosen is looked up from it.
  const [fileName, setFileName] = useState(question.fileName)
  const [refusal, setRefusal] = useState<string>()
  /** A file that the teacher may want to replace. */
  const [replaced, setReplaced] = useState<string>()
  const nameField = useRef<HTMLInputElement>(null)
  const list = useRef<HTMLUListElement>(null)
  /** Of the folder that was pressed last; nothing when it can't be read. */
  const reading = useRef<Promise<FolderContents | undefined>>(undefined)

  // Must keep its identity between renders, because the effect below depends on it: a new function
  // each time would lead back to question.folder after every render. The caller therefore has to
  // pass the same service object each time.
  const enter = useCallback(
    async (path: string) => {
      // A failed listing becomes undefined here, so that neither enter nor findFolder meets a
      // rejection.
      const asked = service.list(path).catch(() => undefined)
      reading.current = asked
      const contents = await asked
      // Drops the late answer of a folder pressed earlier. After a press on A and then on B,
      // reading.current holds B's promise when A's contents arrive, so they are not shown.
      if (reading.current !== asked) return
      // When the folder can't be read, the previous one stays on screen and the note appears below
      // its entries.
      if (contents) setFolder(contents)
      setUnreadable(!contents)
    },
    [service],
  )
  useEffect(() => {
    void enter(question.folder)
  }, [enter, question])
  const isShown = folder !== undefined
  useEffect(() => {
    // The name field exists only when saving, and then takes the focus. Otherwise the first entry
    // gets it once the first folder has come. As folder never goes back to undefined, isShown
    // changes just once, and later folders don't move the focus from here.
    if (nameField.current) takeStem(nameField.current)
    else if (isShown) list.current?.querySelector('button')?.focus()
  }, [isShown])

  const entries = folder?.entries ?? []
  // Looked up by name among the entries shown, so the choice lapses on entering a folder that has
  // no such file.
  const chosen = entries.find((entry) => !entry.isFolder && entry.name === fileName)
  // Used only as true or false, though it may hold the trimmed name or the chosen entry. A name of
  // nothing but spaces can't be saved.
  const canAnswer = folder !== undefined && (type === 'openFolder' || (type === 'saveFile' ? fileName.trim() : chosen))

  function handleEntryDidSelect(entry: FolderEntry): void {
    if (entry.isFolder) void enter(entry.path)
    else changeName(entry.name)
  }

  function changeName(name: string): void {
    // A refusal belongs to the name for which it was given, so a new name clears it.
    setFileName(name)
    setRefusal(undefined)
  }

  /** Whoever goes on before a folder has come means that one. */
  async function findFolder(shown: FolderContents): Promise<string> {
    // A listing that failed gives undefined, and then the folder on screen counts.
    return ((await reading.current) ?? shown).path
  }

  async function handleDidSubmit(event: React.FormEvent): Promise<void> {
    event.preventDefault()
    if (!folder || !canAnswer) return
    const path = await findFolder(folder)
    if (type === 'openFolder') return service.answer(path)
    // The chosen file belongs to the folder that was shown at the press. If another folder was
    // still on its way, path differs from folder.path, and the submission ends without an answer.
    if (type === 'openFile') return chosen && path === folder.path ? service.answer(chosen.path) : undefined
    const file = await service.describe(path, fileName)
    // Sets undefined as well, which clears an earlier refusal. A refusal goes before isThere, so
    // the question about replacing comes only for a name that the service accepts.
    setRefusal(file.refusal)
    if (file.refusal) nameField.current?.focus()
    else if (file.isThere) setReplaced(file.path)
    else await service.answer(file.path)
  }

  function handleReplaceDidEnd(): void {
    // Reached by the question's cancel button, its close button and Escape. Nothing is answered,
    // and the focus returns to the name so that another can be typed.
    setReplaced(undefined)
    nameField.current?.focus()
  }

  function handleQuestionKeyDown(event: React.KeyboardEvent): void {
    if (event.key !== 'Escape') return
    // Keeps the key from the listener on window in dialog.tsx, which would close the whole dialog
    // and not just this question.
    event.stopPropagation()
    handleReplaceDidEnd()
  }

  return (
    <form className="dialog__file" onSubmit={handleDidSubmit}>
      <header className="ov-modal-header">
        <h2>{title}</h2>
      </header>
      <div className="dialog__path">
        <button
          type="button"
          className="button button-tertiary mod-icon"
          title={texts.upwards}
          aria-label={texts.upwards}
          disabled={!folder?.parent}
          data-repeats
          onClick={() => folder?.parent && enter(folder.parent)}
        >
          <i className="p-icon-arrow-left" />
        </button>
        <span className="ov-cut" dir="ltr" title={folder?.path}>
          {folder?.path}
        </span>
        {type !== 'openFile' && folder && (
          <NewFolder
            texts={texts}
            onCreate={async (name) => service.makeFolder(await findFolder(folder), name)}
            onDidCreate={enter}
          />
        )}
      </div>
      <div className="dialog__columns">
        <ul className="dialog__places">
          {places.map((place) => (
            <li key={place.path}>
              <button
                type="button"
                className="list-item mod-slim"
                aria-current={place.path === folder?.path || undefined}
                onClick={() => enter(place.path)}
              >
                {place.name}
              </button>
            </li>
          ))}
        </ul>
        <ul ref={list} className="dialog__entries">
          {entries.map((entry) => (
            <li key={entry.path}>
              <button
                type="button"
                className="list-item mod-slim"
                aria-current={entry === chosen || undefined}
                onClick={() => handleEntryDidSelect(entry)}
                onDoubleClick={() => !entry.isFolder && type === 'openFile' && service.answer(entry.path)}
              >
                <i className={entry.isFolder ? 'p-icon-folder' : 'p-icon-file-text'} />
                <span className="ov-cut">{entry.name}</span>
              </button>
            </li>
          ))}
          {isUnreadable && (
            <li className="help-block error" ref={(note) => note?.scrollIntoView({ block: 'nearest' })}>
              {texts.unreadable}
            </li>
          )}
          {folder && !isUnreadable && entries.length === 0 && <li className="dialog__empty">{texts.empty}</li>}
        </ul>
      </div>
      {type === 'saveFile' && (
        <div className="form-row dialog__name">
          <label htmlFor="fileName">{texts.fileName}</label>
          <input
            ref={nameField}
            id="fileName"
            className="form-control"
            value={fileName}
            aria-invalid={refusal !== undefined}
            aria-describedby="refusal"
            onChange={(event) => changeName(event.target.value)}
          />
          {refusal && (
            <span id="refusal" role="alert" className="help-block error">
              {refusal}
            </span>
          )}
        </div>
      )}
      <footer className="ov-modal-actions">
        <button type="button" className="button button-secondary" onClick={onDidCancel}>
          {texts.cancel}
        </button>
        <button type="submit" className="button button-primary" disabled={!canAnswer}>
          {type === 'openFolder' ? texts.chooseFolder : type === 'saveFile' ? texts.save : texts.open}
        </button>
      </footer>
      {replaced !== undefined && (
        // biome-ignore lint/a11y/noStaticElementInteractions: hears the keys of the question inside
        <div className="dialog__over" onKeyDown={handleQuestionKeyDown}>
          <MessageDialog
            question={{
              type: 'message',
              title: texts.replaceTitle,
              message: texts.replaces,
              buttons: [texts.replace, texts.cancel],
              closeText: texts.close,
            }}
            onDidAnswer={(button) => (button === 0 ? void service.answer(replaced) : handleReplaceDidEnd())}
            onDidClose={handleReplaceDidEnd}
          />
        </div>
      )}
    </form>
  )
}

/** The user types over the name at once, and keeps its ending. */
function takeStem(field: HTMLInputElement): void {
  field.focus()
  const { value } = field
  // In Plan.ovl the last dot is at 4, so the range 0 to 4 selects Plan. Without a dot (-1), or
  // with only a leading one (0) as in .profile, the whole name is selected.
  const end = value.lastIndexOf('.')
  field.setSelectionRange(0, end > 0 ? end : value.length)
}
