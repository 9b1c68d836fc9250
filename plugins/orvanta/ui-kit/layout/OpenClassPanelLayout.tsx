/*
 * Draws a panel of a header container over a body container, with a title between two groups of
 * actions in the header. OpenClassPanelLayout keeps the class name and the body for the panel and
 * hands the remaining props to the header, so wrapperCls doesn't reach the header row. After it is
 * drawn, the header measures its two sides and gives both the same minimum width.
 */
import clsx from 'clsx'
import { memo, type ReactNode, useLayoutEffect, useRef } from 'react'

export interface OpenClassPanelHeaderProps {
  wrapperCls?: string
  ActionsLeft?: ReactNode
  Title: ReactNode
  ActionsRight?: ReactNode
}

/** A header row whose title stays in the middle: both sides are as wide as the wider one. */
export const OpenClassPanelHeader = memo(function OpenClassPanelHeader({
  wrapperCls = '',
  ActionsLeft,
  Title,
  ActionsRight,
}: OpenClassPanelHeaderProps) {
  const left = useRef<HTMLDivElement>(null)
  const right = useRef<HTMLDivElement>(null)
  // Without a dependency list this runs after each render of the header, as other actions may have
  // other widths, and before the browser paints.
  useLayoutEffect(() => {
    const sides = [left.current!, right.current!]
    // The last minimum has to go before measuring: offsetWidth would include it, and the sides
    // could grow but never shrink.
    for (const side of sides) side.style.minWidth = ''
    // Sides of 40 and 96 pixels both get 96px.
    const width = Math.max(...sides.map((side) => side.offsetWidth))
    for (const side of sides) side.style.minWidth = `${width}px`
  })
  return (
    <header className={clsx('ov-ocm-panel-header', wrapperCls)}>
      <div className="ov-ocm-panel-header__inner">
        <div ref={left} className="ov-ocm-panel-header__left-actions">
          {ActionsLeft}
        </div>
        <div className="ov-ocm-panel-header__title-container">{Title}</div>
        <div ref={right} className="ov-ocm-panel-header__right-actions">
          {ActionsRight}
        </div>
      </div>
    </header>
  )
})

export interface OpenClassPanelProps {
  wrapperCls?: string
  HeaderUI?: ReactNode
  BodyUI: ReactNode
}

export const OpenClassPanel = memo(function OpenClassPanel({ wrapperCls = '', HeaderUI, BodyUI }: OpenClassPanelProps) {
  return (
    <section className={clsx('ov-ocm-panel', wrapperCls)}>
      {HeaderUI && <div className="ov-ocm-panel__header-container">{HeaderUI}</div>}
      <div className="ov-ocm-panel__body-container">{BodyUI}</div>
    </section>
  )
})

export interface OpenClassPanelLayoutProps extends OpenClassPanelHeaderProps {
  BodyUI: ReactNode
}

/** A panel of the class session: a title between actions, and a body. */
export const OpenClassPanelLayout = memo(function OpenClassPanelLayout({
  wrapperCls = '',
  BodyUI,
  ...header
}: OpenClassPanelLayoutProps) {
  return <OpenClassPanel wrapperCls={wrapperCls} BodyUI={BodyUI} HeaderUI={<OpenClassPanelHeader {...header} />} />
})
