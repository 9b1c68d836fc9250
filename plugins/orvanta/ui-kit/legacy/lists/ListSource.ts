import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ObservableRecord } from '../core/ObservableRecord.ts'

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

export interface MergeRules {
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
  /** Grows with every finished read. */
  reads = 0
  private latest = 0
  private readonly fetch: (request: ReadRequest) => Promise<ListReply>
  private readonly rulesOf: (request: ReadRequest) => MergeRules

  constructor(fetch: (request: ReadRequest) => Promise<ListReply>, rulesOf: (request: ReadRequest) => MergeRules) {
    this.fetch = fetch
    this.rulesOf = rulesOf
    makeAutoObservable<this, 'latest' | 'fetch' | 'rulesOf'>(this, {
      items: observableRef,
      options: observableRef,
      latest: false,
      fetch: false,
      rulesOf: false,
    })
  }

  get totalPages(): number {
    return Math.ceil(this.totalElements / (this.pageSize || this.totalElements || 1))
  }

  /** Reads a page with the options; resolves when its records are held, or others were asked for meanwhile. */
  async read(page = this.page, options: object = {}): Promise<void> {
    const number = ++this.latest
    this.page = page
    this.isLoading = true
    try {
      const request = this.requestFor(page, options)
      const reply = await this.ask(request)
      if (number === this.latest) this.take(reply, this.rulesOf(request))
    } finally {
      if (number === this.latest) this.finish()
    }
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

  replace(items: ListItem[]): void {
    this.totalElements += items.length - this.items.length
    this.items = items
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
      const item = toItem(record)
      if (ids.has(item.id) || !accepts(item)) continue
      ids.add(item.id)
      added.push(item)
    }
    runInAction(() => {
      this.items = [...held, ...added]
      this.totalElements = totalElements ?? this.items.length
    })
  }

  private finish(): void {
    runInAction(() => {
      this.isLoading = false
      this.reads++
    })
  }
}

export const toItem = (record: object) =>
  (record instanceof ObservableRecord ? record : new ObservableRecord(record)) as ListItem
