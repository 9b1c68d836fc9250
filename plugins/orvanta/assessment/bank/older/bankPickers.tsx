/*
 * Builds the pickers for a question's properties from a table. Each row names a list and its
 * options, and `createOlderPicker` makes a component of it under the row's key. The picker for
 * parent standards is written by hand and joins the others at the end.
 */
import type { ComponentType } from 'react'
import { refCodeService } from '#foundation/services/RefCodeService.ts'
import { TaxonomyService } from '#foundation/services/TaxonomyService.ts'
import { createOlderPicker, type PickerProps } from '#ui-kit/legacy/pickers/createOlderPicker.tsx'
import { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import { ANSWER_KIND_LIST, LEVEL_LIST, QUESTION_TYPE_LIST, SCORING_LIST } from '../detail/pickers.tsx'
import { ParentStandardsCombobox } from './ParentStandardsCombobox.tsx'

const categories = (taxonomyId: string) => ({
  list: {
    isShared: true,
    // An entry without a category comes before the fetched ones, so that the dropdown can also
    // stand for no choice.
    source: async () => [{ id: '', name: ' ' }, ...(await TaxonomyService.findCategories(taxonomyId))],
  },
  isDropdown: true,
})

/** `reloadData` names their category. */
const subCategories = {
  list: { needsContext: true, source: (categoryId = '') => TaxonomyService.findSubCategories(categoryId) },
  isMultiple: true,
}

/**
 * The keys serve as the pickers' names and, through `keyof typeof pickers`, as the type of
 * `bankPickers`, so a new row needs no other change. A row is spread after `textField` and could
 * replace it.
 */
const pickers = {
  'ov-activity-blooms-combobox': categories(ASSESSMENT_CONSTANTS.BLOOMS_ID),
  'ov-blooms-multiselect': subCategories,
  'ov-activity-dok-combobox': categories(ASSESSMENT_CONSTANTS.DOK_ID),
  'ov-dok-multiselect': subCategories,
  'ov-activity-level-combobox': { list: LEVEL_LIST, isDropdown: true },
  'ov-activity-response-combobox': {
    list: { source: refCodeService.getResponseTypes, isShared: true },
    isDropdown: true,
  },
  'ov-activity-score-combobox': { list: SCORING_LIST, isDropdown: true },
  'ov-activity-type-combobox': { list: QUESTION_TYPE_LIST, isDropdown: true },
  'ov-answer-option-combobox': { list: ANSWER_KIND_LIST },
}

/** The pickers of a question's properties, by the names that the older screens know them by. */
export const bankPickers = {
  ...(Object.fromEntries(
    Object.entries(pickers).map(([name, row]) => [name, createOlderPicker(name, { textField: 'name', ...row })]),
  ) as Record<keyof typeof pickers, ComponentType<PickerProps>>),
  'ov-activity-parent-standards-combobox': ParentStandardsCombobox,
}
