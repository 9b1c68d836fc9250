/*
 * Searches for the entries that usage is compared by and reports the whole new selection at each
 * change. The list is open while there is a text or while everything is listed after a press, so
 * this component controls the opening itself. Toggling, typing and choosing each adjust these two
 * conditions and start or end the search accordingly.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Dimension } from '#tenant-server/contract/reports.ts'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { type Entry, settleSelection, TEXT_FIELDS } from '../model/ReportFilters.ts'
import { ReportFilterService } from '../services/ReportFilterService.ts'
import { useSearch } from './useSearch.ts'

const PICKERS = {
  SCHOOL: { search: 'findSchoolsMulti', placeholder: 'schoolsMultiPlaceholder' },
  TEACHER: { search: 'findTeachersMulti', placeholder: 'teacherNamePlaceholder' },
  COURSE: { search: 'findCoursesMulti', placeholder: 'courseNamePlaceholder' },
  CLASS: { search: 'findSectionsByCodeMulti', placeholder: 'classCodePlaceholder' },
} as const

interface ReportMultiselectProps {
  dimension: Dimension
  value: readonly Entry[]
  /** Every entry has its `label`. */
  onSelectionDidChange: (chosen: Entry[]) => void
}

/** Chooses the schools, teachers, courses or classes that are compared. Of schools, only those that are searched are listed. */
export function ReportMultiselect({ dimension, value, onSelectionDidChange }: ReportMultiselectProps) {
  const texts = lang.report.filters.form
  const textField = TEXT_FIELDS[dimension]
  const { text, entries, busy, search, end } = useSearch(ReportFilterService[PICKERS[dimension].search])
  // True while the full list is shown at a press. It outlasts typing, so that an erased text leads
  // back to the full list.
  const [isListed, setListed] = useState(false)
  const { filter } = lang.core.empty.reactWidget
  const handleToggle = (isOpen: boolean) => {
    const listsAll = isOpen && dimension !== 'SCHOOL'
    setListed(listsAll)
    // A search that is running or a text that is already there must not be replaced by a search
    // for everything.
    if (listsAll && !text && !busy) void search('')
    if (!isOpen && text) end()
  }
  const handleTextChange = (typed: string) => {
    // The old search is ended before a new one begins. Erasing "lind" ends it and, if the full
    // list was open, searches with "". For schools `isListed` stays false, so erasing only ends
    // the search.
    if (!typed) end()
    if (typed || isListed) void search(typed)
  }
  const handleChange = (list: unknown) => {
    setListed(false)
    // `label` is set last and so replaces one that an entry already had. It comes from the text
    // field of this dimension, which gives entries of different kinds one common name.
    onSelectionDidChange(settleSelection(list as Entry[]).map((entry) => ({ ...entry, label: entry[textField] })))
  }
  return (
    <Field label={texts.compareUsageByOptions[dimension]} hint={texts[PICKERS[dimension].placeholder]}>
      {(named) => (
        <Multiselect
          {...named}
          data={entries}
          busy={busy}
          valueField="id"
          textField={textField}
          itemComponent={dimension === 'CLASS' ? ClassOption : undefined}
          value={value}
          filter={false}
          open={text !== '' || isListed}
          messages={{ emptyList: filter, emptyFilter: filter }}
          onTextChange={handleTextChange}
          onToggle={handleToggle}
          onChange={handleChange}
        />
      )}
    </Field>
  )
}

/**
 * A class may come without a `displayName`, and its title is shown then.
 */
function ClassOption({ item }: { item: unknown }) {
  const { displayName, title } = item as Entry
  return displayName ?? title
}
