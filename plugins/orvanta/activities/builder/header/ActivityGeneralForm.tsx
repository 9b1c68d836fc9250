/*
 * Shows the general properties of an activity as a controlled form: each value comes from the
 * entity, and each edit is reported at once through onChange. It keeps no copy, so an edit becomes
 * visible only when the parent passes the entity back with the change in it. The game's type is
 * shown but can't be edited here.
 */
import { useId } from 'react'
import type { RefCode } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FormRow } from '#ui-kit/elements/form/FormRow.tsx'
import { FormInput } from '#ui-kit/elements/inputs/FormInput.tsx'
import { TextArea } from '#ui-kit/elements/inputs/TextArea.tsx'
import { chosenCode, SubjectAndGrades, TagsField } from '#ui-kit/pickers/properties/catalogueFields.tsx'
import { LanguageCombobox, RegionsMultiselect } from '#ui-kit/pickers/properties/propertyPickers.ts'
import { getGameTypeTitle } from '../../document/gameTypes.ts'
import type { ActivityForm } from '../page/ActivityHome.ts'

export interface ActivityGeneralFormProps {
  entity: ActivityForm
  /**
   * Only marks the input as invalid; the message itself stands in the modal's footer.
   */
  isNameMissing?: boolean
  /**
   * Gets the edited field alone, such as { name: 'Pets' }, so the receiver has to lay it over what
   * it already has. Treating it as a whole activity would lose the other fields.
   */
  onChange: (fields: ActivityForm) => void
}

/** The codec passes these on as the school gives them. */
interface Catalogued {
  /**
   * Null is as possible as undefined in these fields, hence the optional access to the language's
   * id and the empty lists in place of missing grades and regions.
   */
  subject?: RefCode | null
  language?: RefCode | null
  gradeLevels?: RefCode[] | null
  regions?: RefCode[] | null
  tags?: string
}

export function ActivityGeneralForm({ entity, isNameMissing, onChange }: ActivityGeneralFormProps) {
  const texts = lang.activityBuilder.propertiesPanel.generalForm
  // The cast only changes the type and checks nothing at run time.
  const { subject, language, gradeLevels, regions, tags } = entity as Catalogued
  // A prefix for the ids of the fields, which keeps them unique in the page even if the form is
  // drawn twice.
  const id = useId()
  // The same placeholder serves subject, grades, language and regions.
  const config = { placeholder: texts.activityDropdownPlaceHolder }
  return (
    <div className="ov-catalogue-form">
      <FormRow flexRow>
        <FormInput
          id={`${id}name`}
          label={lang.activity.builder.properties.name}
          maxLength={255}
          aria-invalid={isNameMissing}
          value={entity.name ?? ''}
          onChange={({ target }) => onChange({ name: target.value })}
        />
        <FormInput id={`${id}type`} label={texts.activityType} readOnly value={getGameTypeTitle(entity.type)} />
      </FormRow>
      <TextArea
        id={`${id}description`}
        label={texts.activityDescription}
        placeHolder={texts.activityDescriptionPlaceHolder}
        maxLength={2000}
        value={entity.description ?? ''}
        onChange={({ target }) => onChange({ description: target.value })}
      />
      <SubjectAndGrades
        subject={subject}
        grades={gradeLevels ?? []}
        labels={{ ...config, subject: texts.activitySubject, grades: texts.activityGrade }}
        onSubjectChange={(chosen) => onChange({ subject: chosen })}
        onGradesChange={(chosen) => onChange({ gradeLevels: chosen })}
      />
      <FormRow flexRow>
        <LanguageCombobox
          id={`${id}language`}
          label={texts.activityLanguage}
          value={language?.id}
          config={config}
          onChange={chosenCode((chosen) => onChange({ language: chosen }))}
        />
        <RegionsMultiselect
          id={`${id}regions`}
          label={texts.activityCountry}
          value={regions ?? []}
          config={config}
          onChange={(chosen) => onChange({ regions: chosen })}
        />
      </FormRow>
      <TagsField
        tags={tags}
        label={texts.activityTags}
        placeholder={texts.activityTagsPlaceHolder}
        onChange={(typed) => onChange({ tags: typed })}
      />
    </div>
  )
}
