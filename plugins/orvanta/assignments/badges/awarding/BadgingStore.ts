/*
 * Holds the state of the awarding window and carries out its actions: choosing a class, selecting
 * students or groups, awarding a badge and undoing awards. Opening the window loads the classes
 * and the data of one of them, and later changes reload just that class. Reads pass through one
 * NewestRead and end in either new data or a stored failure. Selections are kept as plain ids,
 * from which the chosen students and groups are derived, so a reload needs no repair of the
 * selection. Awards and undos share one busy flag and never overlap.
 */
import { makeAutoObservable, observableRef } from 'mobx'
import { StudentGroupingService } from '#classes/class-page/services/StudentGroupingService.ts'
import { CLASS_PAGE_CONSTANTS } from '#classes/class-page/shell/CLASS_PAGE_CONSTANTS.ts'
import { awardChanges } from '#classes/leaderboard/badgeClient.ts'
import { showSuccess } from '#drive/notices.ts'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { ClassContextHolder } from '#frame/header/ClassContextHolder.ts'
import type { BadgeTracker, ListedBadge, StudentBadgeSummary } from '#tenant-server/contract/badges.ts'
import type { Group, Grouping } from '#tenant-server/contract/classes.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { BadgeService } from '../model/BadgeService.ts'

const { WINDOW_STATES, SELECTION_STATE, ACTIONS } = CLASS_PAGE_CONSTANTS

type Values<Table> = Table[keyof Table]
export type WindowAction = Values<typeof ACTIONS>

export interface BadgingClass {
  id: string
  displayName: string
}

/** The window in which badges are awarded. It keeps its selections and what can be undone while it is closed. */
export class BadgingStore {
  windowState: Values<typeof WINDOW_STATES> = WINDOW_STATES.CLOSE
  selectedPage: Values<typeof SELECTION_STATE> = SELECTION_STATE.STUDENT
  classesList: BadgingClass[] = []
  selectedClassValue?: string = undefined
  badgeList: ListedBadge[] = []
  groupsData: Grouping[] = []
  studentsBadgeData: StudentBadgeSummary[] = []
  /** Of students, or on their page of groups. */
  selectedIds: string[] = []
  multiselect = false
  badgePanelVisible = false
  drawerOpen = true
  reason = ''
  /** The trackers of each award, the latest last. */
  assignHistory: BadgeTracker[][] = []
  isLoading = true
  failure?: unknown = undefined
  /** An award or an undo is on its way. */
  isBusy = false
  private readonly reads = new NewestRead()
  private readonly onBadgeDidAssign?: () => unknown

  constructor(onBadgeDidAssign?: () => unknown) {
    this.onBadgeDidAssign = onBadgeDidAssign
    // These lists are observed by reference only. Replace them with new arrays, because a push
    // into an existing one would go unnoticed by the views.
    const lists = {
      classesList: observableRef,
      badgeList: observableRef,
      groupsData: observableRef,
      studentsBadgeData: observableRef,
      assignHistory: observableRef,
    }
    // The two private names must be given as a type argument for their entries to be accepted.
    // Binding lets methods be handed over as callbacks without losing their store.
    makeAutoObservable<BadgingStore, 'reads' | 'onBadgeDidAssign'>(
      this,
      { ...lists, failure: observableRef, reads: false, onBadgeDidAssign: false },
      { autoBind: true },
    )
  }

  get isOpen(): boolean {
    return this.windowState === WINDOW_STATES.OPEN
  }

  get isGroupPage(): boolean {
    return this.selectedPage === SELECTION_STATE.GROUP
  }

  get groups(): Group[] {
    return this.groupsData.flatMap(({ studentGroups }) => studentGroups)
  }

  get selectedGroups(): Group[] {
    return this.groups.filter(({ id = '' }) => this.selectedIds.includes(id))
  }

  /** A selected group selects its members. */
  get selectedStudents(): StudentBadgeSummary[] {
    // Filtering the class list gives each student once, even if chosen through two groups, and
    // drops members who are not in that list. With group G of Ann and Ben selected, the result is
    // the entries of Ann and Ben.
    const ids = [...this.selectedIds, ...this.selectedGroups.flatMap(({ students }) => students.map(({ id }) => id))]
    return this.studentsBadgeData.filter(({ personDTO }) => ids.includes(personDTO.id))
  }

