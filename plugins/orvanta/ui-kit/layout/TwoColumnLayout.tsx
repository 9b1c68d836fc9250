// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { memo, type ReactNode } from 'react'

export interface TwoColumnLayoutProps {
  wrapperCls?: string
  children?: ReactNode
}

/** A narrow menu column and the content beside it; the first two children fill them. */
export const TwoColumnLayout = memo(function TwoColumnLayout({ wrapperCls = '', children }: TwoColumnLayoutProps) {
  const [menu, content] = [children].flat()
  return (
    <main className={clsx('ov-element-layout--two-col-00-11', wrapperCls)}>
      <div className="ov-element-layout--two-col-00-11__menu-wrapper">{menu as ReactNode}</div>
      <div className="ov-element-layout--two-col-00-11__content-wrapper">{content as ReactNode}</div>
    </main>
  )
})
