import type { WhiteboardWindowService } from '#main-process/windows/whiteboard/whiteboard.ts'
import { WINDOW_ID } from '../constants/windowId.ts'
import { host } from '../host.ts'
import { logService } from '../services/LogService.ts'
import { leaveBuilder } from './EntityUtils.ts'

/** Ends the application, unless the teacher chooses to stay with the work on the whiteboard or in the builder. */
export async function quit(): Promise<void> {
  const whiteboard = host.service<WhiteboardWindowService>('whiteboard-window')
  if ((await whiteboard.mayClose()) && (await closeBuilder())) host.send('app-quit')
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
