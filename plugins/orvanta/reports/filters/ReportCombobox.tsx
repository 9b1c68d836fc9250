/*
 * Searches for one teacher, class or course while text is typed, and reports both the text and the
 * final choice through `onChange`. The value comes back from the parent: a string is searched for,
 * while an entry or nothing leads to a search with an empty text. `PICKERS` ties each kind to its
 * search method, its text field and its labels.
 */
import { useEffect, useEffectEvent } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Combobox } from '#ui-kit/elements/choices/Combobox.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { ReportFilterService } from '../services/ReportFilterService.ts'
import { chosen, type Typed } from './FiltersStore.ts'
import { useSearch } from './useSearch.ts'

/**
 * The literal types kept by `as const` let these strings index the service and the texts with type
 * checks.
 */
const PICKERS = {
  teacher: {
    search: 'findTeachers',
    textField: 'fullName',
    label: 'teacherLbl',
    placeholder: 'teacherNamePlaceholder',
  },
  section: {
    search: 'findSectionsByCode',
    textField: 'displayName',
    label: 'classLbl',
    placeholder: 'classCodePlaceholder',
  },
  course: { search: 'findCourses', textField: 'name', label: 'courseLbl', placeholder: 'courseNamePlaceholder' },
} as const

interface ReportComboboxProps {
  kind: keyof typeof PICKERS
  value: Typed
  onChange: (value: Typed) => void
}

/** Chooses one teacher, class or course. Until an entry is chosen, its value is the typed text, and its list what matches that. */
export function ReportCombobox({ kind, value, onChange }: ReportComboboxProps) {
  const texts = lang.report.filters.form
  const { textField, label, placeholder } = PICKERS[kind]
  const { entries, busy, search } = useSearch(ReportFilterService[PICKERS[kind].search])
  const { filter } = lang.core.empty.reactWidget
  const entry = chosen(value)
  // As an effect event it can be called from the effect without being one of its dependencies, so
  // a new `search` function doesn't start another search.
  const list = useEffectEvent(search)
  const typed = typeof value === 'string' ? value : ''
  // Runs once at the start and then when the text differs. Typing "sci" searches for it; choosing
  // an entry turns the text into "" and fetches the unfiltered list for the next opening.
  useEffect(() => void list(typed), [typed])
  return (
    <Field label={texts[label]} hint={kind === 'course' ? texts.courseHint : undefined}>
      {(named) => (
        <Combobox
          {...named}
          data={entries}
          busy={busy}
          valueField="id"
          textField={textField}
          // The class of a saved report has only its title.
          value={entry ? { [textField]: entry.title, ...entry } : (value ?? null)}
          filter={false}
          placeholder={texts[placeholder]}
          messages={{ emptyList: filter, emptyFilter: filter }}
          onChange={(next) => onChange(next as Typed)}
        />
      )}
    </Field>
  )
}
