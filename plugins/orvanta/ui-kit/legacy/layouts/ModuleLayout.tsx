/*
 * Draws a top area and three columns, tracks which column has the focus, and stacks prompted
 * panels above them. Views enter through the render methods, which focus their column unless told
 * not to and then hand over to renderInto, where the view's prompt event is bound to this layout's
 * stack. Each change of that stack ends in _showPromptableMask, which puts up or removes the masks
 * and watches clicks for the newest panel. Details that cover their list on small pages add a step
 * to AppRouter, so that Back uncovers the list. The element fields are filled by drawing, so most
 * of this has an effect only after render.
 */
import type { MouseEvent as ClickEvent, ReactNode } from 'react'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { type Bindings, bind } from '../binders/binders.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import { cancelClick } from '../core/watchPageClicks.ts'
import { judgeClick, type StackedPanel, watchPanel } from './promptedPanels.ts'

/**
 * EVENTS is optional: a view without a PROMPT event is rendered all the same, but cannot put
 * panels on the stack.
 */
export type Renderable = { render: (container?: Element | null) => Promise<unknown>; EVENTS?: Record<string, string> }

interface PromptRequest {
  panel?: StackedPanel
  center?: boolean
  /** The panel stays until it closes itself. */
  isStatic?: boolean
}

/** Under the dialogs, in which panels ask. */
const LAYERS = {
  mask: 'calc(var(--ov-z-overlay) - 2)',
  panel: 'calc(var(--ov-z-overlay) - 1)',
  columns: 'var(--ov-z-overlay)',
}

