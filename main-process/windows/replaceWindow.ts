import type { HostWindow } from '#host/main/types.ts'
import type { Messages } from '#renderer-process/constants/messages.ts'
import type { Shell } from '../shell.ts'
import { closeWindow } from './closeWindow.ts'

const lastOpened = new Map<string, Promise<unknown>>()

/**
 * Opens a window in place of the one that is open under the same id. One after the other, so that of two quick wishes
 * the last one stays.
 */
export function replaceWindow(
  { windows }: Pick<Shell, 'windows'>,
  id: string,
  open: () => Promise<HostWindow<Messages>>,
): Promise<HostWindow<Messages>> {
  const opened = (lastOpened.get(id) ?? Promise.resolve()).then(async () => {
    const window = windows.get(id)
    if (window) await closeWindow(window)
    return open()
  })
  lastOpened.set(
    id,
    opened.catch(() => {}),
  )
  return opened
}
