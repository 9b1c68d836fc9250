// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface TwoColumnFormRowProps extends BaseProps {
  /** One title for the row, or one for each child. */
  label?: string | string[]
  labelCls?: string
  /** The control comes before its title. */
  labelLast?: boolean
  noClass?: boolean
  disableColLayouts?: boolean
  required?: boolean
  /** Lets a click on a title focus or toggle its control. */
  labelFocus?: boolean
  hidden?: boolean
  wrapperCls?: string
  onClick?: (event: MouseEvent<HTMLLabelElement>) => unknown
  children?: ReactNode
}

/** A row with a title beside each control. */
export class TwoColumnFormRow extends BaseComponent<TwoColumnFormRowProps> {
  static override readonly defaultProps: TwoColumnFormRowProps = {
    ...BaseComponent.defaultProps,
    label: '',
    labelCls: '',
    disableColLayouts: false,
    required: false,
    labelFocus: false,
    hidden: false,
    wrapperCls: '',
    onClick: () => {},
  }

  handleLabelDidClick = (event: MouseEvent<HTMLLabelElement>): void => {
    // A click on the control itself is the control's own: a check box must still be ticked.
    const isOnControl = (event.target as Element).closest('input, select, textarea, button, a')
    if (!this.props.labelFocus && !isOnControl) event.preventDefault()
    this.props.onClick?.(event)
  }

  override render(): ReactNode {
    const { label = '', wrapperCls, required, hidden, children } = this.props
    return (
      <div className={clsx('form-row two-column right-constraint', wrapperCls, required && 'required')} hidden={hidden}>
        {Array.isArray(label)
          ? label.map((title, index) =>
              this.renderLabel(
                title,
                [children].flat()[index] as ReactNode,
                index === label.length - 1,
                title || index,
              ),
            )
          : this.renderLabel(label, children, false)}
      </div>
    )
  }

  private renderLabel(title: string, control: ReactNode, isRight: boolean, key?: string | number): ReactNode {
    const { labelCls, labelLast, noClass, disableColLayouts } = this.props
    const column = isRight ? 'right-col' : 'left-col'
    return (
      // biome-ignore lint/a11y: the control inside gives the label its meaning; the click is reported besides
      <label key={key} className={clsx(labelCls, !disableColLayouts && column)} onClick={this.handleLabelDidClick}>
        {labelLast && control}
        <span className={noClass ? undefined : 'field-title'}>{title}</span>
        {!labelLast && control}
      </label>
    )
  }
}
