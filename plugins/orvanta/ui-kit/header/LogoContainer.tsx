// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface LogoContainerProps extends BaseProps {
  wrapperCls?: string
  text?: string
  /** Read by the header around it. */
  layoutRole?: string
}

/** The page's name in the logo's place. */
export class LogoContainer extends BaseComponent<LogoContainerProps> {
  override shouldComponentUpdate({ wrapperCls, text }: LogoContainerProps): boolean {
    return wrapperCls !== this.props.wrapperCls || text !== this.props.text
  }

  override render(): ReactNode {
    return (
      <div className={clsx('logo-container', this.props.wrapperCls)}>
        {this.props.text && <h1>{this.props.text}</h1>}
      </div>
    )
  }
}
