import { logService } from '#common/LogService.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import type { WhiteboardWindowService } from '#main-process/windows/whiteboard/whiteboard.ts'
import { host } from '../host.ts'
import { desk } from '../services/desk.ts'
import { OrvantaWindow } from '../windows/orvanta/OrvantaWindow.ts'
import { WhiteboardWindow } from '../windows/whiteboard/WhiteboardWindow.ts'
import { leaveBuilder } from './EntityUtils.ts'

/** Ends the application, unless the teacher chooses to stay with the work in one of its windows. */
export async function quit(): Promise<void> {
  const whiteboard = host.service<WhiteboardWindowService>('whiteboard-window')
  const isWhiteboardLeft = (await whiteboard.mayClose()) && (await WhiteboardWindow.leaveLesson())
  if (isWhiteboardLeft && (await closeBuilder()) && (await OrvantaWindow.closeAll())) host.send('app-quit')
}

/** Before a sign-out, after which nothing could be saved any more. False when the teacher stays with one of her windows. */
export async function leaveDesk(): Promise<boolean> {
  return (await WhiteboardWindow.leaveLesson()) && (await closeBuilder()) && (await desk.leave())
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
