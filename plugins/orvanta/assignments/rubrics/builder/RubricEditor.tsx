/*
 * Shows a rubric as an editable grid and passes toolbar commands, cell changes, an unlock or a
 * reset to the owner, which holds the rubric itself. The active cell, the focus request, the
 * visible views and the count of resets live here. A change travels as a function from the current
 * rubric to the next, so one that waited for an answer still lands on the latest grid. A command
 * gets the rubric and the active cell, and its result supplies the new grid, the next active cell
 * and the place to focus. While printing, the table gets no cell renderer and a print frame is
 * mounted beside it.
 */
import { useRef, useState } from 'react'
import { confirm } from '#drive/details/questions.tsx'
import type { Standard } from '#drive/services/DriveResource.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { useUndoOffer } from '#foundation/notices/useUndoOffer.ts'
import { hasContent, toHtml } from '#question-types/rules/plainText.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { PrintFrame } from '#ui-kit/media/PrintFrame.tsx'
import { changeCell, deleteColumn, deleteRow, NOWHERE, type Place, undelete } from '../model/editGrid.ts'
import type { GroomedRubric, RubricView } from '../model/Rubric.ts'
import { nameRatedWork } from '../nameRatedWork.ts'
import { RubricTable, type ShownCell } from '../table/RubricTable.tsx'
import { CellFields } from './CellFields.tsx'
import { type Command, RubricToolbar } from './RubricToolbar.tsx'

export interface RubricEditorProps {
  rubric: GroomedRubric
  panel?: boolean
  canPrint?: boolean
  printing?: boolean
  isModified?: boolean
  onPrompt: (panel: LegacyView) => void
  /** Gets a change to make, as a question may have been open while the rubric became another. */
  onRubricDidChange: (change: (rubric: GroomedRubric) => GroomedRubric) => void
  onPanelDidOpen: () => void
  onRubricWillPrint: () => void
  onRubricDidPrint: () => void
  onRubricDidReset: () => void
}

interface Confirmation {
  title: string
  message: string
  yes: string
  no: string
  isFinal?: boolean
}

/**
 * Maps the wording of the locale texts to the option names of `confirm`. Callers await it and go
 * on only if the answer is truthy.
 */
export const confirmWith = ({ title, message, yes, no, isFinal }: Confirmation) =>
  confirm({ title, msg: message, yesText: yes, noText: no, isFinal })

