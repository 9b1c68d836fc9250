/*
 * Mounts an older view class, given directly or loaded on demand, inside a React screen. The slot
 * passes its container to `mountView`, which finds the class and lets `componentDidLoad` create,
 * render and report the view. The `container` field marks the current mount, so results that
 * arrive after the cleanup has cleared it are ignored. A failed load replaces the slot with a
 * failure message.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { LoadFailure } from '#foundation/routing/LoadFailure.tsx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { LegacyView, ViewClass } from './core/LegacyView.tsx'
import { ViewSlot } from './core/ViewSlot.tsx'

export interface LegacyViewRendererProps extends BaseProps {
  controller?: ViewClass
  /** Asked for the view class when there is no `controller`. */
  load?: () => Promise<unknown>
  /** The options of the view. */
  config?: object
  wrapperCls?: string
  /** Called with the view once it is rendered. */
  onComponentDidLoad?: (view: never) => unknown
}

/** An older view inside a newer screen. It lives as long as this element, whatever properties change. */
export class LegacyViewRenderer extends BaseComponent<LegacyViewRendererProps, { hasFailed?: boolean }> {
  instance: LegacyView | undefined
  private container: HTMLElement | undefined

  async componentDidLoad(container: HTMLElement, View: ViewClass): Promise<void> {
    // Loading may end after the element has gone or been mounted anew; a view made then would
    // never be destroyed by the cleanup.
    if (container !== this.container) return
    const view = new View(this.props.config ?? {})
    this.instance = view
    await view.render(container)
    // The cleanup may have destroyed the view while it was rendering, and such a view is not
    // reported.
    if (this.instance === view) this.props.onComponentDidLoad?.(view as never)
  }

  override render(): ReactNode {
    if (this.state.hasFailed) return <LoadFailure />
    return <ViewSlot className={clsx(this.props.wrapperCls, 'legacy-renderer-container')} onMount={this.mountView} />
  }

  private readonly mountView = (container: HTMLElement): (() => void) => {
    this.container = container
    // The second handler sees only failures of `findView`, so an error in rendering the view is
    // not shown as a failed load.
    this.findView().then(
      (View) => View && this.componentDidLoad(container, View),
      (error: unknown) => {
        ErrorLog.error('LegacyViewRenderer -> load', error)
        if (container === this.container) this.setState({ hasFailed: true })
      },
    )
    return () => {
      this.instance?.destroy()
      this.instance = undefined
      this.container = undefined
    }
  }

  private async findView(): Promise<ViewClass | undefined> {
    // A `controller` wins over `load`. With neither, the result is undefined and the slot stays
    // empty.
    const { controller, load } = this.props
    if (controller) return controller
    const loaded = (await load?.()) as ViewClass | { default?: ViewClass } | undefined
    return loaded && 'default' in loaded ? loaded.default : (loaded as ViewClass | undefined)
  }
}
