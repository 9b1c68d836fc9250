/*
 * Draws a native range input whose value belongs to the owner. Movement goes out through
 * onRangeChange, and the owner has to pass the new value back for the slider to stay there.
 * Letting go, by pointer or by key, reports once more through onRangeChangeComplete, which suits
 * work too costly for each small move.
 */
import clsx from 'clsx'
import type { CSSProperties, KeyboardEvent, PointerEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface RangeSliderProps extends BaseProps {
  /**
   * No step is set on the input, so the browser's step of 1 counts from here; the defaults 0 and 1
   * leave just two positions.
   */
  min?: number
  max?: number
  value?: number
  disabled?: boolean
  hidden?: boolean
  label?: string
  showValue?: boolean
  /** Shown instead of the value. */
  displayedValue?: string | number
  /** A unit after the shown value. */
  valueSuffix?: string
  layoutVertical?: boolean
  wrapperCls?: string
  /** Each new value while the slider moves. */
  onRangeChange?: (value: number) => unknown
  /** The final value, when the slider is let go. */
  onRangeChangeComplete?: (value: number) => unknown
}

export class RangeSlider extends BaseComponent<RangeSliderProps> {
  static override readonly defaultProps: RangeSliderProps = {
    ...BaseComponent.defaultProps,
    min: 0,
    max: 1,
    value: 0,
    disabled: false,
    hidden: false,
    showValue: false,
    layoutVertical: false,
    wrapperCls: '',
    onRangeChange: () => {},
    onRangeChangeComplete: () => {},
  }

  /**
   * Reads the input itself, whose value is a string, hence Number. As an arrow function it keeps
   * its "this" when passed as a handler.
   */
  handleRelease = ({ currentTarget }: PointerEvent<HTMLInputElement> | KeyboardEvent<HTMLInputElement>): void => {
    this.props.onRangeChangeComplete?.(Number(currentTarget.value))
  }

  /**
   * Tabbing onto the slider also ends in a key release here; without the test it would report a
   * value that nobody changed.
   */
  handleKeyUp = (event: KeyboardEvent<HTMLInputElement>): void => {
    if (STEP_KEYS.test(event.key)) this.handleRelease(event)
  }

  override render(): ReactNode {
    const { min = 0, max = 1, value = 0, disabled, hidden, label, showValue, layoutVertical, wrapperCls } = this.props
    // The filled share in percent: 3 between 0 and 10 gives 30. An empty or reversed range gives 0
    // instead of dividing by zero.
    const filled = max > min ? ((value - min) / (max - min)) * 100 : 0
    return (
      <div className={clsx('ov-range-slider-container', layoutVertical && 'mod-column', wrapperCls)} hidden={hidden}>
        {label && <div className="ov-range-label">{label}</div>}
        <div className="ov-range-slider-container-inner">
          <div className="ov-range-slider-wrapper">
            <input
              type="range"
              className="ov-range-slider ov-range"
              style={{ '--v': `${filled}%` } as CSSProperties}
              min={min}
              max={max}
              value={value}
              disabled={disabled}
              aria-label={label ?? this.props.valueSuffix ?? `${min}–${max}`}
              onChange={(event) => this.props.onRangeChange?.(Number(event.target.value))}
              onPointerUp={this.handleRelease}
              onKeyUp={this.handleKeyUp}
            />
          </div>
          {showValue && <div className="ov-range-slider-value">{shownValue(this.props)}</div>}
        </div>
      </div>
    )
  }
}

const STEP_KEYS = /^(Arrow|Page|Home$|End$)/

/**
 * A displayedValue of 0 counts as given; only undefined, null and an empty string fall back to the
 * value. The suffix follows either one, so 60 with "%" reads "60%".
 */
export function shownValue({ displayedValue, value, valueSuffix }: RangeSliderProps): string {
  const isGiven = displayedValue !== undefined && displayedValue !== null && displayedValue !== ''
  return `${isGiven ? displayedValue : value}${valueSuffix ?? ''}`
}
