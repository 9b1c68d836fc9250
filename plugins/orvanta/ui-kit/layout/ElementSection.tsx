// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { memo, type ReactNode } from 'react'

export interface ElementSectionProps {
  defaultStyles?: boolean
  padding?: boolean
  wrapperCls?: string
  children?: ReactNode
}

export const ElementSection = memo(function ElementSection({
  defaultStyles = true,
  padding = true,
  wrapperCls = '',
  children,
}: ElementSectionProps) {
  return (
    <section className={clsx(wrapperCls, !padding && 'mod-no-padding', defaultStyles && 'ov-element-section')}>
      {children}
    </section>
  )
})
