import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { AppRouter } from '#foundation/routing/AppRouter.ts'

export interface GlobalLogoProps extends BaseProps {
  wrapperCls?: string
  imgSrc?: string
  altText?: string
  /** The logo leads nowhere. */
  disable?: boolean
}

/** The product's logo, which leads to the home page. */
export class GlobalLogo extends BaseComponent<GlobalLogoProps> {
  goHome = (event: MouseEvent): void => {
    event.preventDefault()
    if (!this.props.disable) AppRouter.navigate('/')
  }

  override render(): ReactNode {
    const { wrapperCls, imgSrc, altText, disable } = this.props
    return (
      <div className={clsx('global-logo-container', wrapperCls)}>
        {/* biome-ignore lint/a11y/useValidAnchor: a link without an address, as the route is ours to change */}
        <a href="#!/" aria-disabled={disable} onClick={this.goHome}>
          <img className="logo-image" src={imgSrc} alt={altText ?? ''} />
        </a>
      </div>
    )
  }
}
