/*
 * Edits an existing class: name, subject, grade level, dates and, where there is a choice, roster
 * type and school. The record is turned into flat form values by toValues, and back into the shape
 * of a record by toSection. Both directions are also used to find out what has changed, so the two
 * functions have to stay in step. Submitting sends only the changed fields with the id, then
 * announces the saved class through an event.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { changedFields } from '#foundation/utils/changedFields.ts'
import { formatDay, parseDay, type SectionRecord } from '#tenant-server/contract/classes.ts'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { olderPickers } from '#ui-kit/legacy/pickers/olderPickers.ts'
import { DatePicker } from '#ui-kit/pickers/dates/DatePicker.tsx'
import { ClassService } from '../services/ClassService.ts'
import { ErrorBlock } from '../shell/blocks.tsx'
import { countStudents, isHandKept } from '../shell/classRules.ts'
import { type ClassBasics, ClassFields, toSectionFields } from './ClassFields.tsx'

const RosterTypePicker = olderPickers['ov-roster-type-combobox']
const SchoolPicker = olderPickers['ov-school-combobox']

/**
 * The dates are numbers here, so that they can be compared, and null when there is none. In the
 * record they are in the form that parseDay reads and formatDay writes.
 */
interface Values extends ClassBasics {
  start: number | null
  end: number | null
  rosterTypeId: string
  schoolId: string
}

/** The settings of an existing class. */
export class ClassEditForm extends FormPanel {
  declare classInfo: SectionRecord
  /**
   * Declared only for the type: no field is created that could overwrite a value set during
   * construction. It is filled in init.
   */
  declare values: Values

  override get EVENTS() {
    return { ...super.EVENTS, MODULE_UPDATE_TREE: 'module:updatetree' }
  }

  override get elementCls(): string {
    return 'ov-card ov-class-sheet'
  }

  override init(options: object): void {
    super.init(options)
    // Has to follow super.init, since it reads classInfo from the instance.
    this.values = toValues(this.classInfo)
  }

  override isDirty(): boolean {
    // The comparison as text depends on the order of keys. It holds because toValues lays them
    // down in one order and later changes overwrite existing keys in place. Typing a letter and
    // deleting it again makes the form clean.
    return JSON.stringify(this.values) !== JSON.stringify(toValues(this.classInfo))
  }

  override _onPrimaryActionClick(): void {
    const { name, start, end } = this.values
    // Set before the checks, because the errors in the form are shown only after an attempt to
    // submit.
    this.wasSubmitted = true
    // Equal dates pass, so a class may start and end on the same day; an end before the start does
    // not.
    if (!name.trim() || start === null || end === null || end < start) return
    // The original goes through the same two conversions as the edited values, so a difference in
    // notation alone does not count as a change. The id is in neither of them and is added
    // afterwards, so that the service knows which class is meant.
    const section = {
      ...changedFields(toSection(this.values), toSection(toValues(this.classInfo))),
      id: this.classInfo.id,
    }
    void this.submit(async () => {
      // The event is triggered only after the save has resolved, so its listeners get the record
      // that the server returned.
      this.trigger(this.EVENTS.MODULE_UPDATE_TREE, { savedClass: await ClassService.saveClassDetails(section) })
    }, this.lang.class.teacher.createEditClass.form.errors.save)
  }

  /**
   * The roster type can be changed only in a class that is kept by hand and has no students. For
   * other classes the picker is left out, and the loaded type stays in the values unchanged.
   */
  override _tplContent(): ReactNode {
    const { createEditClass, dashboard } = this.lang.class.teacher
    const { form, create } = createEditClass
    const { values, wasSubmitted, classInfo } = this
    const { start, end } = values
    const change = (changes: Partial<Values>) => {
      this.values = { ...this.values, ...changes }
    }
    // False when both dates are present and in order. A missing date is reported before the order
    // is looked at.
    const dateError =
      start === null || end === null ? form.errors.dateRequired : end < start && this.lang.class.refusals.dates
    return (
      <PanelFrame {...this.frame} title={create.panelHeader} submitText={form.saveActionTxt}>
        <ClassFields values={values} displayNameError={wasSubmitted && !values.name.trim()} onChange={change} />
        <div className="ov-class-pair">
          <DatePicker
            label={dashboard.classSummary.startDateLabel}
            value={start}
            onChange={(day) => change({ start: day })}
          />
          <DatePicker
            label={dashboard.classSummary.endDateLabel}
            value={end}
            onChange={(day) => change({ end: day })}
          />
        </div>
        {wasSubmitted && dateError && <ErrorBlock>{dateError}</ErrorBlock>}
        {isHandKept(classInfo) && countStudents(classInfo) === 0 && (
          <Field label={form.rosterTypeLabel}>
            {(control) => (
              <>
                <RosterTypePicker
                  {...control}
                  placeholder={this.lang.core.classes.rosterType.placeholder}
                  value={values.rosterTypeId}
                  onChange={(id) => id && change({ rosterTypeId: String(id) })}
                />
                <p className="ov-class-note">{form.rosterTypeHint}</p>
              </>
            )}
          </Field>
        )}
        <SchoolField value={values.schoolId} onChange={(schoolId) => change({ schoolId })} />
      </PanelFrame>
    )
  }
}

/** Only a teacher of several schools has a choice. */
function SchoolField({ value, onChange }: { value: string; onChange: (id: string) => void }) {
  // The empty default covers the time before the schools have arrived, when the picker stays
  // hidden.
  const { value: schools = [] } = useLoaded('', () =>
    ReferenceDataService.getAllSchoolsByUserId(UserContext.personId()),
  )
  // Hiding the picker does not touch the school in the form's values.
  if (schools.length < 2) return null
  return (
    <Field label={lang.class.teacher.createEditClass.form.schoolLabel}>
      {(control) => <SchoolPicker {...control} value={value} onChange={(id) => onChange(String(id))} />}
    </Field>
  )
}

/**
 * A missing date becomes undefined instead of being formatted.
 */
function toSection({ start, end, rosterTypeId, schoolId, ...basics }: Values) {
  return {
    ...toSectionFields(basics),
    startDate: start === null ? undefined : formatDay(start),
    endDate: end === null ? undefined : formatDay(end),
    rosterType: { id: rosterTypeId },
    school: { id: schoolId },
  }
}

/**
 * Subject, grade level and school may lack an id, which becomes an empty string, the same value
 * that an untouched picker has in a new class.
 */
function toValues({ title, subject, educationLevel, startDate, endDate, rosterType, school }: SectionRecord): Values {
  return {
    name: title,
    subjectId: subject.id ?? '',
    gradeLevelId: educationLevel.id ?? '',
    start: parseDay(startDate),
    end: parseDay(endDate),
    rosterTypeId: rosterType.id,
    schoolId: school.id ?? '',
  }
}
