/*
 * Provides the subject, grade and tag fields used to classify an item. The pickers underneath
 * report loosely typed values; the code here turns them into reference codes or a comma-separated
 * string before they reach the caller. No values are kept here, so the parent must pass each
 * change back in.
 */
import './views.css'
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { FormRow } from '#ui-kit/elements/form/FormRow.tsx'
import { GradeLevelsMultiselect, SubjectsCombobox } from '#ui-kit/pickers/properties/propertyPickers.ts'
import { TagsMultiselect } from '#ui-kit/pickers/properties/TagsMultiselect.tsx'
import type { RefCode } from '../model/Question.ts'

/**
 * A function, so that the texts are read at each render and not once when the module loads.
 */
const texts = () => lang.assessmentBuilder.propertiesPanel.generalForm

/** A combo box also reports what is being typed. Only an entry counts, and an emptied field, which has an empty id. */
export function chosenCode(onChoose: (code: RefCode) => unknown): (value: unknown) => void {
  return (value) => {
    // `Object` turns null and undefined into an empty object and a typed string into a wrapper
    // without an id, so the destructuring can't throw. Typing "Ma" gives an empty id with a
    // non-empty value and is ignored; clearing the field gives an empty value and reports the id
    // ''.
    const { id = '', name }: Partial<RefCode> = Object(value)
    if (id || !value) onChoose({ id, name })
  }
}

interface SubjectAndGradesProps {
  subject?: RefCode | null
  grades?: RefCode[]
  onSubjectChange: (subject: RefCode) => unknown
  onGradesChange: (grades: RefCode[]) => unknown
}

export function SubjectAndGrades({ subject, grades = [], onSubjectChange, onGradesChange }: SubjectAndGradesProps) {
  const id = useId()
  const config = { placeholder: texts().assessmentDropdownPlaceHolder }
  return (
    <FormRow flexRow>
      <SubjectsCombobox
        id={`${id}subject`}
        label={texts().assessmentSubject}
        value={subject?.id ? subject : ''}
        config={config}
        onChange={chosenCode(onSubjectChange)}
      />
      <div className="form-row">
        <label htmlFor={`${id}grades`}>{texts().assessmentGrade}</label>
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

/** `tags` has commas between them. */
export function TagsField({ tags, onChange }: { tags?: string; onChange: (tags: string) => unknown }) {
  // Splitting an empty string would give one empty tag, hence the check.
  const list = tags ? tags.split(',') : []
  // Trims, drops empty tags and removes duplicates, keeping the first of each. With the list at
  // "a,b", typing "b, c," reports "a,b,c".
  const report = (chosen: string[]) => onChange([...new Set(chosen.map((tag) => tag.trim()).filter(Boolean))].join(','))
  return (
    <TagsMultiselect
      id={useId()}
      label={texts().assessmentTags}
      value={list}
      config={{ placeholder: texts().assessmentTagsPlaceHolder }}
      onChange={(chosen) => report(chosen as string[])}
      onCreate={(typed) => report([...list, ...typed.split(',')])}
    />
  )
}
