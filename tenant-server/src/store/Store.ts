import Database from 'better-sqlite3'
import { alphabetKey } from '#foundation/locale/alphabetKey.ts'
import { fold } from '#foundation/locale/fold.ts'
import { foldCase } from '#foundation/locale/foldCase.ts'
import { nameKey } from '#foundation/locale/nameKey.ts'
import { foldLogin } from '../auth/foldLogin.ts'
import { asSchool } from '../work/workingFor.ts'
import type { Disk } from './Disk.ts'
import { INDEXES } from './indexes.ts'
import { isOutOfRoom } from './isOutOfRoom.ts'
import { migrate } from './migrate.ts'
import { readerLanguage } from './readerLanguage.ts'

class OutOfTime extends Error {}

export type Value = string | number | bigint | Buffer | null

interface StoreOptions {
  isReader?: boolean
  disk?: Disk
  bytes?: Buffer
}

/** One school's data in one SQLite file. Values reach SQL only as parameters. */
export class Store {
  private readonly database: Database.Database
  private readonly statements = new Map<string, Database.Statement>()
  private readonly notes: (() => void)[] = []
  private readUntil = Number.POSITIVE_INFINITY
  private readonly disk: Disk | undefined
  readonly file: string | undefined

  /**
   * Opens the file, or a store that lasts as long as the program when no file is named: an empty one, or one that begins
   * with the bytes of such a file. A reader is for another thread, beside the store that is open already.
   */
  constructor(file?: string, { isReader = false, disk, bytes }: StoreOptions = {}) {
    this.file = file
    this.disk = disk
    this.database = new Database(file ?? bytes ?? ':memory:', { readonly: isReader })
    this.database.function('in_time', { deterministic: false }, () => {
      if (performance.now() > this.readUntil) throw new OutOfTime()
      return 1
    })
    const define = (name: string, rule: (text: string) => string) =>
      this.database.function(name, { deterministic: true }, (text: string | null) =>
        text === null ? null : rule(text),
      )
    // Lists sort by the first, and what asks for equal names goes by the second.
    define('name_key', (name) => alphabetKey(name, readerLanguage.getStore()))
    define('plain_name', nameKey)
    if (isReader) return
    define('fold', fold)
    define('fold_case', foldCase)
    define('without_tags', (html) => html.replace(/<[^<>]*>/g, ' '))
    this.database.function('fold_login', { deterministic: true }, (login) => foldLogin(String(login)))
    this.database.pragma('journal_mode = WAL')
    // What was acknowledged survives a power cut.
    this.database.pragma('synchronous = FULL')
    // The server has another thread move the journal into the file; this is for when that doesn't come about.
    this.database.pragma('wal_autocheckpoint = 16000')
    this.database.pragma('journal_size_limit = 4000000')
    this.database.pragma('foreign_keys = ON')
    migrate(this.database)
    // Without them the school is only slower.
    for (const index of INDEXES) this.note(`CREATE INDEX IF NOT EXISTS ${index}`)
  }

  /** The first row, in the form that its columns have: the caller names it. */
  one<Row>(sql: string, ...values: Value[]): Row | undefined {
    return this.statement(sql).get(...values) as Row | undefined
  }

  all<Row>(sql: string, ...values: Value[]): Row[] {
    return this.statement(sql).all(...values) as Row[]
  }

  /** The only column of the first row. */
  value<Column>(sql: string, ...values: Value[]): Column | undefined {
    return this.statement(sql, true).get(...values) as Column | undefined
  }

  /** The only column of all rows. */
  values<Column>(sql: string, ...values: Value[]): Column[] {
    return this.statement(sql, true).all(...values) as Column[]
  }

  /** What `read` finds, or nothing once it takes longer. Its SQL asks `in_time()` at each step that may be slow. */
  readWithin<Result>(milliseconds: number, read: () => Result): Result | undefined {
    this.readUntil = performance.now() + milliseconds
    try {
      return read()
    } catch (error) {
      if (error instanceof OutOfTime) return undefined
      throw error
    } finally {
      this.readUntil = Number.POSITIVE_INFINITY
    }
  }

  /** Carries out a change and tells how many rows it touched. */
  run(sql: string, ...values: Value[]): number {
    return this.statement(sql).run(...values).changes
  }

  /** The same with the fields of a record, which the SQL names, as in "VALUES (@id, @isPublic)". */
  save(sql: string, record: object): number {
    const fields = Object.entries(record).map(([name, value]) => [name, typeof value === 'boolean' ? +value : value])
    return this.statement(sql).run(Object.fromEntries(fields)).changes
  }

  /**
   * The same for what can go without: nobody is kept from reading because the disk is full. During other changes it waits
   * for their end, as they would fail with it.
   */
  note(sql: string, ...values: Value[]): void {
    if (this.database.inTransaction) {
      this.notes.push(() => this.note(sql, ...values))
      return
    }
    try {
      asSchool(() => this.run(sql, ...values))
    } catch (error) {
      if (!isOutOfRoom(error)) throw error
    }
  }

  /** Whether the disk takes more of whoever is being worked for. */
  get hasRoom(): boolean {
    return !this.disk?.isFull()
  }

  /** How many rows have been changed since the store was opened. */
  get changes(): number {
    return this.value<number>('SELECT total_changes()')!
  }

  /** Keeps all changes of `work`, or none when it throws. */
  together<Result>(work: () => Result): Result {
    try {
      return this.database.transaction(work)()
    } finally {
      if (!this.database.inTransaction) for (const note of this.notes.splice(0)) note()
    }
  }

  /** The same data for somebody who may only read. Whoever changes any fails with what `refuse` gives. */
  forReading(refuse: () => Error): Store {
    const statement = (sql: string, isOneColumn?: boolean) => {
      const known = this.statement(sql, isOneColumn)
      if (known.readonly) return known
      throw refuse()
    }
    // What it notes while reading must reach this store, whose functions ask for it.
    const readWithin = this.readWithin.bind(this)
    return Object.assign(Object.create(this), { statement, readWithin })
  }

  close(): void {
    this.database.close()
  }

  private statement(sql: string, isOneColumn = false): Database.Statement {
    let statement = this.statements.get(sql)
    if (!statement) {
      statement = this.database.prepare(sql)
      this.statements.set(sql, statement)
    }
    // Who signs out or takes something back needs no room.
    if (!statement.readonly && !/^\s*DELETE\b/.test(sql)) this.disk?.requireRoom()
    return statement.reader ? statement.pluck(isOneColumn) : statement
  }
}
