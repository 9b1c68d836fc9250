/*
 * Turns a drop of files into one call with the files and the folder under the pointer. The three
 * drag events share `listen`, which ignores drags without files, moves the mark and then runs the
 * event's own step. As `marked` is shared too, at most one row is marked.
 */
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'

interface Goal<Folder> {
  folder: Folder
  row: Element
}

/** Lets files of the computer be dropped on what `goalAt` finds inside an element. Gives back the function that ends it. */
export function acceptFiles<Folder>(
  element: HTMLElement,
  goalAt: (target: Element) => Goal<Folder> | undefined,
  onDrop: (files: File[], folder: Folder) => void,
): () => void {
  const watch = new AbortController()
  let marked: Element | undefined
  const listen = (name: 'dragover' | 'dragleave' | 'drop', handle: (transfer: DataTransfer, folder?: Folder) => void) =>
    element.addEventListener(
      name,
      (event) => {
        const transfer = event.dataTransfer
        if (!transfer?.types.includes('Files')) return
        // Else the browser leaves the page to show the file.
        event.preventDefault()
        const goal = goalAt(event.target as Element)
        marked?.removeAttribute('data-takes-files')
        marked = name === 'dragover' ? goal?.row : undefined
        marked?.setAttribute('data-takes-files', '')
        handle(transfer, goal?.folder)
      },
      { signal: watch.signal },
    )
  listen('dragover', (transfer, folder) => Object.assign(transfer, { dropEffect: folder ? 'copy' : 'none' }))
  listen('dragleave', () => undefined)
  listen('drop', ({ files, items }, folder) => {
    if (!folder) return
    // Matched with `files` by position: for a folder and then a file this is [true, false], so
    // only the second is handed on.
    const isFolder = [...items]
      .filter(({ kind }) => kind === 'file')
      .map((item) => item.webkitGetAsEntry()?.isDirectory)
    if (isFolder.includes(true)) showError(lang.drive.uploader.folder)
    const taken = [...files].filter((_, at) => !isFolder[at])
    if (taken.length > 0) onDrop(taken, folder)
  })
  // The one signal takes off all three listeners.
  return () => watch.abort()
}
