/*
 * Feeds one set of usage counters from the pages' messages and passes the same object to both
 * timers and to the quit handler. The timers are unreferenced, so waiting for them doesn't keep
 * the process alive. Quitting is held back only while something is unsaved.
 */
import { join } from 'node:path'
import { logService } from '#common/LogService.ts'
import type { Settings } from '../../settings.ts'
import type { Shell } from '../../shell.ts'
import { UsageCounters } from './UsageCounters.ts'
import { uploadCounters } from './uploadCounters.ts'

const INTERVAL = 3_600_000
const UPLOAD_INTERVAL = 14_400_000

/** Counts what the pages report, saves it every hour and before the application ends, and uploads it. */
export function registerAnalytics({ app, messages, net }: Shell, settings: Settings): void {
  const counters = new UsageCounters(join(app.info.paths.userData, 'usage', 'usage.csv'))
  messages.on('usage-entry', (_, entry) => counters.addAnalytics(entry))
  messages.on('serial-number-request', (sender) => sender.send('serial-number', settings.boardSerialNumber))
  let isSaving = false
  app.onBeforeQuit((quit) => {
    if (!counters.hasDataToPersist()) return
    quit.hold()
    // Another attempt to quit during the save is held as well, but starts no second save.
    if (isSaving) return
    isSaving = true
    logService.debug('saving analytics data')
    counters
      .persistData()
      .catch((error) => logService.error('failed to persist analytics data', error))
      .finally(() => {
        isSaving = false
        counters.clearCachedData()
        app.quit()
      })
  })
  saveEveryHour(counters)
  setInterval(() => void uploadCounters(counters, net, settings), UPLOAD_INTERVAL).unref()
}

function saveEveryHour(counters: UsageCounters): void {
  setTimeout(async () => {
    if (counters.hasDataToPersist()) {
      await counters.persistData().catch((error) => logService.error('failed to persist analytics data', error))
    }
    // Armed again only once the save has ended, so two hourly saves can't overlap.
    saveEveryHour(counters)
  }, INTERVAL).unref()
}
