import { application, type ShellWindowManager } from './application.ts'

/** Puts a picture from this computer on the current card of the lesson in the window, when that is there. */
export function insertImage(windowId: string, filePath: string, windows: ShellWindowManager = application().windows) {
  const window = windows.get(windowId)
  if (!window) return
  windows.events.emit('local-image-insert', { filePath, windowId })
  window.focus()
}