/** A rubric's grid, edited in place under its toolbar. */
export function RubricEditor({ rubric, onRubricDidChange, onPrompt, ...page }: RubricEditorProps) {
  // With row and column both -1 the row and column commands return undefined, so their buttons
  // stay disabled until a cell takes focus.
  const [active, setActive] = useState(NOWHERE)
  const [focusRequest, setFocusRequest] = useState<Place>()
  // The order counts: the first view is the one whose field takes a requested focus, and the one
  // named in the print address.
  const [visibleViews, setVisibleViews] = useState<RubricView[]>(['teacher'])
  /** After a reset all fields begin anew. */
  const [resets, setResets] = useState(0)
  /** On a slow line a teacher presses again before the question is there. */
  const isUnlocking = useRef(false)
  const { toolbar, table } = lang.rubric.builder
  const offer = useUndoOffer()

  const handleCommand = (command: Command) => {
    const edit = command({ rubric, active })
    if (!edit) return
    onRubricDidChange(() => edit.rubric)
    const { rowDeleted, columnDeleted } = toolbar.toolTips
    // Looked up by function identity, so this relies on the toolbar passing `deleteRow` and
    // `deleteColumn` themselves. The inserts come as arrow functions, find no text here and
    // withdraw an earlier undo offer.
    const told = new Map<Command, string>([
      [deleteRow, rowDeleted],
      [deleteColumn, columnDeleted],
    ]).get(command)
    // Keeps the grid from before and after the deletion. `undelete` compares the shape of the
    // current grid with the latter, so texts written since then survive, and after another
    // insertion or deletion that alters the shape nothing happens.
    const undo = () => onRubricDidChange((now) => undelete(now, { rubric, active }, edit.rubric))
    if (told) offer.undo(told, undo)
    else offer.withdraw()
    setActive(edit.active)
    // A separate object, so the request differs from the last one even when the numbers are equal,
    // as when column 0 is deleted and column 0 is active again.
    setFocusRequest({ ...edit.active })
  }

  const handleStandardsDidChange = async (row: number, standards?: Standard) => {
    // Only the teacher's text is replaced, so only that one is checked. Removing a standard passes
    // undefined and asks nothing.
    const overwrites = standards && hasContent(rubric.table[row]?.criteria.teacher)
    if (overwrites && !(await confirmWith({ ...table.standards.confirmation, isFinal: true }))) return
    const text = standards && { teacher: `<p>${toHtml(standards.standardText ?? standards.code ?? '')}</p>` }
    // Column -1 is the criteria cell. Without a standard `text` is undefined and spreads to
    // nothing, so the standard is cleared while the written text stays.
    onRubricDidChange((now) => changeCell(now, { row, column: -1 }, { standards, ...text }))
  }

  const handleUnlock = async () => {
    // A ref changes at once, whereas state would still show its old value to a second press before
    // the next render.
    if (isUnlocking.current) return
    isUnlocking.current = true
    const { confirmation } = toolbar.unlock
    try {
      // The lookup has to finish first because its result is part of the question. If it fails,
      // the refusal is shown and the rubric stays locked.
      const message = confirmation.message + (await nameRatedWork(rubric.id!))
      if (await confirmWith({ ...confirmation, message, isFinal: true }))
        onRubricDidChange((now) => ({ ...now, usedInGradedAssignment: false, deleteGradedRubrics: true }))
    } catch (failure) {
      showRefusal(failure, lang.core.loadFailure.description)
    } finally {
      // Runs after a refusal or a "no" as well; otherwise the button would do nothing from then
      // on.
      isUnlocking.current = false
    }
  }

  const handleReset = async () => {
    const { title, yesBtn: yes, noBtn: no } = lang.core.confirmation
    if (!(await confirmWith({ title, message: lang.assignment.rubrics.resetMessage, yes, no, isFinal: true }))) return
    page.onRubricDidReset()
    // The offer refers to the grid from before the reset, so it goes together with the active cell
    // and the focus request.
    offer.withdraw()
    setActive(NOWHERE)
    setFocusRequest(undefined)
    // The count is the table's key, so a new number makes React mount the table afresh and drop
    // the state held inside it.
    setResets(resets + 1)
  }

  const handleCellDidFocus = ({ row, column }: Place) => {
    // Setting an equal place would still be a new object and cause a needless render.
    if (row !== active.row || column !== active.column) setActive({ row, column })
    // The request is used up once a cell has focus. Left standing, it would be handed to that cell
    // again on later renders.
    setFocusRequest(undefined)
  }

  const renderCell = (cell: ShownCell) => {
    // With both views shown a place has a teacher and a student field, and only one may take the
    // focus. For views teacher and student and a request for row 1, column 0, the student field
    // gets undefined. Header cells, in row -1, pass whatever their view.
    const isFirstView = cell.row < 0 || cell.view === visibleViews[0]
    const isWanted = isFirstView && cell.row === focusRequest?.row && cell.column === focusRequest.column
    return (
      <CellFields
        cell={cell}
        lockdown={rubric.usedInGradedAssignment}
        focusRequest={isWanted ? focusRequest : undefined}
        onCellDidFocus={() => handleCellDidFocus(cell)}
        onCellDidChange={(changes) => onRubricDidChange((now) => changeCell(now, cell, changes))}
        onStandardsDidChange={(standard) => handleStandardsDidChange(cell.row, standard)}
        onPrompt={onPrompt}
      />
    )
  }

  return (
    <div className="ov-rubric-editor">
      <RubricToolbar
        {...page}
        edit={{ rubric, active }}
        visibleViews={visibleViews}
        onCommand={handleCommand}
        onViewDidChange={setVisibleViews}
        onRubricDidUnlock={handleUnlock}
        onRubricWillReset={handleReset}
      />
      <div className="ov-rubric-editor__sheet">
        {rubric.usedInGradedAssignment && (
          <p className="alert" role="status">
            <span className="p-icon-lock" aria-hidden />
            {lang.assignment.rubrics.locked}
          </p>
        )}
        <RubricTable
          key={resets}
          rubric={rubric}
          visibleViews={visibleViews}
          active={active}
          renderCell={page.printing ? undefined : renderCell}
        />
      </div>
      {page.printing && (
        <PrintFrame
          printerUrl={`?#/print-rubric/${rubric.id}?view=${visibleViews[0]}`}
          printerWrapperClass="rubric-table"
          onEntityDidPrint={page.onRubricDidPrint}
        />
      )}
    </div>
  )
}
