/*
 * Turns a table of settings into the picker components that older screens look up by name. An
 * entry pairs a list source with the field shown as text and some flags, and goes through
 * `createOlderPicker` under its own key. The sources read from the reference, code and states
 * services or from the app's configuration, and the regions and roster types are shaped here
 * first. The tag input is a finished component and joins the exported map unchanged.
 */
import type { ComponentType } from 'react'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { DEFAULT_COUNTRY_ID } from '#foundation/constants/REFERENCE_TYPES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { refCodeService } from '#foundation/services/RefCodeService.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { StatesService } from '#foundation/services/StatesService.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { createOlderPicker, type PickerProps } from './createOlderPicker.tsx'
import { orderRegions } from './orderRegions.ts'
import { TagInput } from './TagInput.tsx'

/**
 * The browser's first preferred language decides which country leads, so "fr-CA" puts CA on top.
 * `navigator.language` steps in when the list of languages is missing or empty.
 */
const readRegions = async () =>
  orderRegions(await refCodeService.getCountries(), navigator.languages?.[0] ?? navigator.language)

async function listRosterTypes() {
  const { option1, option2 } = lang.core.classes.rosterType
  const names: Record<string, string> = { [ROSTER_TYPES.TEACHER]: option1, [ROSTER_TYPES.STUDENT]: option2 }
  // Keeps the configured order. An id without a label yields an empty array, which `flatMap`
  // drops, so no nameless choice appears.
  return AppConfig.getRosterTypes().flatMap((id) => (names[id] ? [{ id, name: names[id] }] : []))
}

/**
 * The state source takes a country: `undefined` falls back to the default one, while null or an
 * empty string would be passed on as given.
 */
const pickers = {
  'ov-grade-level-combobox': {
    list: { source: ReferenceDataService.reallyGetAllEducationLevels, isShared: true },
    textField: 'name',
  },
  'ov-roster-type-combobox': { list: { source: listRosterTypes }, textField: 'name', isDropdown: true },
  'ov-school-combobox': {
    list: {
      // The arrow function puts off reading the person's id until the list is asked for, instead
      // of when this module loads.
      source: () => ReferenceDataService.getAllSchoolsByUserId(UserContext.personId()),
      isShared: true,
      hasOwnNames: true,
    },
    textField: 'name',
  },
  'ov-grade-level-multiselect': {
    list: { source: ReferenceDataService.reallyGetAllEducationLevels, isShared: true },
    textField: 'name',
    isMultiple: true,
  },
  'ov-subject-combobox': {
    list: { source: ReferenceDataService.getAllSubjects, isShared: true },
    textField: 'title',
  },
  'ov-subject-multiselect': {
    list: { source: ReferenceDataService.getAllSubjects, isShared: true },
    textField: 'title',
    isMultiple: true,
  },
  'ov-region-multiselect': { list: { source: readRegions, isShared: true }, textField: 'name', isMultiple: true },
  'ov-region-combobox': { list: { source: refCodeService.getCountries, isShared: true }, textField: 'name' },
  'ov-language-combobox': { list: { source: refCodeService.getLanguages, isShared: true }, textField: 'name' },
  'ov-assignment-type-combobox': {
    list: { source: refCodeService.getAssignmentTypes, isShared: true },
    textField: 'name',
    isDropdown: true,
  },
  'ov-state-combobox': {
    list: { source: (country = DEFAULT_COUNTRY_ID) => StatesService.getStates(country), hasOwnNames: true },
    textField: 'name',
  },
}

/**
 * Derived from the table, so a new entry is typed by itself. The cast below needs it, because
 * `Object.fromEntries` forgets the exact keys.
 */
type PickerName = keyof typeof pickers

/** The pickers by the names that the older screens know them by. */
export const olderPickers = {
  ...(Object.fromEntries(
    Object.entries(pickers).map(([name, settings]) => [name, createOlderPicker(name, settings)]),
  ) as Record<PickerName, ComponentType<PickerProps>>),
  'ov-tag-input': TagInput,
}
