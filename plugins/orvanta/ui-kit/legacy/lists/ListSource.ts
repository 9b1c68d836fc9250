import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { holderOf, ObservableRecord, setHolder } from '../core/ObservableRecord.ts'

export type ListItem = ObservableRecord & { id: string }

export interface Sort {
  field: string
  dir: string
}

export interface ReadRequest {
  data: { page: number; pageSize?: number; sort?: Sort[]; preserveData?: boolean; [option: string]: unknown }
  /** For services that report a failure without a promise. */
  error: (reason?: unknown) => void
}

export interface ListReply {
  data?: (object | null | undefined)[] | null
  totalElements?: number
}

interface MergeRules {
  /** The held records stay in front. */
  keepsHeld: boolean
  /** Whether a fetched record may be shown. */
  accepts: (item: ListItem) => boolean
}

/** The records of a list, read page by page. Each id is there once; a late reply of an earlier read is dropped. */
export class ListSource {
  items: ListItem[] = []
  totalElements = 0
  page = 1
  pageSize: number | undefined
  sorting: Sort | undefined
  /** Part of every request. */
  options: object = {}
  isLoading = false
  /** The newest read brought nothing. */
  hasFailed = false
  /** Grows with every finished read. */
  reads = 0
  private latest = 0
  private readonly fetch: (request: ReadRequest) => Promise<ListReply>
  private readonly rulesOf: (request: ReadRequest) => MergeRules
  /** What the records' bindings look for methods and texts in. */
  private readonly holder: ObservableRecord | undefined

  constructor(
    fetch: (request: ReadRequest) => Promise<ListReply>,
    rulesOf: (request: ReadRequest) => MergeRules,
    holder?: ObservableRecord,
  ) {
    this.fetch = fetch
    this.rulesOf = rulesOf
    this.holder = holder
    makeAutoObservable<this, 'latest' | 'fetch' | 'rulesOf' | 'holder'>(this, {
      items: observableRef,
      options: observableRef,
      latest: false,
      fetch: false,
      rulesOf: false,
      holder: false,
    })
  }

  get totalPages(): number {
    return Math.ceil(this.totalElements / (this.pageSize || this.totalElements || 1))
  }

  /** Reads a page with the options; resolves when its records are held, or others were asked for meanwhile. */
  async read(page = this.page || 1, options: object = {}): Promise<void> {
    const number = ++this.latest
    const before = this.page
    this.page = page
    this.isLoading = true
    this.hasFailed = false
    try {
      const request = this.requestFor(page, options)
      const reply = await this.ask(request)
      if (number === this.latest) this.take(reply, this.rulesOf(request))
    } catch (error) {
      if (number === this.latest) this.fail(before)
      throw error
    } finally {
      if (number === this.latest) this.finish()
    }
  }

  /** Reads again what a growing list holds, as others may have changed it. A failure changes nothing. */
  async refresh(): Promise<void> {
    const { latest, page, pageSize } = this
    if (this.isLoading || this.hasFailed) return
    const request = this.requestFor(1, pageSize ? { pageSize: page * pageSize } : {})
    const reply = await this.ask(request).catch(() => undefined)
    if (reply && latest === this.latest) this.take(reply, this.rulesOf(request))
  }

  /** Reads again from the first page in the new order. */
  sort(sorting: Sort | Sort[]): Promise<void> {
    this.sorting = Array.isArray(sorting) ? sorting[0] : sorting
    return this.read(1)
  }

  clear(): void {
    this.latest++
    this.items = []
    this.isLoading = false
  }

  /** The record as the list holds it. */
  adopt(record: object): ListItem {
    const item = (record instanceof ObservableRecord ? record : new ObservableRecord(record)) as ListItem
    if (this.holder && !holderOf(item)) setHolder(item, this.holder, 'items')
    return item
  }

  replace(items: ListItem[]): void {
    this.totalElements += items.length - this.items.length
    this.items = items
  }

  /** Behind a removed record the others have moved up, so that the last page has to be read again for the next ones. */
  closeGap(): void {
    if (this.pageSize) this.page = Math.min(this.page, Math.floor(this.items.length / this.pageSize))
  }

  private requestFor(page: number, options: object): ReadRequest {
    const { pageSize, sorting } = this
    const data = { page, pageSize, sort: sorting ? [sorting] : undefined, ...this.options, ...options }
    return { data, error: () => {} }
  }

  private ask(request: ReadRequest): Promise<ListReply> {
    return new Promise((resolve, reject) => {
      request.error = reject
      this.fetch(request).then(resolve, reject)
    })
  }

  private take({ data, totalElements }: ListReply, { keepsHeld, accepts }: MergeRules): void {
    const held = keepsHeld ? this.items : []
    const ids = new Set(held.map(({ id }) => id))
    const added: ListItem[] = []
    for (const record of data ?? []) {
      if (!record) continue
      const item = this.adopt(record)
      if (ids.has(item.id) || !accepts(item)) continue
      ids.add(item.id)
      added.push(item)
    }
    runInAction(() => {
      this.items = [...held, ...added]
      this.totalElements = totalElements ?? this.items.length
    })
  }

  /** The page can be asked for again. */
  private fail(pageBefore: number): void {
    runInAction(() => {
      this.page = pageBefore
      this.hasFailed = true
    })
  }

  private finish(): void {
    runInAction(() => {
      this.isLoading = false
      this.reads++
    })
  }
}
