/*
 * Declares the pickers of the properties forms as data for `createPropertyPicker`: which control
 * to draw, where its list comes from, and how it behaves until that list arrives. Lists marked
 * `needsContext` wait for a value that `contextOf` takes from the owner's props, which is how a
 * subset follows its set and a subcategory its category. Labels and settings are functions called
 * at each draw. The taxonomy pickers share two factories at the end, usable before their place in
 * the text because function declarations are hoisted.
 */
import { TAXONOMIES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { RefCodeService } from '#foundation/services/RefCodeService.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import { TaxonomyService } from '#foundation/services/TaxonomyService.ts'
import { FormCombobox } from '../../elements/choices/FormCombobox.tsx'
import { FormDropdown } from '../../elements/choices/FormDropdown.tsx'
import { FormMultiselect } from '../../elements/choices/FormMultiselect.tsx'
import { createPropertyPicker, listMessages } from './createPropertyPicker.tsx'

/**
 * A function, as a constant would fix the words at import, when `lang` may still be empty.
 */
const texts = () => lang.elementPropertiesComponents.formPanels
const pleaseSelect = () => ({ placeholder: texts().pleaseSelectPlaceholder })

export const GradeLevelsMultiselect = createPropertyPicker({
  id: 'grade-levels-multiselect-unique-id',
  Field: FormMultiselect,
  list: { source: () => ReferenceDataService.reallyGetAllEducationLevels() },
  whileLoading: 'texts',
  // A label given here wins over the owner's `label` prop; an owner that wants other words has to
  // hide it and draw its own, as `SubjectAndGrades` does.
  label: () => texts().selectGradesLabel,
  settings: pleaseSelect,
})

export const SubjectsCombobox = createPropertyPicker({
  id: 'subjects-combobox-unique-id',
  Field: FormCombobox,
  list: {
    // Pickers show the `name` of an entry, but subjects carry their text in `title`, so it is
    // copied. The other fields stay and reach the owner with the choice.
    source: async () => (await ReferenceDataService.getAllSubjects()).map((one) => ({ ...one, name: one.title })),
  },
  whileLoading: 'texts',
  settings: () => ({ ...pleaseSelect(), suggest: true }),
})

export const StandardsSetDropdown = createPropertyPicker({
  id: 'standards-set-dropdown-unique-id',
  Field: FormDropdown,
  list: { source: () => StandardsService.getJurisdictions(), hasOwnNames: true },
  whileLoading: 'disabled',
  label: () => texts().standardSetLabel,
  settings: pleaseSelect,
})

export const StandardsSubsetDropdown = createPropertyPicker<{ jurisdictionID?: string }>({
  id: 'standards-set-dropdown-unique-id',
  Field: FormDropdown,
  list: { source: (set = '') => StandardsService.getStandards(set), needsContext: true, hasOwnNames: true },
  // Another set means another list: going from `a` to `b` asks again, while drawing `a` twice asks
  // once.
  contextOf: ({ jurisdictionID }) => jurisdictionID,
  whileLoading: 'disabled',
  label: () => texts().selectStandardsLabel,
  // These settings are spread after the picker's defaults, so `title` replaces `name` as the text
  // field. Until the subsets have arrived the placeholder asks for a set first; the field is
  // locked during that time.
  settings: (loaded) => ({
    textField: 'title',
    placeholder: loaded ? texts().pleaseSelectPlaceholder : texts().StandardsSubsetDropdownPlaceholder,
  }),
})

export const AssessmentTypeComboBox = createPropertyPicker({
  id: 'assessment-type-combobox',
  Field: FormCombobox,
  list: { source: () => RefCodeService.getAssessmentTypes() },
  whileLoading: 'disabled',
  // A picker that is disabled while loading gets no list messages by itself. As it can't be opened
  // before its list is there, the texts for a loaded list are always the right ones.
  settings: () => ({ messages: listMessages(true) }),
})

export const LanguageCombobox = createPropertyPicker({
  id: 'change-me',
  Field: FormCombobox,
  list: { source: () => RefCodeService.getLanguages() },
  whileLoading: 'texts',
  settings: () => ({ suggest: true }),
})

export const CountriesMultiSelect = createPropertyPicker({
  id: 'change-me',
  Field: FormMultiselect,
  list: { source: () => RefCodeService.getCountries() },
  whileLoading: 'disabled',
})

export const RegionsMultiselect = createPropertyPicker({
  id: 'regions-multiselect',
  Field: FormMultiselect,
  list: { source: () => RefCodeService.getCountries() },
  whileLoading: 'texts',
})

export const BloomsDropDown = categoryPicker('blooms-taxonomy-unique-id', TAXONOMIES.BLOOMS, 'bloomsTaxLabel')
export const BloomsSubCategoryMultiSelect = subCategoryPicker('blooms-sub-cat-multiselect-unique-id')
export const DepthOfKnowledgeDropDown = categoryPicker(
  'dok-taxonomy-unique-id',
  TAXONOMIES.DEPTH_OF_KNOWLEDGE,
  'dokLabel',
)
export const DepthOfKnowledgeSubCategoryMultiSelect = subCategoryPicker('dok-sub-cat-multiselect-unique-id')

/** Shows the category whose id is `selectedItem`, else the blank entry. */
function categoryPicker(id: string, taxonomyId: string, label: 'bloomsTaxLabel' | 'dokLabel') {
  return createPropertyPicker<{ selectedItem?: string | null }>({
    id,
    Field: FormDropdown,
    list: { source: () => TaxonomyService.findCategories(taxonomyId) },
    whileLoading: 'disabled',
    label: () => texts()[label],
    clearable: true,
    // The list passed in already begins with the blank entry. Given `apply`, the search returns
    // that category; an unknown id, or any `value`, leads to the first entry, and an empty list to
    // an empty string. The first entry is the blank one only while `clearable` holds: an owner
    // that turns it off gets the first category there.
    shown: ({ value, selectedItem }, categories) =>
      (!value && categories.find((one) => 'id' in one && one.id === selectedItem)) || (categories[0] ?? ''),
    settings: pleaseSelect,
  })
}

function subCategoryPicker(id: string) {
  return createPropertyPicker<{ taxonomyCategoryId?: string | null }>({
    id,
    Field: FormMultiselect,
    list: { source: (category = '') => TaxonomyService.findSubCategories(category), needsContext: true },
    // An owner may say null for no category, but `contextOf` can express that only as undefined.
    contextOf: ({ taxonomyCategoryId }) => taxonomyCategoryId ?? undefined,
    whileLoading: 'texts',
    label: () => '',
    settings: pleaseSelect,
  })
}
