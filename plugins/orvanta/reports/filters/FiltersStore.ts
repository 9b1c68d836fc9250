/*
 * Keeps the filters of a report while a form edits them, and turns them into plain `ReportFilters`
 * when they are applied. A picker's field holds either a chosen entry or typed text, and `chosen`
 * is the gate that lets only entries count. `takeOver` loads a whole set of filters, the setters
 * then change single ones and clear those that no longer fit, and `toFilters` reads the result.
 * The comparison dates live inside `dateRange` and are edited through the `comparison` span.
 */
import { makeAutoObservable, observableRef } from 'mobx'
import type { Dimension } from '#tenant-server/contract/reports.ts'
import { describeRange, getDateRange, moveEnd, moveStart } from '../model/dateRanges.ts'
import type { DateRangeName, ReportKind } from '../model/REPORT_CONSTANTS.ts'
import { allOption, type Entry, type ReportDateRange, type ReportFilters, type Span } from '../model/ReportFilters.ts'

/** An entry that was chosen, or the text that is being typed. */
export type Typed = Entry | string | undefined

/** The filters as they are being edited. A cancelled edit is still there when the form is opened again. */
export class FiltersStore {
  dateRange: ReportDateRange = getDateRange('TODAY')
  teacher: Typed = undefined
  section: Typed = undefined
  course: Typed = undefined
  compareUsageBy: Dimension | '' = ''
  idList: Entry[] = []

  constructor() {
    const ref = observableRef
    // Entries and ranges are replaced whole, so only their references are observed. The methods
    // are bound because the form hands them on as bare callbacks.
    makeAutoObservable(
      this,
      { dateRange: ref, teacher: ref, section: ref, course: ref, idList: ref },
      { autoBind: true },
    )
  }

  get rangeName(): DateRangeName {
    return this.dateRange.name ?? 'CUSTOM_DATE_RANGE'
  }

  get comparison(): Span {
    return { start: this.dateRange.compareStart, end: this.dateRange.compareEnd }
  }

  /**
   * A teacher alone isn't enough, and neither is text that is still being typed.
   */
  get isComplete(): boolean {
    return Boolean(chosen(this.section) || chosen(this.course) || this.idList.length)
  }

  /** A named range is worked out anew: "today" may be another day by now. */
  toFilters(): ReportFilters {
    const { rangeName, compareUsageBy, idList } = this
    const dateRange = describeRange(rangeName === 'CUSTOM_DATE_RANGE' ? this.dateRange : getDateRange(rangeName))
    const entries = { teacher: chosen(this.teacher), section: chosen(this.section), course: chosen(this.course) }
    return { dateRange, ...entries, compareUsageBy, idList: [...idList] }
  }

  /**
   * What the argument lacks is reset too, since every name is assigned: `takeOver({ dateRange })`
   * clears all but the range.
   */
  takeOver({ dateRange, teacher, section, course, compareUsageBy = '', idList = [] }: ReportFilters): void {
    Object.assign(this, { dateRange, teacher, section, course, compareUsageBy, idList })
  }

  followKind(previous: ReportKind | undefined, next: ReportKind): void {
    if (changesSubject(previous, next)) this.takeOver({ dateRange: this.dateRange })
    else if (next === 'itemAnalysis') this.course = undefined
  }

  chooseRange(name: DateRangeName): void {
    this.dateRange = getDateRange(name)
  }

  handleStartDateDidChange(day: number): void {
    this.dateRange = { ...this.dateRange, ...moveStart(this.dateRange, day) }
  }

  handleEndDateDidChange(day: number): void {
    this.dateRange = { ...this.dateRange, ...moveEnd(this.dateRange, day) }
  }

  handleCompareStartDateDidChange(day: number): void {
    this.compareWith(moveStart(this.comparison, day))
  }

  handleCompareEndDateDidChange(day: number): void {
    this.compareWith(moveEnd(this.comparison, day))
  }

  /** A class goes with the list that it was chosen from. */
  setTeacher(teacher: Typed): void {
    // Compared before the teacher is replaced. Typing over a chosen teacher already drops the
    // class, as the id becomes undefined.
    if (chosen(teacher)?.id !== chosen(this.teacher)?.id) this.section = undefined
    this.teacher = teacher
  }

  setSection(section: Typed): void {
    this.section = section
    // Class and course exclude each other, but emptying one leaves the other alone.
    if (section) this.course = undefined
  }

  setCourse(course: Typed): void {
    this.course = course
    if (course) this.section = undefined
  }

  compareBy(dimension: Dimension): void {
    this.compareUsageBy = dimension
    this.idList = [allOption(dimension)]
  }

  setIdList(idList: Entry[]): void {
    this.idList = idList
  }

  private compareWith({ start, end }: Span): void {
    this.dateRange = { ...this.dateRange, compareStart: start, compareEnd: end }
  }
}

export const chosen = (value: Typed): Entry | undefined => (typeof value === 'string' ? undefined : value)

/** Scores and usage have only their date range in common. */
export function changesSubject(previous: ReportKind | undefined, next: ReportKind): boolean {
  // From performance to itemAnalysis is false !== false, so no change; from performance to
  // platformUsage is false !== true, a change. Without a previous kind there is nothing to clear.
  return previous !== undefined && (previous === 'platformUsage') !== (next === 'platformUsage')
}
