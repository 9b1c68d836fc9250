/*
 * Turns its props into an EmptyBlock: the class names are joined from fixed parts and flags, and
 * the texts fall back to those of the user's language. It holds no state, so a subclass can change
 * the outcome through its props, its defaults or its own render.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { EmptyBlock } from './EmptyBlock.tsx'

export interface EmptyContainerProps extends BaseProps {
  wrapperCls?: string
  /** Names the picture of this empty state. */
  iconCls?: string
  initialLoading?: boolean
  loadingClassName?: string
  iconContainerClassName?: string
  header?: string
  description?: string
  verticalCentering?: boolean
}

/** The empty state that feature pages derive their own from. */
export class EmptyContainer<P = object> extends BaseComponent<P & EmptyContainerProps> {
  /**
   * A static field hides the inherited one, so the defaults of BaseComponent have to be spread in
   * again.
   */
  static override readonly defaultProps: EmptyContainerProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: 'empty-state',
    iconCls: '',
    loadingClassName: 'loading',
    iconContainerClassName: 'icon-container',
    verticalCentering: false,
  }

  override render(): ReactNode {
    const texts = lang.core.empty.container
    const { wrapperCls, iconCls, initialLoading, loadingClassName, iconContainerClassName } = this.props
    // The texts get their defaults here and not in defaultProps, so they are read from lang at
    // each render. Only undefined is replaced: an empty header stays empty.
    const { header = texts.header, description = texts.description, verticalCentering } = this.props
    return (
      <EmptyBlock
        className={clsx(
          wrapperCls,
          iconCls,
          initialLoading && loadingClassName,
          verticalCentering && 'vertical-center',
        )}
        iconContainerClassName={iconContainerClassName}
        title={header}
        description={description}
      />
    )
  }
}
