/*
 * Adapts the class page's grouping editor to stand beside the results. It drops two actions,
 * clears the selection when the list is filtered, and adds a picker for students who are in no
 * group. The picker shares `selectedItems` and `onSelectionChange` with the editor it extends.
 */
import type { ReactNode } from 'react'
import { groupedStudents } from '#classes/class-page/groupings/groupChanges.ts'
import { StudentGroupingEditor } from '#classes/class-page/groupings/StudentGroupingEditor.tsx'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'

/** The class's grouping editor beside the results. It lists the students without a group itself. */
export default class ResultsGroupingView extends StudentGroupingEditor {
  /**
   * `declare` only gives the type. A real field would be set up after the parent's constructor and
   * could wipe a value put there.
   */
  declare students: StudentRecord[]

  override get allowContainers(): string {
    return `${super.allowContainers}, .ov-results__grid, [role="listbox"]`
  }

  override init(options: object): void {
    // Has to come first: the lines below change the `actionSet` and use what the parent has set
    // up.
    super.init(options)
    // Copies the rest into a new object, so an action set shared with other editors isn't touched.
    const { DUPLICATE: _, DELETE: __, ...kept } = this.actionSet
    this.actionSet = kept
    this.bind(this.EVENTS.LIST_FILTER, () => this.onSelectionChange([]))
  }

  override _panelContent(): ReactNode {
    // Without a grouping the set is empty and every student counts as free, but the picker below
    // is then not drawn.
    const grouped = new Set(this.grouping && groupedStudents(this.grouping).map(({ id }) => id))
    const free = this.students.filter(({ id }) => !grouped.has(id))
    const { freeStudents } = this.lang.assessment.resultsViewer.grouping
    const toEntries = (students: StudentRecord[]) =>
      students.map((student) => ({ id: student.id, fullName: formatUserFullname(student) }))
    // The picker deals in entries of id and name, while the selection needs student records. They
    // are found again by id, in the order of `free`, and an empty choice clears the selection.
    const handleChange = (chosen: unknown) =>
      this.onSelectionChange(free.filter(({ id }) => (chosen as StudentRecord[]).some((one) => one.id === id)))
    return (
      <div className="ov-stack">
        {super._panelContent()}
        {this.grouping && free.length > 0 && (
          <Multiselect
            aria-label={freeStudents}
            placeholder={freeStudents}
            data={toEntries(free)}
            value={toEntries(this.selectedItems)}
            valueField="id"
            textField="fullName"
            onChange={handleChange}
          />
        )}
      </div>
    )
  }
}
