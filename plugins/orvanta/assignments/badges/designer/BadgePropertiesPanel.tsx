/*
 * Shows the form for a badge's properties and reports each change at once as a partial badge, so
 * the caller holds the values. Name and points have fields of their own, and the rest pass through
 * the drive's form values in both directions. Only the points keep local state, because what is
 * typed need not be a number yet.
 */
import { useId, useState } from 'react'
import { CLASS_PAGE_CONSTANTS } from '#classes/class-page/shell/CLASS_PAGE_CONSTANTS.ts'
import { type FieldName, type FormValues, toFormValues, toSentValue } from '#drive/details/formValues.ts'
import { PropertyField } from '#drive/details/propertyFields.tsx'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { readNumber } from '#foundation/locale/readNumber.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { MOST_POINTS } from '#tenant-server/contract/badges.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import type { Badge } from '../model/badgeRecords.ts'
import { PROPERTY_FIELDS } from './BADGE_BUILDER_CONSTANTS.ts'

interface BadgePropertiesPanelProps {
  entity: Badge
  isModified: boolean
  isNewBadge: boolean
  showTitleErrorMessage: boolean
  onChange: (changes: Partial<Badge>) => void
  onReset: () => void
  onSave: () => void
  /** Without a stored badge there is nothing to go back to but the page before. */
  onClose: (exits: boolean) => void
}

/** A badge's name and points, and how the drive describes it. */
export function BadgePropertiesPanel(props: BadgePropertiesPanelProps) {
  const { entity, isModified, isNewBadge, showTitleErrorMessage, onChange, onReset, onSave, onClose } = props
  const { properties: texts, nameRequiredErrorMsg, resetBtnTT } = lang.badge.builder
  // Serves as the key of `PointsFields`. A new key mounts that field afresh, which is the only way
  // its typed text goes back to the saved points.
  const [resets, setResets] = useState(0)
  // The drive's fields work on form values, so the badge is converted for them. A missing
  // description becomes an empty text.
  const values = { ...toFormValues({ ...entity, productId: undefined }), description: entity.description ?? '' }
  // All values are handed over, but only the names of the changed fields, so that the report is
  // limited to what was edited.
  const handleChange = (changes: Partial<FormValues>) =>
    onChange(toSentValue({ ...values, ...changes }, Object.keys(changes) as FieldName[]))
  const handleReset = () => {
    onReset()
    setResets(resets + 1)
  }
  return (
    <PanelFrame
      title={texts.panelTitle}
      focusesField={isNewBadge}
      submitText={lang.drive.details.form.saveBtn}
      cancelText={texts.cancelLabel}
      onSubmit={onSave}
      onCancel={() => onClose(isNewBadge)}
    >
      {isNewBadge && <p className="help-block">{texts.newHint}</p>}
      <TextField
        name="name"
        required
        maxLength={255}
        autoComplete="off"
        label={texts.titleLabel}
        value={entity.name ?? ''}
        error={showTitleErrorMessage && !entity.name?.trim() ? nameRequiredErrorMsg : undefined}
        onChange={(name) => onChange({ name })}
      />
      <PointsFields key={resets} points={entity.points} onChange={(points) => onChange({ points })} />
      {PROPERTY_FIELDS.filter((field) => field !== 'name' && field !== 'points')
        .filter((field) => field !== 'learningStandardItems' || AppConfig.hasStandards())
        .map((field) => (
          <PropertyField key={field} field={field} values={values} onChange={handleChange} />
        ))}
      <Button
        icon="p-icon-rotate-left"
        text={texts.resetLabel}
        tooltip={resetBtnTT}
        disabled={!isModified}
        action={handleReset}
      />
    </PanelFrame>
  )
}

/** Reports the points with their sign, or NaN while the number is wrong. */
function PointsFields({ points, onChange }: { points: number; onChange: (points: number) => void }) {
  // The sign and the size are edited apart: -5 is shown as 5 with the negative type chosen.
  const { properties: texts, pointsRangeErrorMsg } = lang.badge.builder
  const { POSITIVE, NEGATIVE } = CLASS_PAGE_CONSTANTS.BADGE_TYPES
  const name = useId()
  // Read from `points` on mounting only. Later the text stays as typed, so a wrong entry remains
  // in the field, although the badge then holds NaN.
  const [typed, setTyped] = useState({ type: points < 0 ? NEGATIVE : POSITIVE, text: String(Math.abs(points)) })
  const change = (changes: Partial<typeof typed>) => {
    const { type, text } = { ...typed, ...changes }
    // Text that gives no number becomes -1, which fails the range check below and so ends as NaN,
    // like a fraction or a number above `MOST_POINTS`.
    const typedSize = readNumber(text) ?? -1
    const size = Number.isInteger(typedSize) && typedSize >= 0 && typedSize <= MOST_POINTS ? typedSize : Number.NaN
    setTyped({ type, text })
    // Subtracting from 0 keeps a plain zero, where a minus sign would give negative zero. 5 with
    // the negative type gives -5, and NaN stays NaN.
    onChange(type === NEGATIVE ? 0 - size : size)
  }
  const choice = (type: typeof typed.type, label: string) => (
    <Tick group={name} checked={typed.type === type} onChange={() => change({ type })}>
      {label}
    </Tick>
  )
  return (
    <div className="ov-badge-points">
      <TextField
        name="points"
        inputMode="numeric"
        autoComplete="off"
        label={texts.awardPointsLabel}
        value={typed.text}
        error={Number.isNaN(points) ? pointsRangeErrorMsg : undefined}
        onChange={(text) => change({ text })}
      />
      <div role="radiogroup" aria-label={texts.typeLabel}>
        {choice(POSITIVE, texts.badgeTypePositive)}
        {choice(NEGATIVE, texts.badgeTypeNegative)}
      </div>
    </div>
  )
}
