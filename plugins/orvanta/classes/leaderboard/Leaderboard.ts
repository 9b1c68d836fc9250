/*
 * Holds the state of one leaderboard and keeps its parts in step. Each load, whether for a
 * refresh, another view or another period, goes through load, which stores nothing but the cleared
 * failure until the answer is there; show then sets rows, view and period together and restores
 * search and selection. Sorting and searching work on the rows in memory without a request. What
 * components read, such as rows, selected and badgeDetail, is derived from these fields, so a
 * change of selection, view or period also changes what the details are asked for with.
 */
import { makeAutoObservable, observableRef } from 'mobx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { compareNames } from '#foundation/locale/compareNames.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { today } from '#foundation/utils/schoolClock.ts'
import {
  BadgeTrackerService,
  type DetailsRequest,
  type LeaderboardRow,
  VIEWS,
  type View,
} from './BadgeTrackerService.ts'
import { listPeriods, type PeriodName } from './periods.ts'

export type SortField = 'name' | 'totalBadges' | 'totalPoints'

export interface Reader {
  isStudent: boolean
  personId?: string
}

/**
 * Only students' rows have a personDTO; the whole module tells the two kinds of rows apart by it.
 */
export const idOf = (row: LeaderboardRow): string => ('personDTO' in row ? row.personDTO.id : row.id)

/** The rows of a class's leaderboard: which are loaded, how they are sorted and searched, and which is selected. */
export class Leaderboard {
  view: View
  period: PeriodName = 'thisWeek'
  sortBy: SortField = 'name'
  /** Each heading keeps its own direction. */
  isAscending: Record<SortField, boolean> = { name: true, totalBadges: true, totalPoints: true }
  listData?: LeaderboardRow[] = undefined
  /** The rows that were picked in the search box. */
  searchList: LeaderboardRow[] = []
  selectedId?: string = undefined
  /** How often the rows have come again under a selection that stayed. */
  refreshes = 0
  /** Why there are no rows yet. */
  failure?: unknown = undefined
  private classStart?: string
  readonly reader: Reader
  private readonly sectionId: string
  private readonly reads = new NewestRead()
  /**
   * Until a heading is clicked, load asks with "asc"; afterwards it asks with "ASC" or "DESC".
   */
  private wasSorted = false

  constructor(classDetail: { id: string; startDate?: string }, reader: Reader) {
    this.sectionId = classDetail.id
    this.reader = reader
    this.view = reader.isStudent ? VIEWS.BADGE_VIEW : VIEWS.STUDENT_VIEW
    this.classStart = classDetail.startDate
    // The row lists are observed by reference: they have to be replaced as a whole, as a change
    // inside a row would go unnoticed. autoBind is needed because sort takes countOf and pointsOf
    // as bare functions, and pointsOf reads this.reader.
    makeAutoObservable<Leaderboard, 'reads'>(
      this,
      {
        listData: observableRef,
        searchList: observableRef,
        failure: observableRef,
        reader: false,
        reads: false,
      },
      { autoBind: true },
    )
  }

  get periods(): ReturnType<typeof listPeriods> {
    // Derived from the current day and the class's start, so the dates move on by themselves at a
    // new day. The rows don't; they need a refresh.
    return listPeriods(today(), this.classStart)
  }

  get rows(): LeaderboardRow[] {
    return this.searchList.length > 0 ? this.searchList : (this.listData ?? [])
  }

  get selected(): LeaderboardRow | undefined {
    // Undefined when the selected id isn't among the rows on show, for instance when a search
    // leaves it out. Then badgeDetail is undefined too.
    return this.rows.find((row) => idOf(row) === this.selectedId)
  }

  /** What the details of the selected row are asked for with. */
  get badgeDetail(): DetailsRequest | undefined {
    const row = this.selected
    if (!row) return undefined
    const subject = 'personDTO' in row ? { studentId: row.personDTO.id } : { badgeId: row.id }
    return {
      viewFilter: this.view,
      sectionId: this.sectionId,
      ...subject,
      ...this.periods[this.period],
      ...this.reader,
    }
  }

