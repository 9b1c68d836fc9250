/*
 * Base for panels that have a title, a menu of actions in the header and a body that subclasses
 * fill. After the panel is rendered it builds a `FormActionMenu` in the header and loads the
 * actions of its item; an item that arrives too early waits in `item` and `actionSet`. A chosen
 * action comes back as a menu event, and if it names a class, a view is made from it. The panel
 * doesn't show that view itself: it hands it to its host by an event, and reports its own end the
 * same way.
 */
import type { ReactNode } from 'react'
import { bind } from '../binders/binders.tsx'
import { LegacyView, type ViewClass } from '../core/LegacyView.tsx'
import { ObservableRecord } from '../core/ObservableRecord.ts'
import { FormActionMenu, type ItemAction } from './FormActionMenu.tsx'

/** A panel with actions in its header. An action may open a panel of its own on top. */
export class ActionPanel extends LegacyView {
  declare title?: string
  /** A panel with at most two actions is light. */
  declare autoPanelLayout: boolean
  /**
   * Copied to the menu, like the two fields below, when `renderFormAction` builds it; a later
   * change here doesn't reach that menu.
   */
  declare disableSpreadMenu: boolean
  declare actionMenuZIndex?: number
  declare optionsButton?: FormActionMenu['optionsButton']
  declare formAction?: FormActionMenu
  declare item?: unknown
  declare actionSet?: object
  declare panelHeaderDOM?: HTMLElement
  declare panelBodyDOM?: HTMLElement

  override get EVENTS() {
    return { ...super.EVENTS, PROMPT: 'prompted', ENTITY_CHANGED: 'entity:changed', DISPOSE: 'dispose' }
  }

  override get elementCls(): string {
    return 'panel-container'
  }

  /**
   * Defaults are set here rather than by initialisers, which would run after `init` and overwrite
   * the options.
   */
  override init(options: object): void {
    super.init({ autoPanelLayout: false, disableSpreadMenu: false, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    void this.renderFormAction()
  }

  /**
   * The menu gets its settings and handlers before it is rendered. `formAction` is set before the
   * wait, so `loadItemActions` can find a menu without an element; it then parks the item, which
   * the last line picks up.
   */
  async renderFormAction(): Promise<void> {
    const menu = new FormActionMenu()
    menu.disableSpreadMenu = this.disableSpreadMenu
    menu.actionMenuZIndex = this.actionMenuZIndex
    menu.optionsButton = this.optionsButton
    menu.bind(menu.EVENTS.FORM_ACTION_SELECTED, this.proxy(this._onFormActionSelected))
    menu.bind(menu.EVENTS.FORM_ACTION_COMPLETE, this.proxy(this._onFormActionComplete))
    this.formAction = menu
    await menu.render(this.panelHeaderDOM)
    if (this.item && this.actionSet) await this.loadItemActions(this.item, this.actionSet)
  }

  async loadItemActions(item: unknown, actionSet: object, grouping?: string[]): Promise<void> {
    const menu = this.formAction
    if (!menu?.element || !this.element) {
      this.item = item
      this.actionSet = actionSet
      return
    }
    // Hidden while the actions are replaced, and shown again once they are known.
    menu.element.hidden = true
    const { length } = await menu.populateActions(item, actionSet, grouping)
    // With `autoPanelLayout`, two actions make the panel light and three take the class away;
    // without it the class is taken away whatever the count. The element is checked again because
    // it may have gone during the wait.
    this.element?.classList.toggle('light', this.autoPanelLayout && length <= 2)
    if (menu.element) menu.element.hidden = false
  }

  /**
   * The action's own `handler` has already run by the time this event comes; without an
   * `actionClass` nothing more happens.
   */
  async _onFormActionSelected({ action, item }: { action: ItemAction; item: unknown }): Promise<void> {
    if (action.actionClass) this.prompt(await this._createActionClass(action.actionClass, action, item))
  }

  /**
   * Already bound in `renderFormAction`, so a subclass only needs to override it.
   */
  _onFormActionComplete(_event: object): void {}

  _createActionClass(
    ActionClass: ViewClass,
    { actionClassConfig = {} }: ItemAction,
    item: unknown,
  ): LegacyView | Promise<LegacyView> {
    // An observable config is turned into a plain one, which drops fields that hold functions. The
    // config is spread after `item`, so an `item` of its own wins.
    const config = actionClassConfig instanceof ObservableRecord ? actionClassConfig.toJSON() : actionClassConfig
    return new ActionClass({ item, ...config })
  }

  /**
   * Gives undefined if there is no menu yet, or if the action is unknown or disabled.
   */
  forceAction(action: string | ItemAction): unknown {
    return this.formAction?.forceAction(action)
  }

  prompt(panel?: LegacyView, center?: boolean, isStatic?: boolean): void {
    if (panel) this.trigger(this.EVENTS.PROMPT, { panel, center, isStatic })
  }

  /** Tells the host that the panel is done. */
  close(): void {
    this.trigger(this.EVENTS.DISPOSE)
  }

  scrollToTop(): void {
    this.panelBodyDOM?.scrollTo({ top: 0 })
  }

  /**
   * The menu is a view of its own, made by this panel, so the panel ends it too.
   */
  override destroy(): void {
    this._destroyProperty(this.formAction)
    super.destroy()
  }

  /** What stands below the header. */
  _panelContent(): ReactNode {
    return null
  }

  /**
   * The header element is drawn even without a title, because the menu is rendered into it.
   */
  override _tplContent(): ReactNode {
    return (
      <>
        <div {...bind(this, { element: 'panelHeaderDOM' }, { className: 'panel-header' })}>
          {this.title && <h2 className="panel-header-title">{this.title}</h2>}
        </div>
        <div {...bind(this, { element: 'panelBodyDOM' }, { className: 'panel-body' })}>
          <div className="panel-body-inner">{this._panelContent()}</div>
        </div>
      </>
    )
  }
}
