/*
 * Sorts its children into the fixed regions of a page by the role each one carries. `LayoutPart`
 * only carries the role and renders its content unchanged; the layout reads the role from the
 * element's props.
 */
import clsx from 'clsx'
import { Children, isValidElement, type ReactNode } from 'react'
import { bySlot } from '#ui-kit/layout/bySlot.ts'

const LAYOUT = {
  PRIMARY: 'primary',
  SECONDARY: 'secondary',
  TERTIARY: 'tertiary',
  QUATERNARY: 'quaternary',
  FOOTER: 'footer',
  OVERLAY: 'overlay',
} as const

/** Places the parts of a product's page by their `layoutRole`; those without one stand last in the main column. */
export function ProductDetailsLayout({ wrapperCls, children }: { wrapperCls?: string; children?: ReactNode }) {
  const { primary, secondary, tertiary, quaternary, footer, overlay } = bySlot(children, LAYOUT)
  // Keeps plain text and elements without a role. Only direct children are looked at, so a role on
  // an element nested inside another isn't seen here.
  const others = Children.toArray(children).filter(
    (child) => !(isValidElement<PartProps>(child) && child.props.layoutRole),
  )
  return (
    <div className={clsx('product-details', wrapperCls)}>
      <header className="product-details__primary">{primary}</header>
      <div className="product-details-inner">
        <div className="product-details__preview">
          <div className="item-preview">{tertiary}</div>
          <div className="product-details__secondary">{secondary}</div>
        </div>
        <div className="product-details__quaternary">{quaternary}</div>
        <div className="product-details__others">{others}</div>
        <div className="product-page-overlay purchase-confirmation">{overlay}</div>
      </div>
      <footer>{footer}</footer>
    </div>
  )
}

// Hung on the component, so that callers take the role names from the layout they use.
ProductDetailsLayout.LAYOUT = LAYOUT

interface PartProps {
  layoutRole?: string
  children?: ReactNode
}

export const LayoutPart = ({ children }: PartProps) => children
