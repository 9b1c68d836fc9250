/*
 * Draws the criteria of a search and the standards selected so far, and keeps no copy of either,
 * as both come in with `form`. A changed field goes through `changeCriteria`, a removed standard
 * through `remove`, and each hands the owner a whole new form; nothing changes on the screen until
 * that form comes back as a prop. The button and Enter in a field both call `onSearchDidClick`
 * with no arguments, so the owner searches with the form that it holds.
 */
import { useId, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { StringFormatter } from '#foundation/locale/StringFormatter.ts'
import { Button } from '../../elements/buttons/Button.tsx'
import { IconButton } from '../../elements/buttons/IconButton.tsx'
import { FormInput } from '../../elements/inputs/FormInput.tsx'
import {
  GradeLevelsMultiselect,
  StandardsSetDropdown,
  StandardsSubsetDropdown,
  SubjectsCombobox,
} from '../properties/propertyPickers.ts'
import { StandardWording } from './StandardsListItem.tsx'
import { searchOnEnter } from './searchOnEnter.ts'
import { changeCriteria, idOf, type StandardsCriteria, type StandardsForm } from './standardsCriteria.ts'

export interface StandardsSearchFormProps {
  form: StandardsForm
  /** The results lie over the form. */
  disableForms?: boolean
  searchCriteriaOnChange: (form: StandardsForm) => unknown
  selectedStandardsOnChange: (form: StandardsForm) => unknown
  onSearchDidClick: () => unknown
}

/** The criteria of a search, and the standards that are selected so far. */
export function StandardsSearchForm(props: StandardsSearchFormProps) {
  const { form, disableForms = false, searchCriteriaOnChange, selectedStandardsOnChange, onSearchDidClick } = props
  // The defaults stand in for undefined only. A subject that was cleared to null gets past them,
  // which is why its field falls back to an empty string once more.
  const { searchText = '', set, subset, educationLevelIds = [], subject, selectedStandardsList: selected } = form
  const id = useId()
  const element = useRef<HTMLDivElement>(null)
  // Gives a field its id, its disabled state and its `onChange`. It is spread first, so a prop
  // written after it wins, as the subset's own `disabled` does while no set is chosen.
  const field = (key: keyof StandardsCriteria) => ({
    id: `${id}${key}`,
    disabled: disableForms,
    // Starts from the form of this render and lets `changeCriteria` keep set and subset in step:
    // choosing the set "state" over "starter" also turns the subset to null.
    onChange: (value: unknown) => searchCriteriaOnChange(changeCriteria(form, { [key]: value })),
  })
  // Leaves the criteria as they are and drops the standard by its id.
  const remove = (removedId: string) => {
    selectedStandardsOnChange({ ...form, selectedStandardsList: selected.filter(({ id }) => id !== removedId) })
    // The button that was pressed leaves the page with its entry and would take the focus along,
    // so the focus moves to the search button first.
    element.current?.querySelector<HTMLElement>('.ov-standards-form__search')?.focus()
  }
  const texts = lang.elementPropertiesComponents.formPanels
  // Held apart because the text input reports an event where the pickers report a value; its
  // `onChange` below unwraps the text and then calls this one.
  const words = field('searchText')
  return (
    <div
      ref={element}
      className="ov-standards-form"
      inert={disableForms}
      onKeyDownCapture={(event) => searchOnEnter(event, onSearchDidClick)}
    >
      <FormInput
        {...words}
        label={texts.standardsSearchLabel}
        value={searchText}
        maxLength={500}
        enterKeyHint="search"
        onChange={({ target }) => words.onChange(target.value)}
      />
      <div className="ov-standards-form__criteria">
        <StandardsSetDropdown {...field('set')} value={idOf(set)} clearable />
        <StandardsSubsetDropdown
          {...field('subset')}
          disabled={disableForms || !idOf(set)}
          value={idOf(subset)}
          jurisdictionID={idOf(set)}
          clearable
        />
        <GradeLevelsMultiselect {...field('educationLevelIds')} value={educationLevelIds} />
        <SubjectsCombobox {...field('subject')} label={texts.selectSubjectLabel} value={subject ?? ''} />
      </div>
      <Button
        wrapperCls="ov-standards-form__search"
        icon="p-icon-search"
        text={texts.searchLbl}
        disabled={disableForms}
        action={() => onSearchDidClick()}
      />
      <div className="ov-standards-form__selected">
        <span id={`${id}selected`} className="ov-form-element__label">
          {texts.selectedStandardsLabel}
        </span>
        {selected.length === 0 && <p className="help-block">{lang.standards.input.none}</p>}
        <ul aria-labelledby={`${id}selected`}>
          {selected.map((standard) => (
            <li key={standard.id} className="ov-standards-list-item">
              <StandardWording standard={standard} />
              <IconButton
                icon="p-icon-times"
                label={StringFormatter.format(lang.standards.input.remove, standard.code)}
                disabled={disableForms}
                onClick={() => remove(standard.id)}
              />
            </li>
          ))}
        </ul>
      </div>
    </div>
  )
}