  get areAllSelected(): boolean {
    // The chosen students are a subset of the class list, so equal lengths mean that all are
    // chosen. An empty class never counts as fully selected.
    return this.selectedStudents.length > 0 && this.selectedStudents.length === this.studentsBadgeData.length
  }

  /** Tells whether it has opened. */
  toggleWindowVisibility(isOpen = !this.isOpen): boolean {
    this.windowState = isOpen ? WINDOW_STATES.OPEN : WINDOW_STATES.CLOSE
    this.badgePanelVisible = false
    // Every opening reads anew, as classes and badges may have changed while the window was
    // closed. The class context is only a preference, and load passes over it if it isn't among
    // the user's classes.
    if (isOpen) void this.load(ClassContextHolder.classContext)
    return isOpen
  }

  /**
   * The value matters to the multiselect action alone, which flips the mode if none is given.
   * Whatever action isn't named here opens the badge panel.
   */
  handleWindowAction(action: WindowAction, value?: boolean): void {
    if (action === ACTIONS.CLOSE) this.toggleWindowVisibility(false)
    else if (action === ACTIONS.TAB_INDIVIDUAL) this.showPage(SELECTION_STATE.STUDENT)
    else if (action === ACTIONS.TAB_GROUPS) this.showPage(SELECTION_STATE.GROUP)
    else if (action === ACTIONS.TOGGLE_MULTISELECT)
      this.set({ multiselect: value ?? !this.multiselect, selectedIds: [] })
    else if (action === ACTIONS.SELECT_ALL) this.selectAll()
    else if (action === ACTIONS.UNDO) void this.undo()
    else this.badgePanelVisible = true
  }

  /** A click on a student or a group. */
  select(id: string): void {
    // With multiselect on and a and b selected, a click on b leaves a, and a click on c gives a, b
    // and c. With it off, a click leaves just the clicked id, also when that was selected before.
    const others = this.multiselect ? this.selectedIds.filter((selected) => selected !== id) : []
    this.selectedIds = this.multiselect && this.selectedIds.includes(id) ? others : [...others, id]
  }

  selectClass(id: string): void {
    if (id === this.selectedClassValue) return
    // The class must be entered before the reload, which takes the id from selectedClassValue.
    this.enterClass(id)
    void this.reload()
  }

  /** Reads the classes, and all of one: the preferred, else the selected, else the first. */
  load(preferredId?: string): Promise<void> {
    return this.read(async () => {
      const { data: classesList = [] } = await ResourceProviderService.getMyClasses()
      const isListed = (id?: string) => classesList.some((one) => one.id === id)
      // If the preferred class isn't listed but the selected one is, the selected one stays. With
      // no classes at all the id is undefined, and the read then ends without asking for a class.
      const classId = [preferredId, this.selectedClassValue].find(isListed) ?? classesList[0]?.id
      // Entering a class clears the selection and the lists, so it is skipped when the class stays
      // the same. Reopening the window thus keeps who was selected.
      if (classId !== this.selectedClassValue) this.enterClass(classId)
      this.set({ classesList })
      return classId ? readClass(classId) : {}
    })
  }

  async handleBadgeDidAssign(badge: ListedBadge): Promise<void> {
    // Taken before the first await, so that clicks made while the request runs don't change what
    // is awarded.
    const { selectedClassValue: classId, selectedStudents, selectedGroups, reason } = this
    if (this.isBusy || !classId || selectedStudents.length === 0) return
    const { toaster, awardError } = lang.badge.assigning
    this.isBusy = true
    try {
      const persons = selectedStudents.map(({ personDTO }) => personDTO)
      const { data: trackers = [] } = await BadgeService.createBadgeTracker(
        [badge],
        persons,
        classId,
        reason,
        selectedGroups,
      )
      showSuccess(stringFormat(toaster.success, trackers.length))
      // A new array, since the history is observed by reference. One award to five students is one
      // entry, and one undo takes it back whole.
      this.set({ assignHistory: [...this.assignHistory, trackers], reason: '', badgePanelVisible: false })
      this.showPage(SELECTION_STATE.STUDENT)
      this.announceChange()
      this.onBadgeDidAssign?.()
    } catch (failure) {
      showRefusal(failure, awardError)
      // Somebody who was chosen may have left the class since the window was opened.
      if (hasError(failure, MESSAGE_KEYS.accessDenied)) void this.reload()
    } finally {
      // This runs after an await, outside the action that began the award, so the change goes
      // through set, which is an action itself.
      this.set({ isBusy: false })
    }
  }

