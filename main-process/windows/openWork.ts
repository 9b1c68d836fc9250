import type { HostWindow } from '#host/main/types.ts'
import type { Messages } from '#renderer-process/constants/messages.ts'
import { WINDOW_ID } from '#renderer-process/constants/windowId.ts'
import { logService } from '#renderer-process/services/LogService.ts'
import type { Shell } from '../shell.ts'

/** A page that hangs must not keep the application from ending. */
const PATIENCE = 4000

/** Resolves when the page's working copy holds all that it shows. Builder and whiteboard pages bring `writeWork`. */
export async function writeWork({ page }: HostWindow<Messages>): Promise<void> {
  const late = new Promise<void>((resolve) => setTimeout(resolve, PATIENCE).unref())
  const written = page
    .evaluate<void>('globalThis.writeWork?.()')
    .catch((error) => logService.warn(`openWork -> ${page.windowId}`, error))
  await Promise.race([written, late])
}

/** However the application is ended, by its menu or by a logout, the pages first write the last second of work. */
export function registerOpenWork({ app, windows }: Pick<Shell, 'app' | 'windows'>): void {
  let state: 'open' | 'writing' | 'written' = 'open'
  app.onBeforeQuit((quit) => {
    const editing = [WINDOW_ID.BUILDER, WINDOW_ID.WHITEBOARD].flatMap((id) => windows.get(id) ?? [])
    if (state === 'written' || (state === 'open' && editing.length === 0)) return
    quit.hold()
    if (state === 'writing') return
    state = 'writing'
    void Promise.all(editing.map(writeWork)).then(() => {
      state = 'written'
      windows.get(WINDOW_ID.WHITEBOARD)?.close()
      app.quit()
    })
  })
}
