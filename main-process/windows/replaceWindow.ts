import type { Messages } from '#common/shell/messages.ts'
import type { HostWindow } from '#host/main/types.ts'
import { Turns } from '#host/Turns.ts'
import type { Shell } from '../shell.ts'
import { closeWindow } from './closeWindow.ts'

const turns = new Turns()

/**
 * Opens a window in place of the one that is open under the same id. One after the other, so that of two quick wishes
 * the last one stays.
 */
export function replaceWindow(
  { windows }: Pick<Shell, 'windows'>,
  id: string,
  open: () => Promise<HostWindow<Messages>>,
): Promise<HostWindow<Messages>> {
  return turns.take(async () => {
    const window = windows.get(id)
    if (window) await closeWindow(window)
    return open()
  }, id)
}
