/*
 * Draws the search fields and keeps what was entered as one criteria object. A change in a field
 * passes through `changeCriteria`, is stored for the next render and goes to the owner at once, so
 * a search that follows directly already has it. The chosen set is also the context from which the
 * list of subsets is read. Starting a search is left to the owner, through `onSearch`.
 */
import { useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import { FormCombobox } from '#ui-kit/elements/choices/FormCombobox.tsx'
import { FormInput } from '#ui-kit/elements/inputs/FormInput.tsx'
import { olderPickers } from '#ui-kit/legacy/pickers/olderPickers.ts'
import { searchOnEnter } from '#ui-kit/pickers/standards/searchOnEnter.ts'
import { changeCriteria, idOf, type StandardsCriteria } from '#ui-kit/pickers/standards/standardsCriteria.ts'
import { useReferenceList } from '#ui-kit/pickers/useReferenceList.ts'

interface StandardsCriteriaFieldsProps {
  /**
   * Gets the whole criteria after a change, not just the part that changed.
   */
  onCriteriaDidChange: (criteria: StandardsCriteria) => void
  onSearch: () => void
}

/**
 * Both descriptions stand outside the component, so `useReferenceList` gets the same objects on
 * each render.
 */
const SETS = { source: () => StandardsService.getJurisdictions() }
const SUBSETS = { source: (set = '') => StandardsService.getStandards(set), needsContext: true }
const { 'ov-subject-combobox': SubjectCombobox, 'ov-grade-level-multiselect': GradeMultiselect } = olderPickers

/** The fields of the search panel. */
export function StandardsCriteriaFields({ onCriteriaDidChange, onSearch }: StandardsCriteriaFieldsProps) {
  // A prefix for the ids that tie labels to fields; two forms on one page don't clash.
  const id = useId()
  const [criteria, setCriteria] = useState<StandardsCriteria>({})
  // `change` holds just the keys that were edited: typing "abc" gives `{ searchText: 'abc' }`,
  // which is merged with the criteria of this render. The owner gets the same `next` that is
  // stored, without waiting for a render.
  const onChange = (change: StandardsCriteria) => {
    const next = changeCriteria(criteria, change)
    setCriteria(next)
    onCriteriaDidChange(next)
  }
  const sets = useReferenceList(SETS)
  // Another set means another context for this list, while the list of sets has none.
  const subsets = useReferenceList(SUBSETS, idOf(criteria.set))
  const texts = lang.standards.filter
  const { subjectPlaceholder, gradeLevelPlaceholder } = lang.drive.details.form
  // The parts that both comboboxes share. The empty text stands for no choice, so `value` is
  // defined from the first render on.
  const choice = (key: 'set' | 'subset') => ({
    id: `${id}${key}`,
    value: criteria[key] ?? '',
    onChange: (value: unknown) => onChange({ [key]: value }),
  })
  const completing = { valueField: 'id', suggest: true }
  // The key handler listens in the capture phase, so it sees Enter before the fields' own handlers
  // do. The last two fields report bare ids, which are wrapped to fit the criteria: `['3', '4']`
  // becomes `[{ id: '3' }, { id: '4' }]`.
  return (
    <div className="ov-standards-form" onKeyDownCapture={(event) => searchOnEnter(event, onSearch)}>
      <FormInput
        id={`${id}words`}
        label={texts.wordsLbl}
        placeholder={texts.standardSearchPlaceholder}
        maxLength={500}
        enterKeyHint="search"
        onChange={({ target }) => onChange({ searchText: target.value })}
      />
      <FormCombobox
        {...choice('set')}
        label={texts.jurisdictionLbl}
        config={{
          ...completing,
          data: sets.items,
          textField: 'name',
          busy: sets.isLoading,
          placeholder: texts.jurisdictionPlaceholder,
        }}
      />
      <FormCombobox
        {...choice('subset')}
        label={texts.standardsLbl}
        config={{
          ...completing,
          data: subsets.items,
          textField: 'title',
          busy: subsets.isLoading,
          disabled: !subsets.isAsked && !subsets.loaded,
          placeholder: subsets.loaded ? undefined : texts.standardsPlaceholder,
        }}
      />
      <div className="form-row">
        <label htmlFor={`${id}subject`}>{texts.subjectLbl}</label>
        <SubjectCombobox
          id={`${id}subject`}
          aria-label={texts.subjectLbl}
          placeholder={subjectPlaceholder}
          onChange={(id) => onChange({ subject: { id: String(id) } })}
        />
      </div>
      <div className="form-row">
        <label htmlFor={`${id}grades`}>{texts.gradeLbl}</label>
        <GradeMultiselect
          id={`${id}grades`}
          aria-label={texts.gradeLbl}
          placeholder={gradeLevelPlaceholder}
          onChange={(ids) => onChange({ educationLevelIds: (ids as string[]).map((id) => ({ id })) })}
        />
      </div>
    </div>
  )
}
