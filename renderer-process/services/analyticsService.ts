import { logService } from '#common/LogService.ts'
import type { EventType } from '../constants/EVENT_TYPES.ts'
import { host } from '../host.ts'
import { userService } from './userService.ts'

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
  getBoardSerialNumber(): Promise<string> {
    hasAskedForBoard = true
    return new Promise((resolve, reject) => {
      const receive = (serialNumber: string) => {
        host.off('serial-number', receive)
        boardSerialNumber = serialNumber
        resolve(serialNumber)
      }
      host.on('serial-number', receive)
      try {
        host.send('serial-number-request')
      } catch (error) {
        host.off('serial-number', receive)
        const text = 'error getting board serial number during event capture'
        logService.error(text, error)
        reject(new Error(`${text} ${error}`, { cause: error }))
      }
    })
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
