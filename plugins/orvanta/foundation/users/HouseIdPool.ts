import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { FetchClient } from '../rest/FetchClient.ts'
import { RestClient } from '../rest/RestClient.ts'
import { assertHouseId, generateHouseId, generateHouseList, validateHouseId } from './houseIds.ts'

const BATCH = 20

/** Ids for records that the back-end hasn't seen yet. A pool refills itself a batch at a time. */
export class IdPool {
  readonly generateHouseId = generateHouseId
  readonly generateHouseList = generateHouseList
  readonly validateHouseId = validateHouseId
  readonly assertHouseId = assertHouseId
  private readonly ids: string[] = []
  private readonly ask: (size: number) => Promise<string[]>

  constructor(ask: (size: number) => Promise<string[]>) {
    this.ask = ask
  }

  /** That many ids; at most what the pool holds and one batch more. */
  async get(count: number): Promise<string[]> {
    if (this.ids.length < count) {
      this.ids.push(...(DesktopBridge.isDesktopApp() ? generateHouseList(BATCH) : await this.ask(BATCH)))
    }
    return this.ids.splice(0, count)
  }

  async next(): Promise<string> {
    const [id] = await this.get(1)
    if (!id) throw new Error('The back-end gave no ids')
    return id
  }

  /** Gives the record an id if it has none. */
  async addMissingId<T extends { id?: string | null }>(record: T): Promise<T & { id: string }> {
    return Object.assign(record, { id: record.id || (await this.next()) })
  }

  addMissingIds<T extends { id?: string | null }>(records: T[]): Promise<(T & { id: string })[]> {
    return Promise.all(records.map((record) => this.addMissingId(record)))
  }
}

export const HouseIdPool = new IdPool((size) => RestClient.get({ url: '/uuid/generate', data: { size } }))

/** The ids of collaboration messages, whose transport comes without the older client. */
export const MessageIdPool = new IdPool(async (size) => {
  const { data } = await FetchClient.get<string[]>(`/uuid/generate?size=${size}`)
  return data ?? []
})
