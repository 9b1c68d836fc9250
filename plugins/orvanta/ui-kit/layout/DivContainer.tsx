/*
 * Puts its children into a div, so that several of them can fill one place of a layout together;
 * layoutRole itself isn't written to the div.
 */
import clsx, { type ClassValue } from 'clsx'
import type { CSSProperties, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface DivContainerProps extends BaseProps {
  /**
   * Takes what clsx takes: ['a', { b: true }] becomes "a b".
   */
  className?: ClassValue
  style?: CSSProperties
  /** Read by the layouts around it. */
  layoutRole?: string
  children?: ReactNode
}

export class DivContainer extends BaseComponent<DivContainerProps> {
  override render(): ReactNode {
    const { className, style, children } = this.props
    return (
      <div className={clsx(className)} style={style}>
        {children}
      </div>
    )
  }
}
