import type { ReactNode } from 'react'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { byLastName } from '../roster/Roster.ts'
import { StudentRows } from './StudentRows.tsx'

/** The students of a class who are in none of a grouping's groups. */
export class GroupingStudentList extends LegacyView {
  declare students: StudentRecord[]
  /** None until the grouping is known. */
  declare shown?: StudentRecord[]
  declare selected: StudentRecord[]
  /** Whom the list has selected by itself. */
  declare offeredId?: string

  override get EVENTS() {
    return { ...super.EVENTS, LIST_SELECTION_CHANGED: 'list:selection:changed', LIST_DRAG_CHANGED: 'list:drag:changed' }
  }

  override init({ students }: { students?: StudentRecord[] }): void {
    super.init({})
    this.students = students ?? []
    this.selected = []
  }

  /** After one student has gone into a group the next is selected, so that the teacher can go down the list. */
  filterList(filter: (student: StudentRecord) => boolean, goneIds: string[] = []): void {
    const place = goneIds.length === 1 ? (this.shown?.findIndex(({ id }) => id === goneIds[0]) ?? -1) : -1
    const shown = this.students.filter(filter).sort(byLastName)
    const next = place < 0 ? undefined : (shown[place] ?? shown.at(-1))
    this.shown = shown
    this.offeredId = next?.id
    this.select(next ? [next] : shown.filter(({ id }) => this.selected.some((student) => student.id === id)))
  }

  select(items: StudentRecord[]): void {
    this.selected = items
    this.trigger(this.EVENTS.LIST_SELECTION_CHANGED, { items })
  }

  /** Whoever ticks another student doesn't mean the one that was only offered. */
  choose(items: StudentRecord[]): void {
    const chosen = items.length > 1 ? items.filter(({ id }) => id !== this.offeredId) : items
    this.offeredId = undefined
    this.select(chosen)
  }

  override _tplContent(): ReactNode {
    const { unassigned, allAssigned } = this.lang.class.grouping
    const { shown } = this
    if (!shown) return null
    return (
      <div className="ov-class-list">
        <div className="section-controls">
          <h2 className="ov-class-label">{unassigned}</h2>
          <span className="badge mod-quiet">{shown.length}</span>
        </div>
        <StudentRows
          label={unassigned}
          students={shown}
          selected={this.selected}
          onSelect={this.proxy(this.choose)}
          onDrag={(items) => this.trigger(this.EVENTS.LIST_DRAG_CHANGED, { items })}
        />
        {shown.length === 0 && <p className="ov-class-note">{allAssigned}</p>}
      </div>
    )
  }
}
