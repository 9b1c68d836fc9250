/*
 * Edits the properties of a whole assessment in a tabbed dialog. The form never writes to the
 * store: it reports changed fields, which are collected apart from the stored record and laid over
 * it for display. Save hands just those fields to the store. The unsaved changes are also kept as
 * a draft, from which the dialog starts when it is opened again.
 */
import { useEffect, useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { FormRow } from '#ui-kit/elements/form/FormRow.tsx'
import { FormInput } from '#ui-kit/elements/inputs/FormInput.tsx'
import { TextArea } from '#ui-kit/elements/inputs/TextArea.tsx'
import { useDraft } from '#ui-kit/modals/useDraft.ts'
import { chosenCode, SubjectAndGrades, TagsField } from '#ui-kit/pickers/properties/catalogueFields.tsx'
import {
  AssessmentTypeComboBox,
  LanguageCombobox,
  RegionsMultiselect,
} from '#ui-kit/pickers/properties/propertyPickers.ts'
import type { AssessmentProperties } from '../../model/Assessment.ts'
import type { RefCode } from '../../model/Question.ts'
import { config } from '../../services/sendRequest.ts'
import type { AssessmentBuilderStore } from '../store/AssessmentBuilderStore.ts'
import { PropertiesDialog, useChanges, useDeliveryTab } from './PropertiesDialog.tsx'
import { standardsTab } from './standardsTab.tsx'

interface AssessmentPropertiesModalProps {
  store: AssessmentBuilderStore
  tab?: string
  onModalExit: () => unknown
}

export function AssessmentPropertiesModal({ store, tab, onModalExit }: AssessmentPropertiesModalProps) {
  const { title, tabs } = lang.assessmentBuilder.propertiesPanel
  // The assessment's id is part of the key, so drafts of different assessments stay apart.
  const [begun, keep] = useDraft<AssessmentProperties>(`properties of ${store.assessmentSchema.id}`)
  const [changes, change, hasChanges] = useChanges(begun)
  // Without a dependency list this runs after every render, so the draft follows each change. A
  // new assessment, or one without changes, passes undefined and keeps no draft.
  useEffect(() => keep(hasChanges && !store.isNewAssessment ? changes : undefined))
  // Changes come last and so win over the stored fields, even where a field was emptied.
  const shown = { ...store.assessmentSchema, ...changes }
  const hasLevels = store.sections.some(({ record }) => record.leveled)
  // The assessment calls its time limit `allowedTime`, the delivery tab `allottedTime`. The name
  // is translated on the way in and back again on the way out; the other flags pass unchanged.
  const delivery = useDeliveryTab(
    { ...shown, allottedTime: shown.allowedTime },
    hasLevels,
    ({ allottedTime, ...flags }) => change({ ...flags, allowedTime: allottedTime }),
  )
  // An untouched title gives false, and Save then sends no title at all. A title of only blanks
  // becomes the untitled text, and ` Unit 1 ` is saved as `Unit 1`. It is spread after the
  // changes, so it replaces the raw input.
  const name = changes.title?.trim() || (changes.title !== undefined && lang.assessmentBuilder.builderHeader.untitled)
  return (
    <PropertiesDialog
      title={title}
      firstTab={tab}
      tabs={[
        { id: 'general', title: tabs.general, content: <GeneralForm shown={shown} onChange={change} /> },
        // Standards come from the school, and a lesson's sections are delivered each by its own settings.
        !config.isLocalApp && standardsTab(shown, change),
        !store.isLBA && delivery,
      ]}
      hasChanges={hasChanges}
      onSave={() => store.saveAssessmentProperties({ ...changes, ...(name && { title: name }) })}
      onModalExit={onModalExit}
    />
  )
}

interface GeneralFormProps {
  shown: AssessmentProperties
  onChange: (fields: AssessmentProperties) => void
}

/**
 * Holds no state of its own: it draws `shown` and reports the field that was edited. Grades are
 * the exception, as one choice sets both `gradeLevels` and `educationLevels`, which keeps the two
 * equal. An assessment type without an id is ignored.
 */
function GeneralForm({ shown, onChange }: GeneralFormProps) {
  const texts = lang.assessmentBuilder.propertiesPanel.generalForm
  // Prefixes the field ids, so two forms on one page cannot clash.
  const id = useId()
  const settings = { placeholder: texts.assessmentDropdownPlaceHolder }
  return (
    <div className="ov-catalogue-form">
      <FormRow flexRow>
        <FormInput
          id={`${id}name`}
          label={texts.assessmentName}
          placeholder={texts.assessmentNamePlaceHolder}
          maxLength={500}
          value={shown.title ?? ''}
          onChange={({ target }) => onChange({ title: target.value })}
        />
        <AssessmentTypeComboBox
          id={`${id}type`}
          label={texts.assessmentType}
          value={shown.assessmentType?.id}
          config={settings}
          onChange={chosenCode((assessmentType) => assessmentType.id && onChange({ assessmentType }))}
        />
      </FormRow>
      <TextArea
        id={`${id}description`}
        label={texts.assessmentDescription}
        placeHolder={texts.assessmentDescriptionPlaceHolder}
        maxLength={2000}
        value={shown.description ?? ''}
        onChange={({ target }) => onChange({ description: target.value })}
      />
      <SubjectAndGrades
        subject={shown.subject}
        grades={shown.gradeLevels}
        onSubjectChange={(subject) => onChange({ subject })}
        onGradesChange={(grades) => onChange({ gradeLevels: grades, educationLevels: grades })}
      />
      <FormRow flexRow>
        <LanguageCombobox
          id={`${id}language`}
          label={texts.assessmentLanguage}
          value={shown.language?.id}
          config={settings}
          onChange={chosenCode((language) => onChange({ language }))}
        />
        <RegionsMultiselect
          id={`${id}regions`}
          label={texts.assessmentCountry}
          value={shown.regions ?? []}
          config={settings}
          onChange={(regions) => onChange({ regions: regions as RefCode[] })}
        />
      </FormRow>
      <TagsField tags={shown.tags} onChange={(tags) => onChange({ tags })} />
    </div>
  )
}
