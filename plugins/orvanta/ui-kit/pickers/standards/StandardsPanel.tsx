/*
 * Keeps the search criteria and the attached standards together in one form state, and beside it
 * whether the results are open. Starting a search opens the results with the current criteria;
 * submitting them merges the ticked standards into the selection. Typing criteria changes only the
 * state, whereas a change of the selection also goes to the owner.
 */
import clsx from 'clsx'
import { useState } from 'react'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { StandardsSearchForm } from './StandardsSearchForm.tsx'
import { StandardsSearchResultsPanel } from './StandardsSearchResultsPanel.tsx'
import { mergeStandards, type StandardsForm, toFilter } from './standardsCriteria.ts'

export interface StandardsPanelProps {
  /** Read once, when the panel is created. */
  initialSelectedStandards?: StandardItem[] | null
  wrapperCls?: string
  /** Told of every change of the selection. */
  onFormChange?: (form: StandardsForm) => unknown
}

/** Searching and attaching standards inside a properties form. */
export function StandardsPanel({ initialSelectedStandards, wrapperCls, onFormChange }: StandardsPanelProps) {
  // The array is copied, so the state never shares it with the owner, and null becomes an empty
  // selection.
  const [form, setForm] = useState<StandardsForm>({ selectedStandardsList: [...(initialSelectedStandards ?? [])] })
  // Also disables the search form, so that the criteria stay put while their results are shown.
  const [showSearchPanel, setShowSearchPanel] = useState(false)

  const handleSelection = (next: StandardsForm) => {
    setForm(next)
    onFormChange?.(next)
  }
  const handleSubmit = (ticked: StandardItem[]) => {
    setShowSearchPanel(false)
    // Spreading the form keeps the criteria, so the owner receives them along with the merged
    // selection.
    handleSelection({ ...form, selectedStandardsList: mergeStandards(form.selectedStandardsList, ticked) })
  }
  return (
    <div className={clsx('ov-standards-panel ov-properties-panel--parent', wrapperCls)}>
      <StandardsSearchResultsPanel
        wrapperCls="ov-properties-form"
        floating
        visible={showSearchPanel}
        selectedList={form.selectedStandardsList}
        searchConfig={{ searchText: form.searchText, ...toFilter(form) }}
        closePanel={() => setShowSearchPanel(false)}
        onSearchDidSubmit={handleSubmit}
      />
      <StandardsSearchForm
        form={form}
        disableForms={showSearchPanel}
        searchCriteriaOnChange={setForm}
        selectedStandardsOnChange={handleSelection}
        onSearchDidClick={() => setShowSearchPanel(true)}
      />
    </div>
  )
}
