// Kept for its names: nothing in the product uses this file.

import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import { debounce } from '#foundation/events/debounce.ts'
import { type FrequencyDump, HashedFrequencies } from './HashedFrequencies.ts'

const FIELDS = ['SSI']
const saveDelay = 3000

/** Keeps the counts of each day in a file of its own in the user's documents. */
export class DailyReport {
  private readonly documents: string
  private readonly saveLater = debounce(() => {
    // Nobody awaits this save, so its failure is caught here; a direct call of saveReport rejects
    // to its caller instead.
    this.saveReport().catch((error) => logService.error('DailyReport -> saveReport', error))
  }, saveDelay)

  constructor(documents: string) {
    this.documents = documents
  }

  todaysFilename(): string {
    const today = new Date()
    // Months count from 0, hence the 1: 11 January 2026 gives 1-11-2026, and 1 November gives
    // 11-1-2026.
    const name = `${today.getMonth() + 1}-${today.getDate()}-${today.getFullYear()}`
    return join(this.documents, 'OrvantaDesktop', 'reports', name)
  }

  async saveReport(): Promise<void> {
    const file = this.todaysFilename()
    await mkdir(dirname(file), { recursive: true })
    // The counts belong to the process, not to this object, so two reports would write the same
    // ones.
    await FileSystemUtils.writeJSONFile(file, HashedFrequencies.saveDump())
  }

  async loadReport(): Promise<void> {
    // Replaces what is counted in memory. When the file can't be read, the counts stay as they
    // are.
    HashedFrequencies.loadDump((await FileSystemUtils.readJSONFile<FrequencyDump>(this.todaysFilename())) ?? [])
  }

  tick(field: string): void {
    if (!FIELDS.includes(field)) throw new TypeError(`Field ${field} does not exist.`)
    HashedFrequencies.increment(field)
    this.saveLater()
  }
}
