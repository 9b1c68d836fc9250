import { randomUUID } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { inTurn } from '#common/files/inTurn.ts'
import type { UsageEntry } from '#common/shell/messages.ts'
import { replaceFile } from '#host/main/replaceFile.ts'
import { EVENT_TYPES_PROPS } from './EVENT_TYPES_PROPS.ts'

const { TENANT, ...countColumns } = EVENT_TYPES_PROPS
const people = [TENANT, 'userId', 'boardSerialNumber']
const columns = [...people, ...Object.values(countColumns)]

type Row = Record<string, string | number>

/** Counts events in memory, a row for each user on a board, and adds the rows to a CSV file. */
export class UsageCounters {
  private readonly filePath: string
  private rows = new Map<string, Row>()
  private runningWrites = 0

  constructor(filePath: string) {
    this.filePath = filePath
  }

  addAnalytics({ eventType, tenant = '', userId = '0', boardSerialNumber = '0' }: UsageEntry): void {
    const column = (countColumns as Record<string, string | undefined>)[eventType]
    if (!column) return
    const user = { [TENANT]: tenant, userId, boardSerialNumber }
    this.count(user, { [column]: 1 })
  }

  getFilePath(): string {
    return this.filePath
  }

  /** What is just being written counts too: it is in no file yet. */
  hasDataToPersist(): boolean {
    return this.rows.size > 0 || this.runningWrites > 0
  }

  /** What is counted meanwhile, and what can't be written, stays for the next time. */
  async persistData(): Promise<void> {
    const { rows } = this
    this.rows = new Map()
    this.runningWrites += 1
    try {
      await inTurn(this.filePath, () => this.append([...rows.values()]))
    } catch (error) {
      for (const row of rows.values()) this.count(row, row)
      throw error
    } finally {
      this.runningWrites -= 1
    }
  }

  clearCachedData(): void {
    this.rows.clear()
  }

  /** Moves the file away under a name of its own, so that an upload and new counters don't meet. */
  async moveAside(): Promise<void> {
    const aside = this.filePath.replace(/\.csv$/, `-${randomUUID()}.csv`)
    await inTurn(this.filePath, () => rename(this.filePath, aside)).catch(nothingWhenMissing)
  }

  private count(user: Row, counts: Row): void {
    const key = JSON.stringify(people.map((column) => user[column]))
    const row = this.rows.get(key) ?? Object.fromEntries(people.map((column) => [column, user[column] ?? '']))
    for (const column of Object.values(countColumns)) {
      if (counts[column]) row[column] = Number(row[column] ?? 0) + Number(counts[column])
    }
    this.rows.set(key, row)
  }

  private async append(rows: Row[]): Promise<void> {
    if (rows.length === 0) return
    await mkdir(dirname(this.filePath), { recursive: true })
    const written = await readFile(this.filePath, 'utf8').catch(nothingWhenMissing)
    const { stringify } = await import('csv-stringify/sync')
    const records = rows.map((row) => columns.map((column) => row[column] ?? 0))
    const content = (written || stringify([columns])) + stringify(records)
    await replaceFile(this.filePath, (newFile) => writeFile(newFile, content, { flush: true }))
  }
}

function nothingWhenMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT') throw error
}
