/*
 * Holds the chosen dates and the pages read so far for the sales view. A search fixes its range of
 * days and clears the results; each further page takes that range from the results and is added to
 * them.
 */
import { makeAutoObservable, runInAction } from 'mobx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { ProfileService, type SalesFilter } from '#marketplace/publishing/ProfileService.ts'
import type { Sale } from '#tenant-server/contract/marketplace.ts'

const PAGE_SIZE = 30

interface Results {
  items: Sale[]
  totalSales?: number
  totalEarnings?: number
  /** The days that were searched for: its further pages keep to them. */
  dateRange: SalesFilter['dateRange']
  pageNumber: number
  totalPages: number
}

/** A seller's sales in a range of days, read a page at a time. Only the last search counts. */
export class SalesSearch {
  startDate = schoolNow()
  endDate = schoolNow()
  results: Results | undefined = undefined
  isLoading = false
  private readonly reads = new NewestRead()

  constructor() {
    // Binds the methods, so that a button can take `search` as its action without losing `this`.
    makeAutoObservable(this, {}, { autoBind: true })
  }

  setStartDate(time: number): void {
    this.startDate = time
    // A start after the end moves the end along, so the range never runs backwards.
    this.endDate = Math.max(time, this.endDate)
  }

  setEndDate(time: number): void {
    this.endDate = time
    this.startDate = Math.min(time, this.startDate)
  }

  search(): Promise<void> {
    const startDate = dayjs(this.startDate).startOf('day').toISOString()
    const endDate = dayjs(this.endDate).endOf('day').toISOString()
    // Must go before the read, as `fetchPage` adds its items to whatever results are there.
    this.results = undefined
    return this.fetchPage({ startDate, endDate }, 0)
  }

  async fetchNextPage(): Promise<void> {
    const { results } = this
    // Pages count from 0: of 3 pages, number 2 is the last, since 2 + 1 >= 3.
    if (!results || this.isLoading || results.pageNumber + 1 >= results.totalPages) return
    await this.fetchPage(results.dateRange, results.pageNumber + 1)
  }

  private async fetchPage(dateRange: Results['dateRange'], pageNumber: number): Promise<void> {
    const query = { dateRange, pageNumber, pageSize: PAGE_SIZE, sortDirection: 'DESC' }
    this.isLoading = true
    try {
      const read = await this.reads.run(() => ProfileService.getSalesAndEarnings(query))
      // A newer read has taken over, so this one leaves the results and the loading flag to it.
      if (!read) return
      const { data, totalPages, totalElements = 0 } = read.answer
      // After an `await` the code is no longer inside the MobX action, so changes need one of
      // their own.
      runInAction(() => {
        const items = [...(this.results?.items ?? []), ...data.items]
        this.results = {
          ...data,
          items,
          dateRange,
          pageNumber,
          totalPages: totalPages || Math.ceil(totalElements / PAGE_SIZE),
        }
      })
    } catch {
      showError(lang.user.editAccount.salesAndEarnings.fetchError)
    }
    runInAction(() => {
      this.isLoading = false
    })
  }
}
