/*
 * Lays out a module as a toolbar on top, a left and a right column, a foldable part with its own
 * toolbar, and a place for prompts. The template creates the areas, and the render methods put
 * views into them through `renderInto`. An entity given before the first drawing is kept and
 * loaded by `afterRender`; later ones are stored at once.
 */
import type { ReactNode } from 'react'
import { bind } from '../binders/binders.tsx'
import { ModuleLayout, type Renderable } from './ModuleLayout.tsx'

/** A module with a toolbar, two columns and a part that can be folded away. */
export class CollapsableModuleLayout extends ModuleLayout {
  declare entity?: unknown
  declare _originalEntityData?: unknown
  /** The entity that waits for the first drawing. */
  declare _loadingParams?: { entity: unknown }
  declare moduleToolbarContainerDOM?: HTMLElement
  declare collapsablePanelToolbarContainerDOM?: HTMLElement
  declare moduleCollapsableContainerDOM?: HTMLElement

  override get COLUMNS(): Record<string, number> {
    return { LEFT: 0, RIGHT: 1, COLLAPSABLE: 2 }
  }

  override get LAYOUT_TYPES(): Record<string, string> {
    return { COLLAPSABLE_COLUMNS: 'js-collapsable-columns' }
  }

  /**
   * The waiting entity is cleared before it is loaded, so a later run doesn't load it a second
   * time.
   */
  override afterRender(): void {
    super.afterRender()
    const waiting = this._loadingParams
    this._loadingParams = undefined
    if (waiting) this._load(waiting.entity)
  }

  /**
   * Only the last early call counts: `load(a)` and then `load(b)` leaves b. The wrapping object
   * keeps a `load()` without an entity apart from no call at all.
   */
  override load(entity?: unknown): void {
    if (this.view) this._load(entity)
    else this._loadingParams = { entity }
  }

  /**
   * The default replaces undefined only: `load()` stores an empty entity, while `load(null)`
   * stores null.
   */
  _load(entity: unknown = {}): void {
    this.set('entity', entity)
    // Read back from the field, since `set` stores a plain object as an observable record and not
    // as the object passed in.
    this._originalEntityData = this.entity
  }

  /**
   * Does nothing before the content container exists, so call it after the first drawing.
   */
  override setLayout(type: string): void {
    this.contentContainerDOM?.classList.add(type)
  }

  /**
   * This and the next three methods build nothing by default, and no method of this class calls
   * them.
   */
  _constructLeftPanel(): unknown {
    return undefined
  }

  _constructRightPanel(..._selected: unknown[]): unknown {
    return undefined
  }

  _constructCollapsablePanel(): unknown {
    return undefined
  }

  _constructModuleToolbar(): unknown {
    return undefined
  }

  _renderModuleToolbar(toolbar?: Renderable): Promise<unknown> {
    return this.renderInto(this.moduleToolbarContainerDOM, toolbar)
  }

  /**
   * `_keepFocus` has no effect here. The default container is looked up at each call, so it is the
   * element known at that moment.
   */
  override renderLeft(view?: Renderable, _keepFocus?: boolean, container = this.leftContainerDOM): Promise<unknown> {
    return this.renderInto(container, view)
  }

  /**
   * The second argument may be a flag: `renderRight(view, true)` still renders into the right
   * container, and only an element changes the target.
   */
  override renderRight(view?: Renderable, container?: boolean | HTMLElement): Promise<unknown> {
    return this.renderInto(container instanceof HTMLElement ? container : this.rightContainerDOM, view)
  }

  renderCollapsablePanelToolbar(toolbar?: Renderable): Promise<unknown> {
    return this.renderInto(this.collapsablePanelToolbarContainerDOM, toolbar)
  }

  renderCollapsablePanel(view?: Renderable, container = this.moduleCollapsableContainerDOM): Promise<unknown> {
    return this.renderInto(container, view)
  }

  /**
   * Each name given to `area` is that of a field which holds an element, so rename both together.
   * The area of `renderRight` has the class of the middle column, because the foldable part stands
   * in the right one.
   */
  override _tplContent(): ReactNode {
    return (
      <div {...bind(this, { element: 'contentContainerDOM' }, { className: 'ov-module-layout__content' })}>
        {this.area('moduleToolbarContainerDOM', 'ov-module-layout__top')}
        <div className="middle-right-wrap">
          <div className="ov-module-layout__scroller">
            {this.area('leftContainerDOM', 'module-column module-left-column')}
            {this.area('rightContainerDOM', 'module-column module-middle-column')}
            <div className="module-column module-right-column">
              {this.area('collapsablePanelToolbarContainerDOM', 'ov-module-layout__toolbar')}
              {this.area('moduleCollapsableContainerDOM', 'ov-module-layout__collapsable')}
            </div>
          </div>
          {this.area('promptContainerDOM', 'ov-module-layout__prompts')}
        </div>
      </div>
    )
  }
}
