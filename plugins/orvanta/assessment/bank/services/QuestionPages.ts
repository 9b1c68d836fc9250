import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { processData } from '#ui-kit/elements/lists/processData.ts'
import type { FoundQuestion } from './ActivityBank.ts'
import { ItemBankService, type QuestionFilter } from './ItemBankService.ts'

export interface QuestionSearch {
  query?: string
  sourceType?: string
  filter?: QuestionFilter
}

const PAGE_SIZE = 30

/** The questions that one search finds, as far as they have been read. Without a search there are none. */
export class QuestionPages {
  data: FoundQuestion[] = []
  totalElements = 0
  isLoading = false
  hasFailed = false
  isComplete: boolean
  readonly search: QuestionSearch | undefined

  constructor(search?: QuestionSearch) {
    this.search = search
    this.isComplete = !search
    makeAutoObservable(this, { data: observableRef, search: false }, { autoBind: true })
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || this.isComplete) return
    const known = this.data.length
    this.isLoading = true
    this.hasFailed = false
    try {
      // Questions that were added or deleted have moved the pages' borders: a page may bring nothing new.
      for (let page = Math.floor(known / PAGE_SIZE); !this.isComplete && this.data.length <= known; page++) {
        const { data, totalElements, hasNextPage } = await this.read(page, PAGE_SIZE)
        runInAction(() => {
          this.data = processData(this.data, data ?? [], 'id', true)
          this.totalElements = Number(totalElements)
          this.isComplete = !hasNextPage
        })
      }
    } catch (error) {
      ErrorLog.warn('QuestionPages -> loadMore', error)
      runInAction(() => (this.hasFailed = true))
    } finally {
      runInAction(() => (this.isLoading = false))
    }
  }

  /** Reads again what is listed, as others may have changed it. */
  async refresh(): Promise<void> {
    const { data: known, search, isLoading, hasFailed } = this
    if (!search || isLoading || hasFailed) return
    const pages = Math.max(1, Math.ceil(known.length / PAGE_SIZE))
    const { data, totalElements, hasNextPage } = await this.read(0, pages * PAGE_SIZE)
    // What this page has stored or read since is newer.
    if (this.data !== known || this.isLoading) return
    runInAction(() => {
      Object.assign(this, { data: data ?? [], totalElements: Number(totalElements), isComplete: !hasNextPage })
    })
  }

  /** Puts them in front, the last one first, as the school lists them. */
  add(questions: readonly FoundQuestion[]): void {
    const before = this.data.length
    this.data = processData(questions.toReversed(), this.data, 'id', true)
    this.totalElements += this.data.length - before
  }

  replace(question: FoundQuestion): void {
    this.data = this.data.map((one) => (one.id === question.id ? question : one))
  }

  remove(id: string): void {
    const others = this.data.filter((one) => one.id !== id)
    this.totalElements -= this.data.length - others.length
    this.data = others
  }

  private read(page: number, size: number) {
    const { query = '', sourceType, filter } = this.search ?? {}
    return ItemBankService.getSearchActivityBanks(query, sourceType, page, size, filter)
  }
}
