/*
 * Draws the name, subject and grade level fields shared by the two class forms, and converts their
 * values for saving. The component keeps no state: it shows the values it is given and reports
 * each edit as a partial change, which the form that owns the values merges in.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { LONGEST_TITLE } from '#tenant-server/contract/classes.ts'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { olderPickers } from '#ui-kit/legacy/pickers/olderPickers.ts'

/**
 * Looked up once when the module loads, so the component type stays the same between renders and
 * the picker is not mounted anew.
 */
const ClassSubjectCombobox = olderPickers['ov-subject-combobox']
const ClassGradeLevelCombobox = olderPickers['ov-grade-level-combobox']

export interface ClassBasics {
  name: string
  subjectId: string
  gradeLevelId: string
}

interface ClassFieldsProps {
  values: ClassBasics
  displayNameError?: boolean
  /**
   * Gets only the field that was edited, such as a name alone; the receiver must merge it and not
   * replace its values with it.
   */
  onChange: (changes: Partial<ClassBasics>) => void
}

/** What the forms of a new and of an existing class both ask. */
export const ClassFields = observer(function ClassFields({ values, displayNameError, onChange }: ClassFieldsProps) {
  const { form } = lang.class.teacher.createEditClass
  return (
    <>
      <TextField
        label={form.classNameLabel}
        placeholder={form.classNamePlaceholder}
        required
        autoComplete="off"
        maxLength={LONGEST_TITLE}
        value={values.name}
        error={displayNameError ? form.errors.classNameRequired : undefined}
        onChange={(name) => onChange({ name })}
      />
      <div className="ov-class-pair">
        <Field label={`${form.subjectLabel} ${form.optional}`}>
          {(control) => (
            <ClassSubjectCombobox
              {...control}
              placeholder={form.subjectPlaceholder}
              value={values.subjectId}
              onChange={(id) => onChange({ subjectId: String(id) })}
            />
          )}
        </Field>
        <Field label={`${form.gradeLevelLabel} ${form.optional}`}>
          {(control) => (
            <ClassGradeLevelCombobox
              {...control}
              placeholder={form.gradeLevelPlaceholder}
              value={values.gradeLevelId}
              onChange={(id) => onChange({ gradeLevelId: String(id) })}
            />
          )}
        </Field>
      </div>
    </>
  )
})

/**
 * The name goes out as typed, without trimming. An empty choice never leaves as an empty string: a
 * missing subject becomes an object with an undefined id, a missing grade level is undefined as a
 * whole.
 */
export function toSectionFields({ name, subjectId, gradeLevelId }: ClassBasics) {
  return {
    title: name,
    subject: { id: subjectId || undefined },
    educationLevel: gradeLevelId ? { id: gradeLevelId } : undefined,
  }
}
