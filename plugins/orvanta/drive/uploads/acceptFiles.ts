import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'

/** Lets files of the computer be dropped on an element while `isOpen` says so. Gives back the function that ends it. */
export function acceptFiles(element: HTMLElement, isOpen: () => boolean, onDrop: (files: File[]) => void): () => void {
  const watch = new AbortController()
  const listen = (name: 'dragover' | 'dragleave' | 'drop', handle: (transfer: DataTransfer) => void) =>
    element.addEventListener(
      name,
      (event) => {
        const transfer = event.dataTransfer
        if (!transfer?.types.includes('Files')) return
        // Else the browser leaves the page to show the file.
        event.preventDefault()
        element.toggleAttribute('data-takes-files', name === 'dragover' && isOpen())
        handle(transfer)
      },
      { signal: watch.signal },
    )
  listen('dragover', (transfer) => Object.assign(transfer, { dropEffect: isOpen() ? 'copy' : 'none' }))
  listen('dragleave', () => undefined)
  listen('drop', ({ files, items }) => {
    if (!isOpen()) return
    const isFolder = [...items]
      .filter(({ kind }) => kind === 'file')
      .map((item) => item.webkitGetAsEntry()?.isDirectory)
    if (isFolder.includes(true)) showError(lang.drive.uploader.folder)
    const taken = [...files].filter((_, at) => !isFolder[at])
    if (taken.length > 0) onDrop(taken)
  })
  return () => watch.abort()
}
