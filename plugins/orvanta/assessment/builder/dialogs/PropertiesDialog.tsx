/*
 * Supplies the shared parts of the properties dialogs: the tabbed modal, the delivery tab and the
 * collecting of changed fields. A dialog keeps its edits with `useChanges`, passes the resulting
 * flag as `hasChanges`, and gets `onSave` called when the user submits. The delivery tab reports
 * through its callback, so its edits can join the same collection.
 */
import { Suspense, useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AriaTabWrapper } from '#ui-kit/elements/tabs/AriaTabs.tsx'
import { type TabbedPanel, TabbedPanels } from '#ui-kit/elements/tabs/TabbedPanels.tsx'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { DeliveryFlags } from '../../model/Assessment.ts'
import { type DeliveryForm, fromDeliveryForm, toDeliveryForm } from '../../model/deliveryForm.ts'
import { guests } from '../page/guests.ts'

interface PropertiesDialogProps {
  wrapperCls?: string
  title: string
  /** What is no tab is left out. */
  tabs: (TabbedPanel | false | undefined)[]
  firstTab?: string
  /** Save stays disabled without. */
  hasChanges: boolean
  onSave: () => unknown
  onModalExit: () => unknown
}

/** Tabs of properties, which are changed in a copy until Save. */
export function PropertiesDialog(props: PropertiesDialogProps) {
  const { wrapperCls = 'ab-properties', title, firstTab, hasChanges, onSave, onModalExit } = props
  const { cancelButton, submitButton } = lang.assessmentBuilder.propertiesPanel
  // Makes the tab ids unique on the page. `firstTab` comes without the prefix and must get it
  // before it can match.
  const prefix = `props-tab-${useId()}`
  const tabs = props.tabs.flatMap((tab) => (tab ? { ...tab, id: prefix + tab.id } : []))
  // Read on the first render only; a later `firstTab` does not switch the tab.
  const [activeId, setActiveId] = useState(firstTab ? prefix + firstTab : tabs[0]?.id)
  return (
    <Modal
      active
      showHeader
      showFooter
      wrapperCls={wrapperCls}
      headerText={title}
      cancelButtonText={cancelButton}
      submitButtonText={submitButton}
      disableSubmit={!hasChanges}
      submitButtonAction={() => {
        // The save is not awaited: the dialog closes as soon as it has been started.
        onSave()
        onModalExit()
      }}
      onClose={onModalExit}
      isDirty={() => hasChanges}
    >
      <AriaTabWrapper
        isHorizontal
        wrapperCls="properties-panel ab-dialog-tabs"
        activeTabId={activeId}
        onChange={setActiveId}
      >
        <TabbedPanels panels={tabs} activeId={activeId} />
      </AriaTabWrapper>
    </Modal>
  )
}

/** The tab of the delivery settings. Its time limit is `allottedTime`. */
export function useDeliveryTab(
  flags: DeliveryFlags,
  hasLevels: boolean | undefined,
  onChange: (flags: DeliveryFlags) => void,
): TabbedPanel {
  // The form is filled from `flags` once. Later it follows its own edits, not new flags from the
  // caller.
  const [form, setForm] = useState<DeliveryForm>(() => toDeliveryForm(flags))
  const { DeliverySettingsBody } = guests
  // Reports the whole form converted back to flags, not just the field that was touched.
  const handleChange = (changed: DeliveryForm) => {
    setForm(changed)
    onChange(fromDeliveryForm(changed))
  }
  return {
    id: 'deliverySettings',
    title: lang.assessmentBuilder.propertiesPanel.tabs.deliverySettings,
    content: (
      <Suspense>
        <DeliverySettingsBody {...form} hasLevels={hasLevels} onChange={handleChange} />
        <p className="ov-muted">{lang.assessmentDeliverySettings.assignedKeeps}</p>
      </Suspense>
    ),
  }
}

/** The fields that a dialog has changed so far, and the way to change more. */
export function useChanges<Fields extends object>(
  begun: Partial<Fields> = {},
): [Partial<Fields>, (fields: Partial<Fields>) => void, boolean] {
  // `begun` counts only on the first render. Merging is shallow, so a later value replaces an
  // earlier one for the same field. Changes are counted by key: a field set back to its old value
  // still counts as changed.
  const [changes, setChanges] = useState(begun)
  return [changes, (fields) => setChanges((before) => ({ ...before, ...fields })), Object.keys(changes).length > 0]
}
