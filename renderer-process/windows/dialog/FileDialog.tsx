import { useCallback, useEffect, useState } from 'react'
import type { DialogService, FileQuestion, FolderContents, FolderEntry } from '#host/dialogQuestions.ts'
import type { Remote } from '#host/page/index.ts'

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
  const [fileName, setFileName] = useState(question.fileName)

  const enter = useCallback(
    async (path: string) => {
      try {
        setFolder(await service.list(path))
        setUnreadable(false)
      } catch {
        setUnreadable(true)
      }
    },
    [service],
  )
  useEffect(() => {
    void enter(question.folder)
  }, [enter, question])

  const entries = folder?.entries ?? []
  const chosen = entries.find((entry) => !entry.isFolder && entry.name === fileName)
  const canAnswer = folder !== undefined && (type === 'openFolder' || (type === 'saveFile' ? fileName.trim() : chosen))

  function handleEntryDidSelect(entry: FolderEntry): void {
    if (entry.isFolder) void enter(entry.path)
    else setFileName(entry.name)
  }

  function handleDidSubmit(event: React.FormEvent): void {
    event.preventDefault()
    if (!folder || !canAnswer) return
    const separator = folder.path.includes('\\') ? '\\' : '/'
    const file = `${folder.path.replace(/[\\/]$/, '')}${separator}${fileName.trim()}`
    void service.answer(type === 'openFolder' ? folder.path : file)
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
          onClick={() => folder?.parent && enter(folder.parent)}
        >
          <i className="p-icon-arrow-left" />
        </button>
        <span className="ov-cut" dir="ltr" title={folder?.path}>
          {folder?.path}
        </span>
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
        <ul className="dialog__entries">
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
          {isUnreadable && <li className="help-block error">{texts.unreadable}</li>}
          {folder && !isUnreadable && entries.length === 0 && <li className="dialog__empty">{texts.empty}</li>}
        </ul>
      </div>
      {type === 'saveFile' && (
        <div className="form-row dialog__name">
          <label htmlFor="fileName">{texts.fileName}</label>
          <input
            id="fileName"
            className="form-control"
            value={fileName}
            onChange={(event) => setFileName(event.target.value)}
          />
          {chosen && <span className="help-block">{texts.replaces}</span>}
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
    </form>
  )
}
