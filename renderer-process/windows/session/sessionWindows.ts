import type { SessionWindowsService } from '#main-process/windows/session/sessionWindows.ts'
import { host } from '../../host.ts'

/** The windows of a class session, which main opens. */
export const sessionWindows = host.service<SessionWindowsService>('session-windows')
