// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { type ChangeEvent, Children, cloneElement, isValidElement, type ReactNode } from 'react'

/** What a control says of itself to have its changes reported. */
export interface DataHandlerProps {
  isDataHandler?: boolean
  type?: string
  /** The field of the wizard's data that it sets. */
  dataLabel?: string
  checked?: boolean
  onChange?: (event: ChangeEvent<HTMLInputElement>) => void
}

interface WizardContentProps {
  wrapperCls?: string
  promiseContentDidChange: (control: DataHandlerProps, change: Record<string, string | boolean>) => unknown
  children: ReactNode
}

/** One page of a wizard. It keeps no data: it turns the changes of its controls into changes of the wizard's. */
export function WizardContent({ wrapperCls, promiseContentDidChange, children }: WizardContentProps) {
  const watch = (child: ReactNode) => {
    if (!isValidElement<DataHandlerProps>(child) || !child.props.isDataHandler) return child
    return cloneElement(child, {
      onChange: ({ target }) => promiseContentDidChange(child.props, toChange(child.props, target.value)),
    })
  }
  return <div className={clsx('wizard-content', wrapperCls)}>{Children.map(children, watch)}</div>
}

function toChange({ type, dataLabel = '', checked }: DataHandlerProps, text: string) {
  if (type === 'checkbox') return { [dataLabel]: !checked }
  return type === 'text' ? { [dataLabel]: text } : {}
}
