import { logService } from '#common/LogService.ts'
import type { BoardService } from '#main-process/services/analytics/analyticsService.ts'
import type { EventType } from '../constants/EVENT_TYPES.ts'
import { host } from '../host.ts'
import { userService } from './userService.ts'

const board = host.service<BoardService>('board')
let boardSerialNumber = '0'
let hasAskedForBoard = false

/** Counts the use of features. Whoever records an event never hears of a failure. */
export const analyticsService = {
  capture(eventType: EventType): void {
    // A failure is in the log already.
    if (!hasAskedForBoard) analyticsService.getBoardSerialNumber().catch(() => {})
    record(eventType).catch((error) => logService.error('error in event capture', eventType, error))
  },

  /** Asks main, which knows the board's driver. The answer stays in use for the entries that follow. */
  async getBoardSerialNumber(): Promise<string> {
    hasAskedForBoard = true
    try {
      boardSerialNumber = await board.getSerialNumber()
      return boardSerialNumber
    } catch (error) {
      const text = 'error getting board serial number during event capture'
      logService.error(text, error)
      throw new Error(`${text} ${error}`, { cause: error })
    }
  },
}

async function record(eventType: EventType): Promise<void> {
  const nobody = { id: '0', tenant: undefined }
  try {
    const { id, tenant } = userService.isLoggedIn ? await userService.getUser() : nobody
    host.send('usage-entry', { eventType, userId: id, boardSerialNumber, tenant })
  } catch {
    host.send('usage-entry', { eventType, userId: '0', boardSerialNumber: '0' })
  }
}
