/*
 * Draws a row of buttons for the kinds of poll, and two choices that set a poll up: how many
 * options it has, and which scale. No component here keeps what is chosen. Each gets the value as
 * a prop and reports a click through a callback, so the picture changes only when the owner passes
 * a new value. Both choices build on the same labelled input, as check boxes for the count and as
 * radio buttons for the scale.
 */
import './choose.css'
import clsx from 'clsx'
import { type ChangeEvent, memo, useId } from 'react'
import {
  ALL_POLL_KINDS,
  OPTION_COUNT,
  POLL_KINDS,
  type PollKind,
  SCALE_KINDS,
  type ScaleKind,
} from '../service/pollKinds.ts'

export interface Label {
  text: string
  /** Where the text alone doesn't say what happens. */
  ariaLabel?: string
}

interface ControlProps extends Label {
  wrapperCls?: string
  variantCls?: string
  iconCls?: string
  disabled?: boolean
}

interface KindsProps {
  labels: Record<PollKind, Label>
  onPollOptionClick: (kind: PollKind) => unknown
}

/** A button for each kind of poll. */
export function OVOCMQuickPollOptions({ labels, onPollOptionClick }: KindsProps) {
  return (
    <div className="ov-ocm-quick-poll-options">
      {ALL_POLL_KINDS.map((kind) => (
        <OVOCMQuickPollAction
          key={kind}
          {...labels[kind]}
          iconCls={POLL_KINDS[kind].icon}
          onClick={() => onPollOptionClick(kind)}
        />
      ))}
    </div>
  )
}

export const OVOCMQuickPollAction = memo(function OVOCMQuickPollAction(props: ControlProps & { onClick(): unknown }) {
  // The variant is joined to the base class without a space, so it must bring its own dashes. The
  // empty default keeps the word "undefined" out of the class.
  const { wrapperCls, variantCls = '', iconCls, text, ariaLabel, disabled, onClick } = props
  return (
    <button
      type="button"
      className={clsx(`ov-ocm-quick-poll-action${variantCls}`, 'button button-secondary mod-stacked', wrapperCls)}
      aria-label={ariaLabel}
      disabled={disabled}
      onClick={() => onClick()}
    >
      {iconCls && <span className={iconCls} aria-hidden="true" />} <span>{text}</span>
    </button>
  )
})

interface ChoiceProps<Value> {
  /** One for each choice, in their order. */
  labels: readonly Label[]
  value: Value
  onChange: (value: Value) => void
}

/** The letters up to the chosen one are the poll's options. A single option would be no choice. */
export function OptionCountChoice({ labels, value, onChange }: ChoiceProps<number>) {
  // With a value of 3 the boxes at index 0, 1 and 2 are checked. A click reports the position of
  // its box, not a toggle: the third box gives 3 whether it was checked or not. Boxes below the
  // least count are disabled, so with a least of 2 the first one can't be clicked. The texts serve
  // as keys and must differ.
  const name = useId()
  return (
    <div className="ov-ocm-multiple-choice-config__options">
      {labels.map((label, index) => (
        <OVOCMQuickPollConfigAction
          key={label.text}
          {...label}
          variantCls="--multiple-choice"
          controlName={name}
          isChecked={index < value}
          disabled={index + 1 < OPTION_COUNT.least}
          onChange={() => onChange(index + 1)}
        />
      ))}
    </div>
  )
}

export function ScaleChoice({ labels, value, onChange }: ChoiceProps<ScaleKind>) {
  // The generated id keeps the radio buttons of two such choices on one page in separate groups.
  // Labels are matched to the scales by index, so they must be as many as SCALE_KINDS and in its
  // order.
  const name = useId()
  return (
    <div className="ov-ocm-likert-config__options" role="radiogroup">
      {SCALE_KINDS.map((scale, index) => (
        <OVOCMQuickPollConfigAction
          key={scale}
          {...labels[index]!}
          isRadio
          variantCls="--likert"
          iconCls={clsx('likert-icon', scale === value && 'p-icon-check')}
          controlName={`ov-ocm-likert-${name}`}
          value={scale}
          isChecked={scale === value}
          onChange={() => onChange(scale)}
        />
      ))}
    </div>
  )
}

interface ConfigActionProps extends ControlProps {
  controlName: string
  value?: string
  isChecked?: boolean
  isRadio?: boolean
  onChange: (event: ChangeEvent<HTMLInputElement>) => void
}

/** A radio button or a check box in the shape of a button. Its owner says whether it is chosen. */
export function OVOCMQuickPollConfigAction(props: ConfigActionProps) {
  // Without the default of false, React would take an input with no isChecked as uncontrolled and
  // let it change by itself.
  const { wrapperCls, variantCls = '', iconCls, text, ariaLabel, disabled, isChecked = false } = props
  const block = 'ov-ocm-quick-poll-config-action'
  return (
    <label className={clsx(block + variantCls, disabled && 'mod-disabled', isChecked && 'mod-selected', wrapperCls)}>
      <input
        className={`${block}__input ov-covering-input`}
        type={props.isRadio ? 'radio' : 'checkbox'}
        name={props.controlName}
        value={props.value}
        aria-label={ariaLabel}
        checked={isChecked}
        disabled={disabled}
        onChange={props.onChange}
      />
      <span className={`${block}__content`}>
        {iconCls && <span className={clsx(`${block}__icon`, iconCls)} aria-hidden="true" />}{' '}
        <span className={`${block}__text`}>{text}</span>
      </span>
    </label>
  )
}
