/*
 * Supplies the bare list and its entries for the quick links; the `ref` reaches the `ul` itself,
 * so its owner can measure the row.
 */
import clsx from 'clsx'
import type { ReactNode, Ref } from 'react'

export function QuickLinkNavigation({ ref, children }: { ref?: Ref<HTMLUListElement>; children?: ReactNode }) {
  return (
    <ul ref={ref} className="ov-quicklink-navigation">
      {children}
    </ul>
  )
}

export function QuickLinkListItem({ wrapperCls, children }: { wrapperCls?: string; children?: ReactNode }) {
  return <li className={clsx('ov-quicklink-list-item', wrapperCls)}>{children}</li>
}
