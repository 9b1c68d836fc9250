/*
 * Shows the form for a new class and saves it without a separate save button: choosing a type is
 * what submits. The typed values live in this component and flow down to ClassFields, which
 * reports changes back. ClassTypeChooser reports the chosen type, and saveNewClass checks the
 * name, saves and passes the saved class to the caller. While a save runs, the type being saved
 * also serves as the lock on the form.
 */
import { useEffect, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { type SectionRecord, yearFrom } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { PanelContainer } from '#ui-kit/elements/lists/PanelContainer.tsx'
import { useUnsaved } from '#ui-kit/modals/useUnsaved.ts'
import { ClassService } from '../services/ClassService.ts'
import { type ClassBasics, ClassFields, toSectionFields } from './ClassFields.tsx'
import { ClassTypeChooser } from './ClassTypeChooser.tsx'

interface ClassCreatePanelProps {
  onClassDidCreate: (savedClass: SectionRecord) => void
  onCancelDidClick: () => void
}

/** Asks for a name, and makes the class as soon as its type is chosen. */
export function ClassCreatePanel({ onClassDidCreate, onCancelDidClick }: ClassCreatePanelProps) {
  const [values, setValues] = useState<ClassBasics>({ name: '', subjectId: '', gradeLevelId: '' })
  const [displayNameError, setDisplayNameError] = useState(false)
  const [savingType, setSavingType] = useState<string>()
  // One filled field is enough to count as unsaved work.
  const endGuard = useUnsaved(Boolean(values.name || values.subjectId || values.gradeLevelId))
  const body = useRef<HTMLDivElement>(null)
  // Takes the first input inside the body, so the name must remain the first field that
  // ClassFields renders.
  const focusName = () => body.current?.querySelector('input')?.focus()
  useEffect(focusName, [])
  const { create, form } = lang.class.teacher.createEditClass

  const handleChange = (changes: Partial<ClassBasics>) => {
    setValues((last) => ({ ...last, ...changes }))
    // Only a change of the name clears its error; choosing a subject or grade level leaves it
    // standing.
    if ('name' in changes) setDisplayNameError(false)
  }
  // The type buttons are enabled by any non-empty name, so a name of spaces only is caught here:
  // it sets the error and puts the cursor back in the field.
  const saveNewClass = async (id: string) => {
    if (savingType) return
    if (!values.name.trim()) {
      setDisplayNameError(true)
      return focusName()
    }
    setSavingType(id)
    try {
      const section = {
        id: '',
        editable: true,
        ...toSectionFields(values),
        ...yearFrom(schoolNow()),
        rosterType: { id },
      }
      const savedClass = await ClassService.saveClassDetails(section)
      // The values are still filled in at this point, so the guard has to end before the caller is
      // told and perhaps leaves the form.
      endGuard()
      onClassDidCreate(savedClass)
    } catch (failure) {
      showRefusal(failure, form.errors.save)
      // Unlocks the form with its values kept, so the user can try again. After a success the lock
      // stays on.
      setSavingType(undefined)
    }
  }
  return (
    <PanelContainer title={create.panelHeader} wrapperCls="ov-card ov-class-sheet">
      {/* What is typed while the class is made would go with the form. */}
      <div ref={body} className="ov-stack" inert={Boolean(savingType)}>
        <ClassFields values={values} displayNameError={displayNameError} onChange={handleChange} />
        <p className="ov-class-note p-icon-info-circle">{create.classDetailInfo}</p>
        <h2 className="ov-class-label">{create.chooseType}</h2>
        <ClassTypeChooser disableBtns={!values.name} savingType={savingType} onTypeDidClick={saveNewClass} />
        <div className="ov-buttons mod-end">
          <Button text={form.cancelActionTxt} action={() => onCancelDidClick()} />
        </div>
      </div>
    </PanelContainer>
  )
}
