/*
 * Puts a RangeSlider between two optional buttons and shows the value beside them. It holds no
 * value itself: dragging reports through the slider's callbacks, a button press through
 * onDecrement or onIncrement, and the owner must pass the new value back in.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { RangeSlider, type RangeSliderProps, shownValue } from './RangeSlider.tsx'

export interface IncrementDecrementScalerProps extends RangeSliderProps {
  showIncrementControls?: boolean
  /**
   * These flags alone switch the buttons off; the value is not compared with min or max here.
   */
  disableDecrement?: boolean
  disableIncrement?: boolean
  /**
   * Both callbacks receive the current value, not the next one: at 5, a press on plus reports 5.
   */
  onDecrement?: (value: number) => unknown
  onIncrement?: (value: number) => unknown
}

/** A slider between a minus and a plus button; its owner decides the step and the bounds. */
export class IncrementDecrementScaler extends BaseComponent<IncrementDecrementScalerProps> {
  /**
   * The minus button starts disabled, which fits the default value 0 at the default min 0. An
   * owner that shows the buttons must pass disableDecrement={false} to make it work.
   */
  static override readonly defaultProps: IncrementDecrementScalerProps = {
    ...RangeSlider.defaultProps,
    showIncrementControls: false,
    disableDecrement: true,
    disableIncrement: false,
    onDecrement: () => {},
    onIncrement: () => {},
  }

  override render(): ReactNode {
    const {
      value = 0,
      label,
      showIncrementControls,
      disableDecrement,
      disableIncrement,
      showValue,
      hidden,
    } = this.props
    // The outer container uses wrapperCls, hidden and showValue itself, so they are not handed on;
    // otherwise the class would apply twice and the value would show twice.
    const { min, max, disabled, layoutVertical, wrapperCls, onRangeChange, onRangeChangeComplete } = this.props
    return (
      <div className={clsx('ov-increment-decrement-scaler-container', wrapperCls)} hidden={hidden}>
        {label && <div className="ov-increment-decrement-scaler-label" />}
        <div className="ov-increment-decrement-scaler-container-inner">
          <div className="ov-increment-decrement-scaler-controls-container" data-repeats>
            {showIncrementControls && (
              <button
                type="button"
                className="ov-increment-decrement-scaler-button minimize"
                aria-label="−"
                disabled={disableDecrement}
                onClick={() => this.props.onDecrement?.(value)}
              />
            )}
            <RangeSlider
              {...{ min, max, value, disabled, label, layoutVertical, onRangeChange, onRangeChangeComplete }}
            />
            {showIncrementControls && (
              <button
                type="button"
                className="ov-increment-decrement-scaler-button add2"
                aria-label="+"
                disabled={disableIncrement}
                onClick={() => this.props.onIncrement?.(value)}
              />
            )}
          </div>
        </div>
        {showValue && <div className="ov-increment-decrement-scaler-value-container">{shownValue(this.props)}</div>}
      </div>
    )
  }
}
