/*
 * Draws students as rows and reports what the user does with them, while the selection itself
 * stays with the caller. A click on a name selects that student alone, and a box adds or removes
 * one. Drag listeners are attached to the list once and reach the current props through a ref. A
 * drag reports its students at the start and nobody at its end.
 */
import './groupings.css'
import clsx from 'clsx'
import { useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { dragRows } from '#ui-kit/legacy/lists/dragRows.ts'
import { StudentName } from '../roster/RosterStudentList.tsx'
import { Icon } from '../shell/blocks.tsx'

interface StudentRowsProps {
  label: string
  students: readonly StudentRecord[]
  selected: readonly StudentRecord[]
  onSelect: (students: StudentRecord[]) => void
  /** With the dragged students, and without any when the drag has ended. */
  onDrag: (students?: StudentRecord[]) => void
  /**
   * Without it the rows have no button for removal.
   */
  onRemove?: (student: StudentRecord) => void
}

/** Students who can be dragged or selected: one alone by the name, several by their boxes. */
export function StudentRows({ label, students, selected, onSelect, onDrag, onRemove }: StudentRowsProps) {
  const list = useRef<HTMLUListElement>(null)
  // Compared by id, as the same student may come as another object after the roster is read again.
  const isSelected = ({ id }: StudentRecord) => selected.some((student) => student.id === id)
  const startDrag = ({ target }: Event) => {
    // A drag can start on any element within a row, so the student is found by the row's
    // `data-id`.
    const dragged = students.find(({ id }) => id === (target as Element).closest<HTMLElement>('.item')?.dataset.id)
    // Dragging a selected student takes all selected ones along, in the order of the list. With
    // Ana and Cem selected, a drag on Cem moves both, and one on Ben moves Ben alone.
    if (dragged) onDrag(isSelected(dragged) ? students.filter(isSelected) : [dragged])
  }
  const latest = useRef({ startDrag, onDrag })
  // Runs after every render, so that a drag never works with the students or selection of an
  // earlier one.
  useEffect(() => {
    latest.current = { startDrag, onDrag }
  })
  useEffect(() => {
    // A cancelled drag ends like a finished one, or the caller would go on showing it.
    const end = () => latest.current.onDrag()
    // What `dragRows` returns serves as the effect's cleanup.
    return dragRows(list.current!, { onStart: (event) => latest.current.startDrag(event), onCancel: end, onEnd: end })
  }, [])

  const toggle = (student: StudentRecord) =>
    onSelect(isSelected(student) ? selected.filter(({ id }) => id !== student.id) : [...selected, student])
  return (
    <ul ref={list} className="ov-list" aria-label={label}>
      {students.map((student) => (
        <li
          key={student.id}
          className={clsx('item ov-student-row', isSelected(student) && 'k-state-selected')}
          data-id={student.id}
        >
          <Icon name="grip" className="ov-grip" />
          <label className="ov-check">
            <input
              type="checkbox"
              aria-label={formatUserFullname(student)}
              checked={isSelected(student)}
              onChange={() => toggle(student)}
            />
            <i />
          </label>
          {/* biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: the keyboard has the box */}
          <span className="ov-student-rows__name" onClick={() => onSelect([student])}>
            <StudentName student={student} size="small" />
          </span>
          {onRemove && (
            <Button
              buttonType={3}
              icon="p-icon-times"
              tooltip={stringFormat(lang.class.grouping.removeStudent, formatUserFullname(student))}
              action={() => onRemove(student)}
            />
          )}
        </li>
      ))}
    </ul>
  )
}
