/*
 * Renders the properties of a rubric as a controlled form that keeps no state of its own. An input
 * reports only the properties it changed, and the owner has to merge them and pass the result back
 * as `entity` for it to show. Cancel and reset go up as action names, without touching the values
 * here. Switching to advanced mode asks a question before it is reported.
 */
import { toFormValues } from '#drive/details/formValues.ts'
import { PropertyField } from '#drive/details/propertyFields.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { PanelContainer } from '#ui-kit/elements/lists/PanelContainer.tsx'
import type { GroomedRubric, RubricProperties } from '../model/Rubric.ts'
import { confirmWith } from './RubricEditor.tsx'

/**
 * These strings are also the `action` of the header buttons below, which is why the cast in
 * `onActionDidClick` holds.
 */
export type PropertiesAction = 'CANCEL' | 'RESET'

interface RubricPropertiesFormProps {
  entity: GroomedRubric
  isNewRubric: boolean
  /**
   * The form doesn't check the title itself; the owner decides when the message appears.
   */
  showTitleErrorMessage?: boolean
  /** It has been saved in advanced mode. */
  disableAdvanced?: boolean
  onAction: (action: PropertiesAction) => void
  onPropertiesChange: (changes: RubricProperties) => void
}

/**
 * The fields appear in this order. Title and advanced mode are missing because they have controls
 * of their own.
 */
const FIELDS = [
  'subject',
  'gradeLevels',
  'language',
  'regions',
  'learningStandardItems',
  'tags',
  'description',
] as const

/** What the drive knows of a rubric, and its mode. */
export function RubricPropertiesForm({
  entity,
  isNewRubric,
  onAction,
  onPropertiesChange,
  ...props
}: RubricPropertiesFormProps) {
  const { header, buttons, form } = lang.rubric.properties
  const { titleLbl, gradesLbl, regionsLbl } = lang.builder.form
  // Gives the builder's labels the key names under which they are passed to `PropertyField`.
  const texts = { gradeLbl: gradesLbl, regionLbl: regionsLbl }
  // `description` comes after the spread so that it wins, and a missing one becomes an empty
  // string.
  const values = { ...toFormValues({ ...entity }), description: entity.description ?? '' }
  // Neither is the main thing to do: that is the header's Save.
  const actions = [
    ...(isNewRubric ? [] : [{ action: 'CANCEL', text: buttons.cancel, icon: 'button-secondary p-icon-times' }]),
    { action: 'RESET', text: buttons.reset, icon: 'button-secondary p-icon-rotate-left' },
  ]
  // The tick shows `entity.advanced`, not its own state, so after a "no" it stays as it was.
  const handleAdvancedDidClick = async () => {
    if (await confirmWith(form.advanced.confirmation)) onPropertiesChange({ advanced: true })
  }
  // Submitting is prevented because Enter in a text field would otherwise make the browser send
  // the form and load the page anew. The standards field is left out unless `AppConfig` has
  // standards.
  return (
    <PanelContainer
      title={header}
      actions={actions}
      wrapperCls="rubric-builder-form-wrapper"
      onActionDidClick={(_, { action }) => onAction(action as PropertiesAction)}
    >
      <form className="panel-form" aria-label={header} onSubmit={(event) => event.preventDefault()}>
        {isNewRubric && <p className="alert">{form.newHint}</p>}
        <TextField
          name="name"
          label={titleLbl}
          required
          autoFocus={isNewRubric}
          maxLength={255}
          value={entity.name ?? ''}
          error={props.showTitleErrorMessage ? form.titleErrorMessage : undefined}
          onChange={(name) => onPropertiesChange({ name })}
        />
        {FIELDS.filter((field) => field !== 'learningStandardItems' || AppConfig.hasStandards()).map((field) => (
          <PropertyField key={field} field={field} values={values} texts={texts} onChange={onPropertiesChange} />
        ))}
        <fieldset>
          <legend className="form-label">{form.options}</legend>
          <Tick
            className="rubric-advanced-mode"
            checked={Boolean(entity.advanced)}
            disabled={props.disableAdvanced || entity.usedInGradedAssignment}
            onChange={handleAdvancedDidClick}
          >
            {form.advanced.checkbox}
          </Tick>
        </fieldset>
      </form>
    </PanelContainer>
  )
}
