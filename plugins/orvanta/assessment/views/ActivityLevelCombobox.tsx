import { oneRun } from '#foundation/events/oneRun.ts'
import { lang } from '#foundation/locale/lang.ts'
import { RefCodeService } from '#foundation/services/RefCodeService.ts'
import { FormCombobox } from '#ui-kit/elements/choices/FormCombobox.tsx'
import { chosenCode } from '#ui-kit/pickers/properties/catalogueFields.tsx'
import {
  createPropertyPicker,
  listMessages,
  type PropertyPickerProps,
} from '#ui-kit/pickers/properties/createPropertyPicker.tsx'
import type { RefCode } from '../model/Question.ts'
import { DEFAULT_LEVEL_NAME } from '../model/QuestionSchema.ts'

/** A section has a picker for each of its questions, and they share one request. */
const loadLevels = oneRun((): Promise<RefCode[]> => RefCodeService.geActivityLevels())

const LevelPicker = createPropertyPicker({
  id: 'activity-level-comobobox-unique-id',
  Field: FormCombobox,
  list: { source: loadLevels },
  // What is typed before the levels are there would name none, and be lost.
  whileLoading: 'disabled',
  shown: ({ value }, levels) => (Object(value).id ? value : levels[0]),
  settings: () => ({
    placeholder: lang.elementPropertiesComponents.formPanels.pleaseSelectPlaceholder,
    messages: listMessages(true),
    suggest: true,
  }),
})

export interface ActivityLevelComboboxProps extends Omit<PropertyPickerProps, 'value' | 'onChange'> {
  value?: RefCode
  onChange?: (level: RefCode) => unknown
}

/** Picks a question's level of difficulty. Without one it shows the first. */
export function ActivityLevelCombobox({
  wrapperCls = 'activity-level',
  onChange,
  ...picker
}: ActivityLevelComboboxProps) {
  return (
    <LevelPicker
      {...picker}
      wrapperCls={`${wrapperCls} level-${picker.value?.name ?? DEFAULT_LEVEL_NAME}`}
      onChange={chosenCode((level) => level.id && onChange?.(level))}
    />
  )
}
