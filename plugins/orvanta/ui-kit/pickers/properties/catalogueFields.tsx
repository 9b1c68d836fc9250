/*
 * Form fields for a subject with its grades, and for tags, which keep no values of their own: each
 * shows what its owner passes in and reports the next value through a callback. In between they
 * translate. What the subject box reports goes through `chosenCode`, which cuts it down to an id
 * and a name, and tags travel as one comma-separated string that is split for the control and
 * joined again on every change.
 */
import { useId } from 'react'
import type { RefCode } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FormRow } from '../../elements/form/FormRow.tsx'
import { GradeLevelsMultiselect, SubjectsCombobox } from './propertyPickers.ts'
import { TagsMultiselect } from './TagsMultiselect.tsx'

const texts = () => lang.assessmentBuilder.propertiesPanel.generalForm

/** A combo box also reports what is being typed. Only an entry counts, and an emptied field, which has an empty id. */
export function chosenCode(onChoose: (code: RefCode) => unknown): (value: unknown) => void {
  return (value) => {
    // `Object` makes an empty object of null and a wrapper without an id of a string, so
    // destructuring can't fail. Typing `geo` gives an empty id with a truthy value and is dropped;
    // an emptied field gives an empty id with a falsy value and is reported; `{ id: 'g', name:
    // 'Geography' }` passes by its id.
    const { id = '', name }: Partial<RefCode> = Object(value)
    if (id || !value) onChoose({ id, name })
  }
}

interface SubjectAndGradesProps {
  subject?: RefCode | null
  grades?: RefCode[]
  onSubjectChange: (subject: RefCode) => unknown
  onGradesChange: (grades: RefCode[]) => unknown
  labels?: { subject: string; grades: string; placeholder: string }
}

export function SubjectAndGrades({
  subject,
  grades = [],
  onSubjectChange,
  onGradesChange,
  labels,
}: SubjectAndGradesProps) {
  // One id serves both controls through a suffix, so two of these rows on a page don't share ids
  // and the grades label finds its own control.
  const id = useId()
  const config = { placeholder: labels?.placeholder ?? texts().assessmentDropdownPlaceHolder }
  return (
    <FormRow flexRow>
      <SubjectsCombobox
        id={`${id}subject`}
        label={labels?.subject ?? texts().assessmentSubject}
        value={subject?.id ? subject : ''}
        config={config}
        onChange={chosenCode(onSubjectChange)}
      />
      <div className="form-row">
        <label htmlFor={`${id}grades`}>{labels?.grades ?? texts().assessmentGrade}</label>
        <GradeLevelsMultiselect
          id={`${id}grades`}
          hideLabel
          value={grades}
          config={config}
          onChange={(chosen) => onGradesChange([...(chosen as RefCode[])])}
        />
      </div>
    </FormRow>
  )
}

interface TagsFieldProps {
  /** With commas between them. */
  tags?: string
  label?: string
  placeholder?: string
  disabled?: boolean
  onChange: (tags: string) => unknown
}

export function TagsField({
  tags,
  label = texts().assessmentTags,
  placeholder = texts().assessmentTagsPlaceHolder,
  disabled,
  onChange,
}: TagsFieldProps) {
  // Splitting an empty string would give one empty tag, hence the check.
  const list = tags ? tags.split(',') : []
  // Both picking and typing end here. With `a,b` held, typing ` b, c` yields `a,b,c`: spaces are
  // trimmed first, so that the Set sees both `b` as equal, and empty pieces are dropped. Tags that
  // differ in case stay apart.
  const report = (chosen: string[]) => onChange([...new Set(chosen.map((tag) => tag.trim()).filter(Boolean))].join(','))
  return (
    <TagsMultiselect
      id={useId()}
      label={label}
      disabled={disabled}
      value={list}
      config={{ placeholder }}
      onChange={(chosen) => report(chosen as string[])}
      onCreate={(typed) => report([...list, ...typed.split(',')])}
    />
  )
}