/** Columns of an older module page, and over them the panels that the user works in, the newest on top. */
export class ModuleLayout extends LegacyView {
  declare layout: string
  declare wrapperCls?: string
  declare hideRightColumn: boolean
  declare showTopContainer: boolean
  /**
   * Oldest first, so the last entry is the panel on top. Changes assign a new array and leave the
   * old one untouched.
   */
  declare promptableStack: StackedPanel[]
  declare contentContainerDOM?: HTMLElement
  declare topContainerDOM?: HTMLElement
  declare leftContainerDOM?: HTMLElement
  declare middleContainerDOM?: HTMLElement
  declare rightContainerDOM?: HTMLElement
  declare scrollingContainerDOM?: HTMLElement
  declare columnNavIconDOM?: HTMLElement
  declare promptContainerDOM?: HTMLElement
  /** Over the whole page, and over the columns that the panel stands in. */
  declare largeMask?: HTMLElement
  declare smallMask?: HTMLElement
  /**
   * Ends the click watch of the top panel. It is unset while no drawn panel is on the stack.
   */
  declare stopWatching?: () => void
  /** The details were opened by `openDetailPanel`, so that Back is to close them. */
  declare private hasOpenedDetails?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, COLUMN_FOCUSED: 'column:focused' }
  }

  get LAYOUT_TYPES(): Record<string, string> {
    return { WISE_GUYS: 'js-wise-guys', DUAL_HANDLE: 'js-dual-handle' }
  }

  get LAYOUT_MODIFIERS(): Record<string, string> {
    return { ALT: 'mod-alt' }
  }

  get COLUMNS(): Record<string, number> {
    return { LEFT: 0, MIDDLE: 1, RIGHT: 2 }
  }

  override get elementCls(): string {
    return 'ov-module-layout'
  }

  /**
   * The defaults come before the options, so a caller's values win. The first entry of
   * LAYOUT_TYPES is the default layout, here js-wise-guys, and a subclass changes it by overriding
   * the getter.
   */
  override init(options: object): void {
    super.init({
      layout: Object.values(this.LAYOUT_TYPES)[0],
      hideRightColumn: false,
      showTopContainer: false,
      ...options,
    })
    this.promptableStack = []
  }

  /**
   * The layout class and the scroll listener need the drawn elements, so they are set here and not
   * in init.
   */
  override afterRender(): void {
    super.afterRender()
    this.setLayout(this.layout)
    for (const query of [MEDIA_QUERIES.SMALL, MEDIA_QUERIES.MEDIUM, MEDIA_QUERIES.LARGE]) this.followSize(query)
  }

  /**
   * The wrapper classes are added even when the type is unknown, but the layout then stays as it
   * was. With wrapperCls "drive" and type "js-dual-handle", js-wise-guys is taken off and both of
   * the others are on the element.
   */
  setLayout(type: string): void {
    if (!this.contentContainerDOM) return
    const { classList } = this.contentContainerDOM
    const wrapperClasses = this.wrapperCls?.split(/\s+/).filter(Boolean) ?? []
    classList.add(...wrapperClasses)
    const types = Object.values(this.LAYOUT_TYPES)
    if (!types.includes(type)) return
    this.layout = type
    classList.remove(...types)
    classList.add(type)
    // Taking the handler off first keeps one listener however often the layout is set. This relies
    // on proxy giving the same function for the same method.
    this.scrollingContainerDOM?.removeEventListener('scroll', this.proxy(this._onScroll))
    this.scrollingContainerDOM?.addEventListener('scroll', this.proxy(this._onScroll))
  }

  /**
   * Replaces the modifiers rather than adding to them: a call without arguments clears them, and
   * unknown names are dropped.
   */
  setLayoutModifiers(...modifiers: string[]): void {
    const known = Object.values(this.LAYOUT_MODIFIERS)
    this.contentContainerDOM?.classList.remove(...known)
    this.contentContainerDOM?.classList.add(...modifiers.filter((modifier) => known.includes(modifier)))
  }

  /** Where a page follows the scrolling of its columns. */
  _onScroll(_event: Event): void {}

  /**
   * Does nothing before the view is drawn. LEFT keeps the middle column active, since both belong
   * to the list side: LEFT gives middle active and right inactive, RIGHT gives the reverse. The
   * dual-handle layout leaves these two marks alone.
   */
  focusColumn(column: number, showRight?: boolean): void {
    if (!this.view) return
    const { LEFT, MIDDLE, RIGHT } = this.COLUMNS
    const content = this.contentContainerDOM
    if (this.layout !== this.LAYOUT_TYPES.DUAL_HANDLE) {
      const isMiddleActive = column === MIDDLE || column === LEFT
      this.middleContainerDOM?.classList.toggle('module-column-inactive', !isMiddleActive)
      this.rightContainerDOM?.classList.toggle('module-column-inactive', column !== RIGHT)
    }
    // Only an explicit false hides the right column; leaving the argument out shows it again.
    if (column === RIGHT) this.set('hideRightColumn', showRight === false)
    // LEFT leaves this class as it was. isListCovered and the Back button read it to tell whether
    // the details are in front.
    if (column === RIGHT || column === MIDDLE) content?.classList.toggle('column-right-focused', column === RIGHT)
    this.columnNavIconDOM?.classList.toggle('rotate180', column !== RIGHT && column !== MIDDLE)

    // The columns of the surrounding page are outside this layout and may be absent. Their marks
    // are all cleared first, so that at most one of the two sides is inactive afterwards: the
    // center for LEFT, the left column for anything else.
    const page = content?.closest('.ov-body-container')
    for (const pageColumn of page?.querySelectorAll('.page-column') ?? []) {
      pageColumn.classList.remove('page-column-inactive')
    }
    const inactive = column === LEFT ? '.page-center-column' : '.page-left-column'
    page?.querySelector(inactive)?.classList.add('page-column-inactive')
    this.trigger(this.EVENTS.COLUMN_FOCUSED, { column })
  }

  displayMiddleRightFlexCol(isMiddleFlexible: boolean, isRightFlexible: boolean): void {
    this.middleContainerDOM?.classList.toggle('display-flex-col', isMiddleFlexible)
    this.rightContainerDOM?.classList.toggle('display-flex-col', isRightFlexible)
  }

  /**
   * The top area becomes visible even when no view is passed.
   */
  renderTop(view?: Renderable, container = this.topContainerDOM): Promise<unknown> {
    this.set('showTopContainer', true)
    return this.renderInto(container, view)
  }

  /** The flag keeps the focus where it is; elsewhere only the focused column shows on small pages. */
  renderLeft(view?: Renderable, keepFocus?: boolean, container = this.leftContainerDOM): Promise<unknown> {
    if (!keepFocus) this.focusColumn(this.COLUMNS.LEFT!)
    return this.renderInto(container, view)
  }

  renderCenter(view?: Renderable, keepFocus?: boolean, container = this.middleContainerDOM): Promise<unknown> {
    if (!keepFocus) this.focusColumn(this.COLUMNS.MIDDLE!)
    return this.renderInto(container, view)
  }

  renderRight(view?: Renderable, keepFocus?: boolean, container = this.rightContainerDOM): Promise<unknown> {
    if (!keepFocus) this.focusColumn(this.COLUMNS.RIGHT!)
    return this.renderInto(container, view)
  }

  /** Shows the details. Where they take the place of their list, the browser's Back leads there again. */
  openDetailPanel(): void {
    // The order matters: followCovering reads this flag and also the class that focusColumn sets,
    // so both must be in place before it runs.
    this.hasOpenedDetails = true
    this.focusColumn(this.COLUMNS.RIGHT!)
    this.followCovering()
  }

  /** Back to the list on pages that show one column at a time. */
  closeDetailPanel(): void {
    this.focusColumn(this.COLUMNS.MIDDLE!)
  }

  /** The way back on such pages: from the details to the list, and from there to the column at the page's start. */
  _columnNavigationClick(event: ClickEvent): void {
    // On each click the way back is one column: from RIGHT to MIDDLE, and on the next click from
    // MIDDLE to LEFT.
    event.preventDefault()
    const { LEFT, MIDDLE } = this.COLUMNS
    const isRightFocused = this.contentContainerDOM?.classList.contains('column-right-focused')
    this.focusColumn(isRightFocused ? MIDDLE! : LEFT!)
  }

  /** Shows the panels that the view prompts on this layout's stack. */
  allowPrompt(view: Renderable): void {
    // Views that aren't a LegacyView, or have no PROMPT event, are passed over.
    const event = view.EVENTS?.PROMPT
    if (!event || !(view instanceof LegacyView)) return
    const handlePrompt = this.proxy(this._onPrompt)
    // A view may be rendered here more than once. Unbinding first keeps a single handler, as a
    // second one would stack the same panel twice.
    view.unbind(event, handlePrompt)
    view.bind(event, handlePrompt)
  }

  /**
   * Requests without a panel are ignored. The static mark is put on the panel itself before it is
   * stacked, so it is there by the time clicks are watched.
   */
  _onPrompt({ panel, center, isStatic }: PromptRequest): void {
    if (panel && isStatic) panel.__promptModal = true
    if (panel) void this.prompt(panel, center)
  }

  /**
   * The panel may prompt further panels, which join the same stack. It is stacked before the wait
   * for its rendering, so a disposal in the meantime still finds it there. The class and the mask
   * come after the wait because they need the panel's element.
   */
  async prompt(panel: StackedPanel, isCentred = false): Promise<void> {
    this.allowPrompt(panel)
    if (panel.EVENTS.DISPOSE) panel.one(panel.EVENTS.DISPOSE, () => this.removePanel(panel))
    this.promptableStack = [...this.promptableStack, panel]
    await panel.render(this.promptContainerDOM)
    panel.element?.classList.add('ov-prompted-panel', ...(isCentred ? ['mod-center'] : []))
    this._showPromptableMask()
  }

  /** The page goes on to something else, and whatever was unsaved in the panels has been given up. */
  dropPanels(): void {
    // Newest first, so that the panels above are gone before the one that opened them.
    for (const panel of this.promptableStack.toReversed()) this.removePanel(panel)
  }

  /**
   * Brings masks and click watching in line with the stack, and is called after panels are added
   * or removed. An empty stack ends the watch and removes the masks.
   */
  _showPromptableMask(): void {
    const panel = this.promptableStack.at(-1)
    const own = this.element?.querySelector<HTMLElement>('.middle-right-wrap')
    // The panel's host is this layout's own column area if it has one, otherwise the first in the
    // document, and failing that the element around the panel.
    const host = own ?? document.querySelector<HTMLElement>('.middle-right-wrap') ?? panel?.element?.parentElement
    // One pair of masks serves the whole stack, so a second panel adds none.
    if (panel && !this.largeMask) this.addMasks(host)
    // The earlier watch ends before the next begins, so that a click is judged for the top panel
    // alone.
    this.stopWatching?.()
    this.stopWatching = undefined
    if (panel?.element) {
      panel.element.style.zIndex = LAYERS.panel
      this.stopWatching = watchPanel(panel, this.proxy(this._onDocumentClick))
    }
    if (!panel) this.removeMasks()
  }

  /**
   * Clicks with any other verdict go through untouched. Leaving is reported to the panel's onBlur,
   * which decides what follows; the panel isn't removed here.
   */
  _onDocumentClick(event: MouseEvent): void {
    const panel = this.promptableStack.at(-1)
    const meaning = judgeClick(event.target as Element, panel)
    if (meaning === 'cancel') cancelClick(event)
    if (meaning === 'leave') panel?.onBlur?.()
  }

  /**
   * The large mask hangs on the body and the host may lie outside this layout, so removing the
   * layout's own element would not clear them. Both are dealt with before the base class tears the
   * view down.
   */
  override destroy(): void {
    this.stopWatching?.()
    this._destroyProperty(...this.promptableStack)
    this.removeMasks()
    super.destroy()
  }

  override _tplContent(): ReactNode {
    return (
      <div {...bind(this, { element: 'contentContainerDOM' }, { className: 'ov-module-layout__content' })}>
        {this.area('topContainerDOM', 'ov-module-layout__top', { visible: 'showTopContainer' })}
        <button
          type="button"
          {...bind(
            this,
            { element: 'columnNavIconDOM', click: '_columnNavigationClick' },
            { className: 'ov-button button-tertiary ov-module-layout__back p-icon-angle-left' },
          )}
        >
          {this.lang.core.header.backTo}
        </button>
        {this.area('leftContainerDOM', 'module-column module-left-column')}
        <div className="middle-right-wrap">
          <div {...bind(this, { element: 'scrollingContainerDOM' }, { className: 'ov-module-layout__scroller' })}>
            {this.area('middleContainerDOM', 'module-column module-middle-column')}
            {this.area('rightContainerDOM', 'module-column module-right-column', { invisible: 'hideRightColumn' })}
          </div>
          {this.area('promptContainerDOM', 'ov-module-layout__prompts')}
        </div>
      </div>
    )
  }

  /** A place for views, which the field of that name holds. */
  protected area(element: string, className: string, visibility: Pick<Bindings, 'visible' | 'invisible'> = {}) {
    return <div {...bind(this, { element, ...visibility }, { className })} />
  }

  /**
   * Resolves to undefined when this layout isn't drawn or no view is given. Prompts are bound
   * before the view renders, so one raised during rendering is heard too.
   */
  protected async renderInto(container: HTMLElement | undefined, view: Renderable | undefined): Promise<unknown> {
    if (!this.view || !view) return undefined
    this.allowPrompt(view)
    return view.render(container)
  }

  /**
   * True only if the layout is drawn, lies in no hidden element, is on a small page and has the
   * right column focused. On wider pages the same class covers nothing, because the columns stand
   * side by side.
   */
  private get isListCovered(): boolean {
    const content = this.contentContainerDOM
    const isShown = this.view && !content?.closest('[hidden]') && this.pageResolution === this.RESOLUTIONS.SMALL
    return Boolean(isShown && content?.classList.contains('column-right-focused'))
  }

  /**
   * Details focused in other ways, such as by renderRight, add no step for Back.
   */
  private followCovering(): void {
    if (this.hasOpenedDetails && this.isListCovered) AppRouter.addStep(this.proxy(this.takeDetailsBack))
  }

  /**
   * The answer tells the router whether the step was used up. With false, as after the page was
   * widened, Back goes on to the previous route.
   */
  private takeDetailsBack(): boolean {
    if (!this.isListCovered) return false
    this.closeDetailPanel()
    return true
  }

  private followSize(query: string): void {
    const size = matchMedia(query)
    const handleChange = () => {
      // Crossing a size boundary changes two queries, the one left and the one entered. Only the
      // entered one redraws.
      if (!size.matches) return
      this.redrawState()
      // A device that was turned may show the details alone now.
      this.followCovering()
    }
    size.addEventListener('change', handleChange)
    this.untilDestroyed(() => size.removeEventListener('change', handleChange))
  }

  /**
   * The panel leaves the stack before the masks are brought up to date, so the panel below becomes
   * the top one, or the masks go if none is left.
   */
  private removePanel(panel: StackedPanel): void {
    this.promptableStack = this.promptableStack.filter((stacked) => stacked !== panel)
    panel.destroy()
    this._showPromptableMask()
  }

  private addMasks(host: HTMLElement | null | undefined): void {
    // The steps are relative to the overlay variable: at 1000 the page mask would lie at 998, the
    // panel at 999 and the host with its columns at 1000, above the page mask.
    this.largeMask = makeMask({ zIndex: LAYERS.mask, background: 'transparent' })
    document.body.append(this.largeMask)
    this.smallMask = makeMask({})
    host?.append(this.smallMask)
    if (host) host.style.zIndex = LAYERS.columns
  }

  private removeMasks(): void {
    // The small mask's parent is the host that addMasks raised. It has to be read before the mask
    // is removed, as a detached element has no parent.
    if (this.smallMask?.parentElement) this.smallMask.parentElement.style.zIndex = ''
    this.smallMask?.remove()
    this.largeMask?.remove()
    this.smallMask = undefined
    this.largeMask = undefined
  }
}

/**
 * The wheel listener is registered as not passive, because preventDefault has no effect in a
 * passive one.
 */
function makeMask(style: Partial<CSSStyleDeclaration>): HTMLElement {
  const mask = document.createElement('div')
  mask.className = 'overlay'
  mask.dataset.layer = 'true'
  Object.assign(mask.style, style)
  // What is dimmed stays where it is. With Control, the wheel zooms.
  mask.addEventListener('wheel', (event) => event.ctrlKey || event.preventDefault(), { passive: false })
  return mask
}
