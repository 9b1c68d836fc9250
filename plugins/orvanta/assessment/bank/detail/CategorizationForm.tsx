/*
 * Shows the pickers by which a question or a whole bank is classified, and reports each choice as
 * an object with just the changed field. Both kinds of record share the form: language and regions
 * appear for a bank, the two taxonomies for a question, and the rest for both. The form keeps no
 * state, so a picker shows a new value only after the owner has merged the reported field and
 * passed the item in again.
 */
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { chosenCode, TagsField } from '#ui-kit/pickers/properties/catalogueFields.tsx'
import {
  BloomsDropDown,
  BloomsSubCategoryMultiSelect,
  DepthOfKnowledgeDropDown,
  DepthOfKnowledgeSubCategoryMultiSelect,
  GradeLevelsMultiselect,
  LanguageCombobox,
  RegionsMultiselect,
  SubjectsCombobox,
} from '#ui-kit/pickers/properties/propertyPickers.ts'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import type { Question, RefCode } from '../../model/Question.ts'
import { filledSlots, type TaxonomySlot, toTaxonomySlots } from '../../questions/taxonomySlots.ts'
import { SlotPickers } from '../../views/QuestionPropertiesForm.tsx'
import type { ActivityBank } from '../services/ActivityBank.ts'
import { sharedTexts } from '../texts.ts'

/**
 * Every field of a question is optional here, and the regions come from the bank, so that either
 * record fits.
 */
type Filed = Partial<Question> & Pick<ActivityBank, 'regions'>

export interface CategorizationFormProps {
  /** A question, or without an `activityType` a bank. */
  item: Filed
  /**
   * Gets only the fields that changed, to be merged over the record. Replacing the record with
   * them would drop everything else.
   */
  onCategorizationDidChange: (fields: Filed) => unknown
}

/** What a bank or a question is found by. */
export function CategorizationForm({ item, onCategorizationDidChange: change }: CategorizationFormProps) {
  // Serves as a prefix, so that the language and subject fields get different ids and two forms on
  // one page don't clash.
  const id = useId()
  const texts = sharedTexts()
  const disabled = item.isProtected
  const config = { placeholder: lang.elementPropertiesComponents.formPanels.pleaseSelectPlaceholder }
  // The missing type is the only sign of a bank, so a question must have its `activityType` by the
  // time it comes here.
  const isBank = !item.activityType
  // The depth of knowledge comes first in this pair, although its pickers are shown last. Turning
  // the names around would put each taxonomy into the other's pickers.
  const [depth, blooms] = toTaxonomySlots(item.taxonomyCategories)
  // Both taxonomies live in the one field `taxonomyCategories`, so a change to either has to write
  // the other along with it. That is why the Bloom's pickers below are given `depth` and the depth
  // pickers `blooms`.
  const changeSlot = (other: TaxonomySlot) => (slot: TaxonomySlot) =>
    change({ taxonomyCategories: filledSlots([slot, other]) })
  // Props for a picker of one code. A stored code without an id counts as nothing chosen.
  const single = (field: 'language' | 'subject', label: string) => ({
    ...{ id: id + field, label, disabled, config },
    value: item[field]?.id ? item[field] : '',
    onChange: chosenCode((code) => change({ [field]: code })),
  })
  // Props for a picker of many codes. Its own label is hidden because the `Field` around it
  // already shows one, and a missing list is shown as an empty one.
  const several = (field: 'gradeLevels' | 'regions') => ({
    ...{ hideLabel: true, disabled, config },
    value: item[field] ?? [],
    // The spread makes a new array, so the record doesn't hold on to the one that the picker
    // passed.
    onChange: (codes: unknown) => change({ [field]: [...(codes as RefCode[])] }),
  })
  return (
    <div className="ov-bank-fields mod-pairs categorization">
      {isBank && <LanguageCombobox {...single('language', texts.languageLbl)} />}
      <SubjectsCombobox {...single('subject', texts.subjectLbl)} />
      <Field label={texts.gradeLvlsLbl}>
        {({ id }) => <GradeLevelsMultiselect id={id} {...several('gradeLevels')} />}
      </Field>
      {isBank && (
        <Field label={texts.regionsLbl}>
          {({ id }) => <RegionsMultiselect id={id} label={texts.regionsLbl} {...several('regions')} />}
        </Field>
      )}
      <TagsField label={texts.tagsLbl} tags={item.tags} disabled={disabled} onChange={(tags) => change({ tags })} />
      {AppConfig.hasStandards() && (
        <Field label={texts.standardsLbl}>
          {(control) => (
            <StandardsPicker
              {...control}
              disabled={disabled}
              value={item.learningStandardItems ?? []}
              onChange={(learningStandardItems) => change({ learningStandardItems })}
            />
          )}
        </Field>
      )}
      {!isBank && (
        <>
          <SlotPickers
            Category={BloomsDropDown}
            SubCategories={BloomsSubCategoryMultiSelect}
            slot={blooms}
            disabled={disabled}
            onSlotChange={changeSlot(depth)}
          />
          <SlotPickers
            Category={DepthOfKnowledgeDropDown}
            SubCategories={DepthOfKnowledgeSubCategoryMultiSelect}
            slot={depth}
            disabled={disabled}
            onSlotChange={changeSlot(blooms)}
          />
        </>
      )}
    </div>
  )
}
