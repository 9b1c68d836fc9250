/*
 * Makes four ready pickers from one factory, each joining a back-end list to a control and to the
 * fields that hold an item's text and id. Sources and texts are functions, so loading the module
 * neither asks the back-end nor reads a text before `lang` is filled.
 */
import { lang } from '#foundation/locale/lang.ts'
import { refCodeService } from '#foundation/services/RefCodeService.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { Multiselect } from '../../elements/choices/Multiselect.tsx'
import { PickerCombobox } from '../../elements/choices/PickerCombobox.tsx'
import { createReferencePicker } from '../createReferencePicker.tsx'
import { plainMessages } from './plainMessages.ts'

/**
 * The multiselects also bring messages for an empty list; the comboboxes below set only a
 * placeholder.
 */
export const GradeLevelPicker = createReferencePicker({
  list: { source: () => ReferenceDataService.reallyGetAllEducationLevels() },
  control: Multiselect,
  textField: 'name',
  valueField: 'id',
  texts: () => ({ placeholder: lang.drive.details.form.gradeLevelPlaceholder, messages: plainMessages() }),
})

export const LanguagePicker = createReferencePicker({
  list: { source: () => refCodeService.getLanguages() },
  control: PickerCombobox,
  textField: 'name',
  valueField: 'id',
  texts: () => ({ placeholder: lang.drive.details.form.languagePlaceholder }),
})

export const RegionPicker = createReferencePicker({
  list: { source: () => ReferenceDataService.getAllCountries() },
  control: Multiselect,
  textField: 'name',
  valueField: 'id',
  texts: () => ({ placeholder: lang.drive.details.form.regionPlaceholder, messages: plainMessages() }),
})

/**
 * Subjects carry their text in `title`, unlike the other three lists.
 */
export const SubjectPicker = createReferencePicker({
  list: { source: () => ReferenceDataService.getAllSubjects() },
  control: PickerCombobox,
  textField: 'title',
  valueField: 'id',
  texts: () => ({ placeholder: lang.drive.details.form.subjectPlaceholder }),
})
