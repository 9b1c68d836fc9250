import type { ReactNode } from 'react'
import { BaseComponent, type PageResolution } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { Drawing } from './drawing.tsx'
import { type EventHandler, type Fields, ObservableRecord, unbindAll } from './ObservableRecord.ts'

/** What `new` takes and gives; a view class is handed around as a value in tabs, actions and renderers. */
export type ViewClass<View extends LegacyView = LegacyView> = new (options?: object) => View

export interface Plugin {
  type: string
  loader: () => Promise<ViewClass | { default: ViewClass }>
}

interface Life {
  drawing?: Drawing
  rendering?: Promise<void>
  isDestroyed: boolean
  proxies: WeakMap<object, EventHandler>
  plugins: LegacyView[]
  /** What ends listening to others. */
  endings: Set<() => void>
}

/** The address as a view has left it. */
let hashOfViews: string | undefined

const lives = new WeakMap<LegacyView, Life>()

/**
 * The base of the older screens: a record whose fields its template shows. A subclass gives the template as
 * `_tplContent`, sets defaults in `init`, works with its elements from `afterRender` on and ends its children in
 * `destroy`; each of the three calls the base's.
 */
export class LegacyView extends ObservableRecord {
  /** The drawn view; its element surrounds what the template gives. */
  declare view: { element: HTMLElement } | undefined
  declare isRenderComplete: boolean
  /** Holds the selection in the address in place of the class's own key. */
  declare selectionStateIdentifier?: string
  /** The view that a plug-in belongs to. */
  declare pluginContainer?: LegacyView

  /** The members that an override calls its base through. */
  static get fn(): LegacyView {
    // biome-ignore lint/complexity/noThisInStatic: a subclass means its own members
    return this.prototype
  }

  /** A subclass with the given members; tables such as `EVENTS` add to those of the base. */
  static extend<Base extends ViewClass, Members extends object>(
    this: Base,
    members: Members & ThisType<InstanceType<Base> & Members>,
  ): typeof LegacyView & (new (options?: object) => InstanceType<Base> & Members) {
    // biome-ignore lint/complexity/noThisInStatic: a subclass extends itself
    return extendClass(this, members) as never
  }

  constructor(options: object = {}) {
    super(options)
  }

  override init(options: object): void {
    lives.set(this, { isDestroyed: false, proxies: new WeakMap(), plugins: [], endings: new Set() })
    this.isRenderComplete = false
    super.init(options)
  }

  /** The names of the view's events. A subclass gives `{ ...super.EVENTS, OWN: 'own' }`. */
  get EVENTS(): Record<string, string> {
    return {}
  }

  get defaultPlugins(): Plugin[] {
    return []
  }

  /** Key of the selection in the address; a view without one keeps none. */
  get SELECTION_STATE(): string {
    return ''
  }

  /** Classes of the view's element. */
  get elementCls(): string {
    return ''
  }

  get lang(): typeof lang {
    return lang
  }

  get RESOLUTIONS(): typeof BaseComponent.RESOLUTION {
    return BaseComponent.RESOLUTION
  }

  get pageResolution(): PageResolution {
    return BaseComponent.pageResolution
  }

  get element(): HTMLElement | undefined {
    return this.view?.element
  }

  /**
   * The template, drawn again whenever a field that it reads has changed. It can be an option too, which puts a newer
   * element into an older screen: `new LegacyView({ _tplContent: () => <Feed /> })`.
   */
  _tplContent(): ReactNode {
    return null
  }

  /**
   * Draws the view into the container, at first after the running code; without a container at the page's end.
   * A view that is rendered already moves there.
   */
  render(container?: Element | null): Promise<void> {
    const life = lifeOf(this)
    if (container && life.drawing && life.drawing.element.parentElement !== container) {
      life.drawing.moveTo(container)
      if (this.isRenderComplete) this.redrawState()
    }
    life.rendering ??= Promise.resolve().then(() => this.draw(container ?? document.body))
    return life.rendering
  }

  /** The template stands in the page, and the element fields are set. */
  afterRender(): void {}

  /** For plug-ins: the view that they belong to has been rendered. */
  parentViewReady(_parent: LegacyView): void {}

  /** Ways for an owner to hand over data, before or after the view is rendered. */
  load(_data?: unknown): unknown {
    return undefined
  }

  loadResource(_data?: unknown): unknown {
    return undefined
  }

  getSelectionStateIdentifier(): string {
    return this.selectionStateIdentifier || this.SELECTION_STATE
  }

  /** What the address keeps of the view's selection. */
  protected readSelection(): unknown {
    const key = this.getSelectionStateIdentifier()
    return key ? HashState.get(key, true) : undefined
  }

