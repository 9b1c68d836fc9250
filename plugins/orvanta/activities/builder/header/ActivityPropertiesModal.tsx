/*
 * Lets the teacher edit an activity's properties in tabs and hands them over only on submit. Edits
 * from the tabs are gathered in one object of changes, which is laid over the entity for display
 * and for submitting, so cancelling leaves the entity as it was. The delivery tab follows the
 * rules of the game's form on random order and the number of items.
 */
import '../forms/forms.css'
import { useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Checkbox } from '#ui-kit/elements/choices/Checkbox.tsx'
import type { TabbedPanel } from '#ui-kit/elements/tabs/TabbedPanels.tsx'
import { PropertiesModal } from '#ui-kit/pickers/properties/PropertiesModal.tsx'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import type { BuilderBlob } from '../../document/LearningActivity.ts'
import { NumberOfItemsField } from '../fields/NumberOfItemsField.tsx'
import { findForm, mostItemsOf } from '../forms/FORMS.ts'
import type { ActivityForm } from '../page/ActivityHome.ts'
import { ActivityGeneralForm } from './ActivityGeneralForm.tsx'

export interface ActivityPropertiesModalProps {
  entity: ActivityForm
  isLocalApp: boolean
  /**
   * Has no effect while there is a name, so the message goes as soon as a letter is typed.
   */
  showTitleErrorMessage?: boolean
  /**
   * Gets the entity with the changes laid over it, even if nothing was changed or the name is
   * blank.
   */
  onSubmit: (entity: ActivityForm) => unknown
  onCancel: () => unknown
}

/** An activity's properties, which are changed in a copy until Save. */
export function ActivityPropertiesModal(props: ActivityPropertiesModalProps) {
  const { entity, isLocalApp, showTitleErrorMessage, onSubmit, onCancel } = props
  const { title, tabs, submitButton, cancelButton } = lang.activityBuilder.propertiesPanel
  const [changes, setChanges] = useState<ActivityForm>({})
  // Builds on the state before it, so that two changes made before the next render are both kept.
  const change = (fields: ActivityForm) => setChanges((before) => ({ ...before, ...fields }))
  // The merge is shallow: a change to blob replaces the whole blob.
  const shown = { ...entity, ...changes }
  // Counts edited fields and doesn't compare values, so a letter typed and deleted again still
  // counts as a change.
  const isDirty = () => Object.keys(changes).length > 0
  // A name of nothing but spaces counts as missing.
  const isNameMissing = showTitleErrorMessage && !shown.name?.trim()

  // Built anew on each render, because the tabs' contents carry the current values.
  const config: TabbedPanel[] = [
    {
      id: 'general',
      title: tabs.general,
      content: <ActivityGeneralForm entity={shown} isNameMissing={isNameMissing} onChange={change} />,
    },
    {
      id: 'delivery',
      title: tabs.deliverySettings,
      content: <DeliverySettings {...shown} onChange={(blob) => change({ blob })} />,
    },
  ]
  // Standards come from the school.
  if (!isLocalApp) {
    const value = (shown.learningStandardItems ?? []) as StandardItem[]
    const onChange = (learningStandardItems: StandardItem[]) => change({ learningStandardItems })
    config.push({
      id: 'standards',
      title: tabs.standards,
      content: <StandardsPicker aria-label={tabs.standards} {...{ value, onChange }} />,
    })
  }
  return (
    <PropertiesModal
      active
      wrapperCls="ov-activity-properties"
      headerText={title}
      modalProps={{ titleText: title, underlayClickExits: false, onExit: onCancel, isDirty }}
      config={config}
      Footer={
        <div className="ov-modal__footer">
          {isNameMissing && (
            <p className="help-block error ov-grow" role="alert">
              {lang.activity.builder.properties.nameMissing}
            </p>
          )}
          <Button text={cancelButton} action={onCancel} />
          <Button buttonType={1} text={submitButton} action={() => onSubmit(shown)} />
        </div>
      }
    />
  )
}

/**
 * Every change is spread over the whole blob, as the modal would otherwise replace the activity's
 * content with a single setting.
 */
function DeliverySettings({ type, blob = {}, onChange }: ActivityForm & { onChange: (blob: BuilderBlob) => void }) {
  const texts = lang.activity.builder.properties
  const id = useId()
  // What the game's form prescribes. True shows the box ticked and locked, false leaves only a
  // sentence that everything is played, and undefined lets the teacher choose.
  const fixed = findForm(type)?.randomizeItems
  // A blob without the setting counts as random; only an explicit false turns it off.
  const isRandom = fixed ?? blob.randomizeItems !== false
  if (fixed === false) return <p>{texts.playsAll}</p>
  return (
    <div className="ov-catalogue-form">
      <Checkbox
        id={id}
        label={texts.randomize}
        hideLabel={false}
        checked={isRandom}
        disabled={fixed}
        onChange={(randomizeItems) => onChange({ ...blob, randomizeItems })}
      />
      {isRandom && (
        <NumberOfItemsField
          initialValue={blob.numberOfItemsToUse}
          max={mostItemsOf(type, blob)}
          onChange={(numberOfItemsToUse) => onChange({ ...blob, numberOfItemsToUse })}
        />
      )}
    </div>
  )
}
