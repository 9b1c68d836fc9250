/*
 * Two page frames that draw empty containers and let views be rendered into them later. Drawing
 * fills the element fields through bind, and the render methods pass those fields to the shared
 * renderInto. Until the page is drawn, such a call renders nothing and resolves to undefined, so
 * the page has to be rendered first.
 */
import type { ReactNode } from 'react'
import { bind } from '../binders/binders.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import type { Renderable } from './ModuleLayout.tsx'

/** A page with a header over a module. */
export class ModulePageView extends LegacyView {
  declare _showPageHeader: boolean
  declare _pageHeaderDOM?: HTMLElement
  declare _pageModuleDOM?: HTMLElement

  override init(options: object): void {
    // The header is hidden by default, but the options can show it from the start.
    super.init({ _showPageHeader: false, ...options })
  }

  renderPageHeader(view?: Renderable): Promise<unknown> {
    // The flag is set before it is known whether there is a view, so a call without one shows an
    // empty header.
    this.set('_showPageHeader', true)
    return renderInto(this, this._pageHeaderDOM, view)
  }

  renderPageModule(view?: Renderable): Promise<unknown> {
    return renderInto(this, this._pageModuleDOM, view)
  }

  override _tplContent(): ReactNode {
    return (
      <div className="ov-module-page">
        <header {...bind(this, { element: '_pageHeaderDOM', visible: '_showPageHeader' })} />
        <div {...bind(this, { element: '_pageModuleDOM' }, { className: 'ov-module-page__module' })} />
      </div>
    )
  }
}

/** The body of a page: a column at the start and the contents. */
export class BodyWrapperLayout extends LegacyView {
  declare bodyWrapperCls: string
  declare leftContainerDOM?: HTMLElement
  declare centerContainerDOM?: HTMLElement

  override init(options: object): void {
    super.init({ bodyWrapperCls: 'ov-body-wrapper', ...options })
  }

  renderLeft(view?: Renderable): Promise<unknown> {
    return renderInto(this, this.leftContainerDOM, view)
  }

  renderCenter(view?: Renderable): Promise<unknown> {
    return renderInto(this, this.centerContainerDOM, view)
  }

  /**
   * ModuleLayout looks for these class names when it focuses a column: it finds the page by
   * ov-body-container and marks the left or the center column inactive. Renaming them here would
   * break that link.
   */
  override _tplContent(): ReactNode {
    return (
      <div className={`${this.bodyWrapperCls} ov-body-container`}>
        <div {...bind(this, { element: 'leftContainerDOM' }, { className: 'page-column page-left-column' })} />
        <div {...bind(this, { element: 'centerContainerDOM' }, { className: 'page-column page-center-column' })} />
      </div>
    )
  }
}

/** Nothing is rendered into a page that isn't there yet. */
async function renderInto(page: LegacyView, container?: HTMLElement, view?: Renderable): Promise<unknown> {
  // Unlike ModuleLayout, this binds no prompt event: a view rendered here needs someone else to
  // show its panels.
  return page.view && view ? view.render(container) : undefined
}
