/*
 * Fetches help entries by keyword through `HelpVideoService` and keeps them in an observable
 * record, from which later calls are answered.
 */
import { makeAutoObservable } from 'mobx'
import { type HelpItem, HelpItemSchema } from '#foundation/records/SharedSchemas.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'

export const HelpVideoService = {
  async fetchVideos(keyword: string): Promise<{ data: HelpItem[] }> {
    const { data } = await FetchClient.get<unknown[]>(`help/findByKeyword?keyword=${keyword}`)
    return { data: (data ?? []).map((item) => HelpItemSchema(item)) }
  },
}

/** The help entries of each keyword, asked for once. */
class HelpEntries {
  videoList: Record<string, HelpItem[]> = {}

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true })
  }

  async fetchVideos(keyword: string): Promise<HelpItem[]> {
    const known = this.videoList[keyword]
    // An empty list counts as known too, so a keyword without help isn't asked for again. A failed
    // request throws before `keep`, and the next call tries anew.
    if (known) return known
    const { data } = await HelpVideoService.fetchVideos(keyword)
    this.keep(keyword, data)
    return this.videoList[keyword] ?? data
  }

  /**
   * A method of its own because MobX wants changes after an `await` to run in an action.
   */
  private keep(keyword: string, entries: HelpItem[]): void {
    this.videoList[keyword] = entries
  }
}

export const HelpVideoStore = new HelpEntries()
