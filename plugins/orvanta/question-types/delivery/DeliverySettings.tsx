/*
 * Draws the form in which a teacher settles how an assessment is given, with the class and its
 * code above and the start button below. The current record lives in `DeliverySettings`: the body
 * reports each change into it, and the footer's submit hands it to the caller. Header, code and
 * footer are exported as well, and the code line also serves the running page.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import type { DeliveryForm } from '#assessment/model/deliveryForm.ts'
import { lang } from '#foundation/locale/lang.ts'
import { studentEntrance } from '#presenter/session/studentEntrance.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import { DeliverySettingsBody } from './DeliverySettingsBody.tsx'
import { type DeliverySettingsRecord, toDeliverySettingsRecord } from './DeliverySettingsRecord.ts'

export interface DeliverySettingsProps {
  nameOfClass?: string
  sessionCode?: string
  assessmentSettings?: DeliveryForm
  hasLevels?: boolean
  isStarting?: boolean
  onCancel?: () => unknown
  onSubmit?: (record: DeliverySettingsRecord) => unknown
}

/** What a teacher decides before the start. It hands over what it shows, touched or not. */
export function DeliverySettings({
  nameOfClass,
  sessionCode,
  assessmentSettings = {},
  hasLevels,
  isStarting,
  onCancel,
  onSubmit,
}: DeliverySettingsProps) {
  // Built from the stored settings at the first render, so a start without any change still
  // submits a full record. Later values of `assessmentSettings` don't reset it; from then on it
  // follows what the body reports.
  const [record, setRecord] = useState(() => toDeliverySettingsRecord(assessmentSettings))
  return (
    <section className="ov-card ov-delivery-settings">
      <DeliverySettingsHeader {...{ nameOfClass, sessionCode }} />
      <DeliverySettingsBody {...assessmentSettings} hasLevels={hasLevels} onChange={setRecord} />
      <DeliverySettingsFooter isStarting={isStarting} onCancel={onCancel} onSubmit={() => onSubmit?.(record)} />
    </section>
  )
}

export function DeliverySettingsHeader({
  nameOfClass,
  sessionCode = '',
}: Pick<DeliverySettingsProps, 'nameOfClass' | 'sessionCode'>) {
  return (
    <div className="ov-delivery-settings__header">
      <h2>{lang.assessmentDeliverySettings.title}</h2>
      {nameOfClass && <CutName name={nameOfClass} />}
      <SessionCode code={sessionCode} />
    </div>
  )
}

/**
 * An observer because the entrance is read from a store: when the school's address changes, the
 * line is drawn anew. Without a code nothing is shown, not even the address.
 */
export const SessionCode = observer(function SessionCode({ code }: { code?: string }) {
  if (!code) return null
  return (
    <p className="ov-delivery-code">
      <span className="ov-muted">
        {lang.assessmentDeliverySettings.connectStudents} <bdi dir="ltr">{studentEntrance()}</bdi>
      </span>{' '}
      <b className="session-code" dir="ltr">
        {code}
      </b>
    </p>
  )
})

interface FooterProps {
  showCancel?: boolean
  cancelTitle?: string
  submitTitle?: string
  isStarting?: boolean
  onCancel?: () => unknown
  onSubmit?: () => unknown
}

/**
 * The default texts are looked up at each render and not when the module loads, so they follow
 * what `lang` holds by then.
 */
export function DeliverySettingsFooter({
  showCancel,
  cancelTitle = lang.assessmentDeliverySettings.cancel,
  submitTitle = lang.assessmentDeliverySettings.startAssessment,
  isStarting,
  onCancel,
  onSubmit,
}: FooterProps) {
  // Without a cancel button the submit button takes the full width. While a start is under way its
  // action does nothing, so a second click can't submit twice.
  return (
    <div className="ov-delivery-settings__footer">
      {showCancel && <Button buttonType={4} text={cancelTitle} action={() => onCancel?.()} />}
      <Button
        buttonType={1}
        wrapperCls="mod-large"
        mod={showCancel ? '' : 'full'}
        text={submitTitle}
        isLoading={isStarting}
        action={() => isStarting || onSubmit?.()}
      />
    </div>
  )
}
