import clsx from 'clsx'
import { createRef, type ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { Outlet, OutletViews, setOutlet } from './core/drawing.tsx'
import type { LegacyView, ViewClass } from './core/LegacyView.tsx'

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
export class LegacyViewRenderer extends BaseComponent<LegacyViewRendererProps> {
  instance: LegacyView | undefined
  private isMounted = false
  private readonly container = createRef<HTMLDivElement>()
  private readonly outlet = new Outlet()

  override componentDidMount(): void {
    this.isMounted = true
    setOutlet(this.container.current!, this.outlet)
    void this.mountView()
  }

  override componentWillUnmount(): void {
    this.isMounted = false
    this.instance?.destroy()
    this.instance = undefined
  }

  async componentDidLoad(container: Element, View: ViewClass): Promise<void> {
    if (!this.isMounted) return
    const view = new View(this.props.config ?? {})
    this.instance = view
    await view.render(container)
    if (this.instance === view) this.props.onComponentDidLoad?.(view as never)
  }

  override render(): ReactNode {
    return (
      <>
        <div ref={this.container} className={clsx(this.props.wrapperCls, 'legacy-renderer-container')} />
        <OutletViews outlet={this.outlet} />
      </>
    )
  }

  private async mountView(): Promise<void> {
    const View = this.props.controller ?? (await this.loadView())
    if (View && this.container.current) await this.componentDidLoad(this.container.current, View)
  }

  /** A page whose code can't be loaded stays empty. */
  private async loadView(): Promise<ViewClass | undefined> {
    const loaded = (await this.props.load?.().catch(() => undefined)) as ViewClass | { default?: ViewClass } | undefined
    return loaded && 'default' in loaded ? loaded.default : (loaded as ViewClass | undefined)
  }
}
