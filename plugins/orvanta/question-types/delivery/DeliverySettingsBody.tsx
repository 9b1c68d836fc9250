/*
 * Renders the delivery options as a list of switches, with a number field for the minutes while
 * `timed` is on. The state holds one complete record. Label clicks, switches and the number field
 * all send a partial change to the same handler, which completes the record again, stores it and
 * passes it to the caller. Fixed switches and hints are worked out from that record at each
 * render.
 */
import './delivery.css'
import { useId, useState } from 'react'
import type { DeliveryForm } from '#assessment/model/deliveryForm.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DELIVERY_MINUTES } from '#tenant-server/contract/assessmentEngine.ts'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import { ToggleSwitch } from '#ui-kit/elements/ToggleSwitch.tsx'
import { type DeliverySettingsRecord, toDeliverySettingsRecord } from './DeliverySettingsRecord.ts'

export interface DeliverySettingsBodyProps extends DeliveryForm {
  /** Questions come back until their level is reached. */
  hasLevels?: boolean
  /** With the whole record. */
  onChange?: (record: DeliverySettingsRecord) => unknown
}

type Switch = Exclude<keyof DeliverySettingsRecord, 'timedMin' | 'navigateDisable'>

const SWITCHES: readonly Switch[] = [
  'scored',
  'provideSummary',
  'timed',
  'randomizeQuestions',
  'navigateQuestions',
  'skipQuestions',
  'resubmitQuestions',
  'showAnswerFeedback',
  'showAnswerOnIncorrectResponse',
]

/** How students take an assessment. The fields that it is given are its starting values. */
export function DeliverySettingsBody({ hasLevels, onChange, ...fields }: DeliverySettingsBodyProps) {
  // The initializer runs at the first render alone, so fields that the parent changes later don't
  // reach a mounted list.
  const [record, setRecord] = useState(() => toDeliverySettingsRecord(fields))
  const id = useId()
  const texts = lang.assessmentDeliverySettings
  // The change is laid over the current record, and the result is normalized again. Turning
  // `navigateQuestions` on thus turns skipping and resubmitting on as well; turning it off unlocks
  // those two but leaves them on, because the merged record already holds them as true.
  const handleChange = (change: DeliveryForm) => {
    const changed = toDeliverySettingsRecord({ ...record, ...change })
    setRecord(changed)
    onChange?.(changed)
  }
  // Matches the two fields that the record forces to true. Without the lock a click would be
  // undone at once by the normalization.
  const isFixed = (name: Switch) => record.navigateDisable && (name === 'skipQuestions' || name === 'resubmitQuestions')
  const isOneWay = !record.navigateQuestions && !hasLevels
  // A false entry shows no hint. With the defaults and no levels, the hint for resubmitting
  // appears, as there is neither a way back nor feedback.
  const hints: Partial<Record<Switch, string | false>> = {
    skipQuestions: isOneWay && record.skipQuestions && lang.assessmentPlayer.skipIsFinal,
    resubmitQuestions:
      isOneWay &&
      record.resubmitQuestions &&
      !record.showAnswerFeedback &&
      stringFormat(texts.resubmitNeeds, texts.navigateQuestions, texts.showAnswerFeedback),
  }
  return (
    <ul className="ov-delivery-settings__body">
      {SWITCHES.map((name) => (
        <li key={name}>
          {/* biome-ignore lint/a11y: the switch beside it serves the keyboard */}
          <span className="ov-grow" onClick={() => !isFixed(name) && handleChange({ [name]: !record[name] })}>
            <span id={`${id}${name}`}>{texts[name === 'showAnswerOnIncorrectResponse' ? 'showAnswer' : name]}</span>
            {hints[name] && <small className="ov-muted">{hints[name]}</small>}
          </span>
          {name === 'timed' && record.timed && (
            <NumberInput
              {...DELIVERY_MINUTES}
              aria-label={texts.minutes}
              value={record.timedMin}
              onChange={(timedMin) => handleChange({ timedMin })}
            />
          )}
          <ToggleSwitch
            name={name}
            checked={record[name]}
            disabled={isFixed(name)}
            ariaLabelledBy={`${id}${name}`}
            onChange={handleChange}
          />
        </li>
      ))}
    </ul>
  )
}

export default DeliverySettingsBody
