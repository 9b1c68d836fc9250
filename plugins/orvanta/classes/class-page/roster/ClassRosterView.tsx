/*
 * Puts the students in the centre and one student's details on the right, both fed by one Roster.
 * A choice in the list reaches the roster as an id, and a reaction on the selected record then
 * fills or empties the detail. Edits and removals come back from the detail as events and change
 * the roster, which the list observes. Clicks for adding, syncing and inviting leave as events of
 * this view.
 */
import { compareStructural, reaction } from 'mobx'
import { followNews } from '#foundation/collab/followNews.ts'
import type { SectionRecord, StudentRecord } from '#tenant-server/contract/classes.ts'
import { InviteParentsPanel } from '../parents/InviteParentsPanel.tsx'
import { viewOf } from '../shell/ClassModule.tsx'
import { ClassPageView } from '../shell/ClassPageView.ts'
import { AddStudentsPanel } from './AddStudentsPanel.tsx'
import { Roster } from './Roster.ts'
import { RosterStudentDetail } from './RosterStudentDetail.tsx'
import { RosterStudentList } from './RosterStudentList.tsx'

/** The students of a class beside the selected one. */
export class ClassRosterView extends ClassPageView {
  declare roster: Roster
  declare detail: RosterStudentDetail

  override get EVENTS() {
    return { ...super.EVENTS, ADD_STUDENTS_CLICK: 'addStudents:click', SYNC_CLASS_CLICK: 'syncClass:click' }
  }

  override afterRender(): void {
    super.afterRender()
    const { ADD_STUDENTS_CLICK, SYNC_CLASS_CLICK, PARENTS_INVITE } = this.EVENTS
    const classInfo = this.context
    // Only teachers have a roster, and they get a class's whole record.
    const roster = new Roster(classInfo.classDetail as SectionRecord)
    const detail = new RosterStudentDetail({ classInfo })
    Object.assign(this, { roster, detail })
    detail.bind(detail.EVENTS.ITEM_UPDATED, ({ item }: { item: StudentRecord }) => roster.updateStudent(item))
    detail.bind(detail.EVENTS.ITEM_DELETED, ({ itemId }: { itemId: string }) => {
      roster.removeStudent(itemId)
      // The id outlives the record, so without this a student who came back under the same id
      // would be selected again unasked.
      if (roster.selectedId === itemId) this.select(undefined)
    })
    this.bubble(PARENTS_INVITE, detail)
    void this.renderCenter(
      viewOf(() => (
        <RosterStudentList
          roster={roster}
          onStudentDidSelect={(student) => this.select(student)}
          onAddDidClick={() => this.trigger(ADD_STUDENTS_CLICK)}
          onSyncDidClick={(onDone) => this.trigger(SYNC_CLASS_CLICK, { item: roster.classDetail, onDone })}
          onInviteParentsDidClick={() => this.trigger(PARENTS_INVITE, { classInfo })}
        />
      )),
    )
    void this.renderRight(detail, true)
    // A colleague may rename or remove the student, too.
    const showSelected = (student?: StudentRecord) => {
      detail.show(student)
      if (!student && this.promptableStack.length === 0) this.showDetail(false)
    }
    // A reload brings new objects for the same students. Comparing their contents keeps the detail
    // from being shown anew when nothing in it has changed.
    this.untilDestroyed(reaction(() => roster.selected, showSelected, { equals: compareStructural }))
    // Has to follow the reaction, which does not run when it is created: the step from no student
    // to the first one is what fills the detail.
    this.select(this.hasRoomForDetail ? roster.students[0] : undefined)
    void roster.reloadRosterData()
    const { id } = roster.classDetail
    // News that names no class counts for this one, as the default is its own id.
    this.untilDestroyed(followNews('roster', (classId = id) => classId === id && roster.reloadRosterData()))
  }

  showAddPanel(): void {
    const { roster } = this
    const panel = new AddStudentsPanel({ classId: this.classInfo.classId, listStudents: () => roster.students })
    panel.bind(panel.EVENTS.STUDENTS_ADDED, ({ students }: { students: StudentRecord[] }) => {
      roster.addStudents(students)
      // Searches the sorted roster, not the added students, so the topmost of them is selected:
      // with Young and Cole added in ascending order, that is Cole.
      if (this.hasRoomForDetail)
        this.select(roster.students.find(({ id }) => students.some((added) => added.id === id)))
    })
    void this.prompt(panel)
  }

  /** For the whole class, or for one student. */
  showInvitePanel(student?: StudentRecord): void {
    const panel = new InviteParentsPanel({ classDetail: this.roster.classDetail, student })
    panel.bind(panel.EVENTS.PARENTS_DID_INVITE, () => this.detail.handleParentsDidInvite())
    void this.prompt(panel)
  }

  private select(student: StudentRecord | undefined): void {
    this.roster.select(student?.id)
    this.showDetail(student !== undefined)
  }
}
