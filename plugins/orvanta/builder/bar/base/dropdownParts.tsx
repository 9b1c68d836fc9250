import clsx from 'clsx'
import { type ReactNode, useState } from 'react'
import { RangeSlider, type RangeSliderProps } from '#ui-kit/controls/RangeSlider.tsx'
import { keepFocus } from './ToolItem.tsx'

/** One control of a tool's dropdown under its name. */
export function DropdownSection({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <fieldset className="dropdown-section">
      {title && <legend className="dropdown-header">{title}</legend>}
      {children}
    </fieldset>
  )
}

interface ToolSliderProps extends Pick<RangeSliderProps, 'min' | 'max' | 'value' | 'valueSuffix' | 'wrapperCls'> {
  title?: string
  /** Told each value while the thumb moves, and once more, no longer adjusting, when it is let go. */
  onChange: (value: number, isAdjusting: boolean) => unknown
}

/** A section with a slider, which shows its own value while it is held. */
export function ToolSlider({ title, value, onChange, max = 100, valueSuffix = '%', ...slider }: ToolSliderProps) {
  const [held, setHeld] = useState<number>()
  const report = (isAdjusting: boolean) => (next: number) => {
    setHeld(isAdjusting ? next : undefined)
    onChange(next, isAdjusting)
  }
  return (
    <DropdownSection>
      <RangeSlider
        {...slider}
        {...{ max, valueSuffix }}
        label={title}
        value={held ?? value}
        showValue
        layoutVertical
        onRangeChange={report(true)}
        onRangeChangeComplete={report(false)}
      />
    </DropdownSection>
  )
}

export interface ToolChoice<Value> {
  value: Value
  text: string
  iconCls?: string
  picture?: ReactNode
}

interface ToolChoicesProps<Value> {
  choices: readonly ToolChoice<Value>[]
  chosen?: Value
  disabled?: boolean
  className?: string
  onChoose: (value: Value) => unknown
}

/** Buttons that show a picture each, of which one may be chosen. */
export function ToolChoices<Value extends string>(props: ToolChoicesProps<Value>) {
  const { choices, chosen, disabled, className, onChoose } = props
  return (
    <div className={clsx('ov-tool-choices', className)}>
      {choices.map(({ value, text, iconCls, picture }) => (
        <button
          key={value}
          type="button"
          className={clsx('toolbar-button tool-item', iconCls, value === chosen && 'selected')}
          disabled={disabled}
          title={text}
          aria-label={text}
          aria-pressed={chosen === undefined ? undefined : value === chosen}
          onMouseDown={keepFocus}
          onClick={() => onChoose(value)}
        >
          {picture}
        </button>
      ))}
    </div>
  )
}

interface ToolMenuItemProps {
  iconCls: string
  text: string
  disabled?: boolean
  onClick: () => unknown
}

/** An entry for a dropdown's `renderOptions`. */
export function ToolMenuItem({ iconCls, text, ...button }: ToolMenuItemProps) {
  return (
    <button type="button" role="menuitem" className="list-item menu-item" onMouseDown={keepFocus} {...button}>
      <span className={clsx('tool-icon', iconCls)} />
      <span className="tool-text">{text}</span>
    </button>
  )
}
