import { AppRouter } from '../routing/AppRouter.ts'
import { outliveDeletion } from './outliveDeletion.ts'

/** What a page has open: by the ids of the whole, such as an assessment, and of its stored parts. */
export interface OpenWork {
  id: string | undefined
  parts: readonly string[]
}

/** The operations of one open page, which run one after another, and whose changes outlive deletions in other windows. */
export class SaveLine {
  private last: Promise<unknown> = Promise.resolve()
  /** As it was when the running operation was wished. */
  private pagesLeft = AppRouter.pagesLeft
  private readonly findWork: () => OpenWork

  constructor(findWork: () => OpenWork) {
    this.findWork = findWork
  }

  /** Runs an operation when the earlier ones have ended, whether or not they have failed. */
  run<Result>(operation: () => Promise<Result>): Promise<Result> {
    const { pagesLeft } = AppRouter
    const done = this.last.then(() => {
      this.pagesLeft = pagesLeft
      return operation()
    })
    this.last = done.catch(() => {})
    return done
  }

  /** Resolves when all that has been wished until now has ended. */
  ended = (): Promise<unknown> => this.last

  /** Stores a change within an operation, though another window may have deleted the whole. */
  store<Answer>(store: () => Promise<Answer>): Promise<Answer> {
    const { id, parts } = this.findWork()
    return outliveDeletion(id, store, { parts, pagesLeft: this.pagesLeft })
  }
}
