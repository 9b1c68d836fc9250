import { logService } from '#common/LogService.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import type { WhiteboardWindowService } from '#main-process/windows/whiteboard/whiteboard.ts'
import { host } from '../host.ts'
import { OrvantaWindow } from '../windows/orvanta/OrvantaWindow.ts'
import { leaveBuilder } from './EntityUtils.ts'

/** Ends the application, unless the teacher chooses to stay with the work in one of its windows. */
export async function quit(): Promise<void> {
  const whiteboard = host.service<WhiteboardWindowService>('whiteboard-window')
  const mayQuit = (await whiteboard.mayClose()) && (await OrvantaWindow.closeOrvanta()) && (await closeBuilder())
  if (mayQuit) host.send('app-quit')
}

/** As by the builder's own Exit. One that fails goes all the same and keeps its working copy. */
export async function closeBuilder(): Promise<boolean> {
  try {
    return await leaveBuilder()
  } catch (error) {
    logService.error('quit -> closeBuilder', error)
    host.windows.get(WINDOW_ID.BUILDER)?.close()
    return true
  }
}
