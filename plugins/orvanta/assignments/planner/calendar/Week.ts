/*
 * Keeps one chosen day and the seven days around it as observable state, and fetches what is
 * planned in them. Moving to a day in another week lays out empty days at once and then loads.
 * Requests share one `NewestRead`, and an answer is applied through `settle`, which swaps days,
 * failure and loading flag together. Construction fetches nothing, so `isLoading` stays true until
 * `load` has been called and has settled.
 */
import { makeAutoObservable, observableRef } from 'mobx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { today } from '#foundation/utils/schoolClock.ts'
import { PLANNED_TIME } from '#tenant-server/contract/planner.ts'
import { PlannerService } from '../events/PlannerService.ts'
import { type CalendarDay, layOutWeek } from './layOutWeek.ts'

/** The week on show, and what is planned in it. */
export class Week {
  /** The day that was asked for. */
  day = today()
  days: CalendarDay[] = []
  isLoading = true
  failure?: { reason: unknown } = undefined
  private readonly reads = new NewestRead()

  constructor() {
    makeAutoObservable<Week, 'reads'>(
      this,
      { days: observableRef, failure: observableRef, reads: false },
      { autoBind: true },
    )
    this.days = layOutWeek([], this.firstDay)
  }

  get firstDay(): number {
    return dayjs(this.day).startOf('week').valueOf()
  }

  get isEmpty(): boolean {
    return !this.isLoading && this.days.every(({ entries }) => entries.length === 0)
  }

  show(time: number | Date): void {
    const day = dayjs(time).startOf('day').valueOf()
    // A day outside the planner's range is ignored, so a step past either end leaves the week as
    // it was.
    if (day < PLANNED_TIME.min || day > PLANNED_TIME.max) return
    const before = this.firstDay
    this.day = day
    // Inside the same week only the chosen day moves, as the entries on show already cover it.
    if (this.firstDay === before) return
    this.days = layOutWeek([], this.firstDay)
    void this.load()
  }

  step(weeks: number): void {
    this.show(dayjs(this.day).add(weeks, 'week').valueOf())
  }

  async load(): Promise<void> {
    this.isLoading = true
    this.failure = undefined
    await this.read((reason) => this.settle(this.days, { reason }))
  }

  /** Another window may have changed the week. It stays on show until the new one is there. */
  async catchUp(): Promise<void> {
    // Without a settled week to keep, this is a full load. Otherwise a failure is only logged and
    // the days stay.
    if (this.isLoading || this.failure) return this.load()
    await this.read()
  }

  private async read(onFailure?: (reason: unknown) => void): Promise<void> {
    // Taken before the wait, so the answer is laid out on the week it was asked for, even if the
    // chosen day has moved since.
    const first = dayjs(this.firstDay)
    try {
      const read = await this.reads.run(() => PlannerService.findEvents(first.toDate(), first.add(1, 'week').toDate()))
      if (read) this.settle(layOutWeek(read.answer, first.valueOf()))
    } catch (reason) {
      ErrorLog.error('Week -> read', reason)
      onFailure?.(reason)
    }
  }

  private settle(days: CalendarDay[], failure?: { reason: unknown }): void {
    Object.assign(this, { days, failure, isLoading: false })
  }
}