  /** A student sees what she has earned with a badge, a teacher what it is worth. */
  pointsOf(row: LeaderboardRow): number {
    return 'personDTO' in row || this.reader.isStudent ? row.totalPoints : row.points
  }

  countOf(row: LeaderboardRow): number {
    return 'personDTO' in row ? row.totalBadges : row.timesAwarded
  }

  setClassStart(startDate: string): void {
    this.classStart = startDate
  }

  refresh(resetsSelection = true): Promise<void> {
    return this.load(this.view, this.period, resetsSelection)
  }

  changeView(view: View): Promise<void> {
    return this.load(view, this.period, true)
  }

  changePeriod(period: PeriodName): Promise<void> {
    return this.load(this.view, period, true)
  }

  /** The first click on a heading sorts descending. While a search is active, the other rows keep their order. */
  sort(field: SortField): void {
    this.sortBy = field
    this.wasSorted = true
    // Flipped before sorting. All fields start as true, so the first click on any heading gives
    // false, which is descending.
    this.isAscending[field] = !this.isAscending[field]
    const nameOf = (row: LeaderboardRow) => ('personDTO' in row ? row.personDTO.lastName : row.name)
    const figureOf = field === 'totalBadges' ? this.countOf : this.pointsOf
    const compare = (one: LeaderboardRow, other: LeaderboardRow) =>
      field === 'name' ? compareNames(nameOf(one), nameOf(other)) : figureOf(one) - figureOf(other)
    // The sign is turned instead of the sorted list, so rows that compare as equal keep their
    // order in both directions. toSorted leaves the old array alone and gives the new reference
    // that the observers need.
    const sorted = this.rows.toSorted((one, other) => (this.isAscending[field] ? 1 : -1) * compare(one, other))
    if (this.searchList.length > 0) this.searchList = sorted
    else this.listData = sorted
    this.select(sorted[0])
  }

  search(ids: readonly string[]): void {
    // Filters the loaded rows, so the result has their order and not that of the ids, and unknown
    // ids drop out. Before the first load it is empty.
    this.searchList = this.listData?.filter((row) => ids.includes(idOf(row))) ?? []
    // An empty search brings back the whole list and leaves the selection as it is.
    if (this.searchList[0]) this.select(this.searchList[0])
  }

  select(row?: LeaderboardRow): void {
    this.selectedId = row && idOf(row)
  }

  /** Nothing changes until the rows have come. */
  private async load(view: View, period: PeriodName, resetsSelection: boolean): Promise<void> {
    const direction = this.wasSorted ? (this.isAscending[this.sortBy] ? 'ASC' : 'DESC') : 'asc'
    // Built from the view and period that are wanted, while this.view and this.period still hold
    // the old ones. If the request fails, the controls therefore still match the rows.
    const asked = {
      sectionId: this.sectionId,
      view,
      field: this.sortBy,
      direction,
      ...this.periods[period],
      ...this.reader,
    }
    this.failure = undefined
    try {
      const read = await this.reads.run(() => BadgeTrackerService.getBadgeListData(asked))
      // No result means that there is nothing to show, and the state stays. The selection is read
      // only now, after the wait, so a row that was picked in the meantime is the one that is
      // kept.
      if (read) this.show(read.answer, view, period, resetsSelection ? undefined : this.selectedId)
    } catch (failure) {
      this.fail(failure)
    }
  }

  private show(listData: LeaderboardRow[], view: View, period: PeriodName, keptId?: string): void {
    // Has to come before the assignment, which replaces the view that it compares with. The search
    // survives another period or a refresh but not another view, where the ids belong to other
    // things.
    const searched = view === this.view ? this.searchList.map(idOf) : []
    Object.assign(this, { listData, view, period })
    this.search(searched)
    // Comes after the search, which may have selected its own first row. A kept row that is gone
    // gives way to the first one, and without rows nothing is selected.
    this.select(this.rows.find((row) => idOf(row) === keptId) ?? this.rows[0])
    if (keptId) this.refreshes += 1
  }

  private fail(failure: unknown): void {
    // With rows on show a notice is enough and they stay. Without them the failure is stored, and
    // the list shows it in their place.
    if (this.listData) showRefusal(failure, lang.class.tree.loadError)
    else this.failure = failure
  }
}