  protected keepSelection(selection: unknown): void {
    const key = this.getSelectionStateIdentifier()
    this.writeAddress(() => key && HashState.set(key, selection))
  }

  /** Notes in the address what the page shows already. */
  protected writeAddress(write: () => unknown): void {
    write()
    hashOfViews = location.hash
  }

  /**
   * Shows what depends on the page around the view, such as the selection that the address holds. Called whenever the
   * view has been rendered, also into another place, and when the address changes under it.
   */
  redrawState(): void {}

  hasPermission(...codes: string[]): boolean {
    return UserStore.hasPermission(...codes)
  }

  /** The method bound to the view: the same function on each call, so that it can be unbound again. */
  proxy<Method extends (...args: never[]) => unknown>(method: Method): Method {
    const { proxies } = lifeOf(this)
    const known = proxies.get(method)
    if (known) return known as unknown as Method
    const bound = method.bind(this) as Method
    proxies.set(method, bound as unknown as EventHandler)
    return bound
  }

  /** Destroys what can be destroyed, such as child views that exist already. */
  _destroyProperty(...values: unknown[]): void {
    for (const value of values) (value as { destroy?: () => void } | null | undefined)?.destroy?.()
  }

  override bubble(event: string, source: ObservableRecord, ownEvent = event): () => void {
    const end = super.bubble(event, source, ownEvent)
    this.untilDestroyed(end)
    return end
  }

  destroy(): void {
    const life = lifeOf(this)
    if (life.isDestroyed) return
    life.isDestroyed = true
    this._destroyProperty(...life.plugins)
    for (const end of life.endings) end()
    for (const inner of life.drawing?.drawings.slice() ?? []) (inner.view as LegacyView).destroy()
    life.drawing?.remove()
    this.view = undefined
    this.isRenderComplete = false
    unbindAll(this)
  }

  /** The bound data: no methods, elements or other views. */
  override toJSON(): Fields {
    const isData = (value: unknown) => !(value instanceof LegacyView || value instanceof Node)
    const { view: _, ...fields } = super.toJSON.call(
      Object.fromEntries(Object.entries(this).filter(([, value]) => isData(value))),
    )
    return fields
  }

  protected get isDestroyed(): boolean {
    return lifeOf(this).isDestroyed
  }

  /**
   * Runs the function when the view is destroyed: the place to stop listening and to clear timers. Gives back what
   * forgets it again.
   */
  protected untilDestroyed(end: () => void): () => void {
    const { endings } = lifeOf(this)
    endings.add(end)
    return () => endings.delete(end)
  }

  private async draw(container: Element): Promise<void> {
    const life = lifeOf(this)
    if (life.isDestroyed) return
    const element = document.createElement('div')
    element.className = `ov-legacy-view ${this.elementCls}`.trim()
    life.drawing = new Drawing(this, element, container)
    if (!(await life.drawing.drawn) || life.isDestroyed) return
    this.view = { element }
    this.afterRender()
    this.isRenderComplete = true
    this.redrawState()
    if (this.getSelectionStateIdentifier()) this.followAddress()
    for (const plugin of this.defaultPlugins) void this.addPlugin(plugin)
  }

  private followAddress(): void {
    // What views write there themselves is shown already, or belongs to another view with the same key.
    const handleHashChange = () => {
      if (location.hash === hashOfViews) return
      // The user may go back, and then forward to what the views have written.
      hashOfViews = undefined
      this.redrawState()
    }
    window.addEventListener('hashchange', handleHashChange)
    this.untilDestroyed(() => window.removeEventListener('hashchange', handleHashChange))
  }

  private async addPlugin({ type, loader }: Plugin): Promise<void> {
    try {
      const loaded = await loader()
      if (this.isDestroyed) return
      const PluginView = 'default' in loaded ? loaded.default : loaded
      const plugin = new PluginView({ pluginContainer: this })
      lifeOf(this).plugins.push(plugin)
      plugin.parentViewReady(this)
    } catch (error) {
      ErrorLog.error(`LegacyView -> plug-in "${type}"`, error)
    }
  }
}

function lifeOf(view: LegacyView): Life {
  const life = lives.get(view)
  if (!life) throw new Error(`${view.constructor.name}: "init" has to call the base's first`)
  return life
}

function extendClass(Base: ViewClass, members: object): ViewClass {
  const Extended = class extends Base {}
  const inherited = Base.prototype as unknown as Fields
  for (const [name, value] of Object.entries(members)) {
    const base = inherited[name]
    const member = isPlainObject(value) && isPlainObject(base) ? { ...base, ...value } : value
    Object.defineProperty(Extended.prototype, name, { value: member, writable: true, configurable: true })
  }
  return Extended
}
