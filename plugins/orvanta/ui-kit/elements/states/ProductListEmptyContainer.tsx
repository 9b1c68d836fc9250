/*
 * Gives EmptyContainer the texts of the storefront where the caller has none of its own, and
 * leaves the drawing to it.
 */
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { EmptyContainer } from './EmptyContainer.tsx'

export interface ProductListEmptyContainerProps extends BaseProps {
  wrapperCls?: string
  loadingClassName?: string
  iconContainerClassName?: string
  header?: string
  description?: string
}

/** A store without products, or a search in it without results. */
export class ProductListEmptyContainer extends BaseComponent<ProductListEmptyContainerProps> {
  override render(): ReactNode {
    const { title, msg } = lang.storefront.productList.emptyState
    const { wrapperCls, loadingClassName, iconContainerClassName, header = title, description = msg } = this.props
    // Class names left out arrive as undefined, for which React puts in the defaultProps of
    // EmptyContainer, so they needn't be repeated here.
    return <EmptyContainer {...{ wrapperCls, loadingClassName, iconContainerClassName, header, description }} />
  }
}
