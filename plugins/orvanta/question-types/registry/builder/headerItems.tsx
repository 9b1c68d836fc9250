/*
 * Supplies the controls of a question's header: points, a choice of answer type, case sensitivity
 * and a limit on characters. `OVABQuestionHeaderItem` is the common frame around most of them, and
 * `Switch` is the on/off control. None of them holds a value. The first two report just the new
 * value, while the last two report a whole question with one field changed.
 */
import clsx from 'clsx'
import { type ComponentProps, type ReactNode, useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import type { BuilderProps } from '../parts.ts'

/**
 * The limit that a question gets when its switch is turned on.
 */
const FIRST_LIMIT = 200

export function OVABQuestionHeaderItem({ className, children }: { className?: string; children?: ReactNode }) {
  return <div className={clsx('ovab-question-header-item', className)}>{children}</div>
}

interface ScoreProps {
  score: number
  /** What a screen reader calls the field, where there are several. */
  name?: string
  disabled?: boolean
  onScoreChange: (score: number) => void
}

export function OVABQuestionHeaderScore({ score, name, disabled, onScoreChange }: ScoreProps) {
  // Unique for each instance, so the label stays tied to its own input where several scores are on
  // the page.
  const id = useId()
  const { scoreLabel } = lang.assessmentQuestionHeader
  return (
    <OVABQuestionHeaderItem className="ovab-question-header-score">
      <label htmlFor={id}>{scoreLabel}</label>
      <NumberInput
        id={id}
        aria-label={name ?? scoreLabel}
        value={score}
        max={100}
        disabled={disabled}
        onChange={onScoreChange}
      />
    </OVABQuestionHeaderItem>
  )
}

interface AnswerOpTypeProps<Id extends string> {
  data: readonly { id: Id; name: string }[]
  value?: Id
  disabled?: boolean
  onChange: (id: Id) => void
}

export function OVABQuestionHeaderAnswerOpType<Id extends string>({
  data,
  value,
  disabled,
  onChange,
}: AnswerOpTypeProps<Id>) {
  const labelId = useId()
  // The list hands over its entry untyped. The cast holds as long as the entries are those of
  // `data`, which all have an `id`. Choosing the current entry again reports nothing.
  const handleChange = (entry: unknown) => {
    const { id } = entry as { id: Id }
    if (id !== value) onChange(id)
  }
  return (
    <OVABQuestionHeaderItem className="ovabqh-answer-option-type">
      <span id={labelId}>{lang.assessmentQuestionHeader.answerOpTypeLabel}</span>
      <DropdownList
        aria-labelledby={labelId}
        data={data}
        valueField="id"
        textField="name"
        value={value}
        disabled={disabled}
        onChange={handleChange}
      />
    </OVABQuestionHeaderItem>
  )
}

export function OVABQuestionHeaderCaseSensitive({ questionData, onChange }: BuilderProps) {
  return (
    <Switch
      label={lang.assessmentQuestionHeader.caseSensitiveLabel}
      checked={questionData.caseSensitiveScoring}
      disabled={questionData.isProtected}
      onChange={(caseSensitiveScoring) => onChange({ ...questionData, caseSensitiveScoring })}
    />
  )
}

/**
 * The switch and the number are two views of `maxLength`, in which 0 means no limit. Turning the
 * switch on writes 200 and turning it off writes 0, so a limit of 500 that is switched off and on
 * again comes back as 200. Entering 0 in the number field also turns the switch off and disables
 * the field.
 */
export function OVABQuestionHeaderMaxChars({
  questionData,
  labelText = lang.assessmentQuestionHeader.maxCharsLabel,
  onChange,
}: BuilderProps & { labelText?: string }) {
  // A missing limit counts as 0, so the switch is off and the number field still has a value.
  const maxLength = questionData.maxLength || 0
  const handleChange = (limit: number) => onChange({ ...questionData, maxLength: limit })
  return (
    <OVABQuestionHeaderItem className="ovab-question-header-max-chars">
      <Switch
        label={labelText}
        checked={maxLength > 0}
        disabled={questionData.isProtected}
        onChange={(isOn) => handleChange(isOn ? FIRST_LIMIT : 0)}
      />
      <NumberInput
        aria-label={labelText}
        value={maxLength}
        max={10_000}
        disabled={questionData.isProtected || maxLength === 0}
        onChange={handleChange}
      />
    </OVABQuestionHeaderItem>
  )
}

interface SwitchProps extends Pick<ComponentProps<typeof Tick>, 'disabled' | 'onChange'> {
  label: string
  checked?: boolean
}

/**
 * `checked` is taken out to turn a missing flag into false. The rest, `disabled` and `onChange`,
 * goes to `Tick` as it is.
 */
export function Switch({ label, checked = false, ...props }: SwitchProps) {
  return (
    <Tick isSwitch className="ov-small" checked={checked} {...props}>
      {label}
    </Tick>
  )
}
