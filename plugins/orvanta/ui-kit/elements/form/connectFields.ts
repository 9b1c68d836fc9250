import { Children, cloneElement, Fragment, isValidElement, type ReactNode } from 'react'
import type { FormOnChange } from './fieldChange.ts'

/** Gives the components among the children the form's change handler; plain page elements stay as they are. */
export function connectFields(children: ReactNode, prefix: string, formOnChange: FormOnChange): ReactNode {
  return Children.map(children, (child, index) => {
    if (!isValidElement(child)) return child
    const isComponent = typeof child.type !== 'string' && child.type !== Fragment
    return cloneElement(child, { key: `${prefix}-${index}-key`, ...(isComponent && { formOnChange }) } as object)
  })
}