  /**
   * MobX makes this an action, so several fields change as one step and views don't see a state in
   * between.
   */
  set(changes: Partial<BadgingStore>): void {
    Object.assign(this, changes)
  }

  /** What couldn't be withdrawn stays the latest award. */
  private async undo(): Promise<void> {
    const trackers = this.assignHistory.at(-1)
    if (this.isBusy || !trackers) return
    const { toaster, undoError } = lang.badge.assigning
    this.isBusy = true
    // Each tracker is withdrawn by a request of its own, and allSettled lets the others go on when
    // one is refused.
    const results = await Promise.allSettled(trackers.map(({ id }) => BadgeService.deleteBadgeTracker(id)))
    const failed = trackers.filter((_, index) => results[index]?.status === 'rejected')
    // The busy flag has kept new awards out, so the last entry is still the one being undone. If
    // one of three trackers fails, the entry is replaced by that one; if none fails, the entry
    // goes.
    this.set({ isBusy: false, assignHistory: [...this.assignHistory.slice(0, -1), ...(failed.length ? [failed] : [])] })
    if (failed.length > 0) showError(stringFormat(undoError, failed.length))
    const count = trackers.length - failed.length
    // Nothing was withdrawn, so there is no change to announce. Past this point there is at least
    // one tracker, which makes the first one below certain to exist.
    if (count === 0) return
    showNotice({ type: 'warning', text: stringFormat(toaster.undone, trackers[0]!.badgeName, count) })
    this.announceChange()
  }

  private announceChange(): void {
    awardChanges.publish()
    void this.reload()
  }

  private reload(): Promise<void> {
    // Needs a selected class. It leaves isLoading alone, so the present tiles stay in view until
    // the new data arrives.
    return this.read(() => readClass(this.selectedClassValue!))
  }

  /**
   * Failures end up in the failure field and don't reject the promise, which is why callers can
   * leave it unawaited.
   */
  private async read(ask: () => Promise<Partial<BadgingStore>>): Promise<void> {
    this.failure = undefined
    try {
      const read = await this.reads.run(ask)
      if (read) this.set({ ...read.answer, isLoading: false })
    } catch (failure) {
      this.set({ failure, isLoading: false })
    }
  }

  /**
   * The badge list and the award history are kept, so an award made in the class just left can
   * still be undone.
   */
  private enterClass(selectedClassValue?: string): void {
    this.set({ selectedClassValue, isLoading: true, selectedIds: [], studentsBadgeData: [], groupsData: [] })
  }

  private showPage(selectedPage: BadgingStore['selectedPage']): void {
    // Ids of students and groups share one list, so a selection can't be carried from one page to
    // the other.
    this.set({ selectedPage, selectedIds: [] })
  }

  private selectAll(): void {
    // Multiselect is switched on as well, or the next click would replace the whole selection and
    // not just take one student out of it.
    if (this.areAllSelected) this.selectedIds = []
    else this.set({ multiselect: true, selectedIds: this.studentsBadgeData.map(({ personDTO }) => personDTO.id) })
  }
}

async function readClass(classId: string): Promise<Partial<BadgingStore>> {
  // The three requests run side by side, and if one fails the whole read fails, so a class is
  // never shown half filled.
  const [students, { groupings }, badges] = await Promise.all([
    BadgeService.getStudentBadgeList(classId),
    StudentGroupingService.getStudentAndGrouping(classId),
    BadgeService.fetchAllBadges(classId),
  ])
  return { studentsBadgeData: students.data ?? [], groupsData: groupings, badgeList: badges.data ?? [] }
}
