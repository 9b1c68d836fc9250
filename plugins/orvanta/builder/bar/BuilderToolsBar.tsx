/*
 * Lays out the tools in bars and turns what they report into cursor modes and edit events. A
 * layout is a nested list of tool classes; rendering walks it, gives the tools the same facts and
 * handlers, and collects the mounted items in `tools` by reference. A click comes back through
 * `handleToolDidClick`, which selects the tool and asks the owner for a mode or passes the click
 * on. New and changed components go through `send` instead. The bar doesn't alter the card: the
 * edits leave through `onComponentEvent`, and previews through `onComponentAdjust`.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { PageMark } from '#foundation/components/PageMark.tsx'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { changeEvents } from '#lesson/commands/changeEvents.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { type EditHandlers, sendEdit } from '#lesson/commands/sendEdit.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import type { EditData } from '#lesson/editing/EditEvent.ts'
import type { Component, NewComponent } from '#lesson/model/Component.ts'
import { hasExclusiveContent, isPollCard } from '#lesson/model/cardKinds.ts'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import { ScrollEnds } from '#ui-kit/layout/ScrollEnds.tsx'
import type { BarFacts, ToolClass, ToolItem, ToolItemProps } from './base/ToolItem.tsx'
import { CURSOR_MODE, type CursorMode } from './CURSOR_MODE.ts'
import { BOTTOM_TOOLS, type ToolEntry, type ToolLayout, topTools, WHITEBOARD_TOOLS } from './layouts.ts'
import { Shapes } from './shapes/Shapes.tsx'

export { CURSOR_MODE }

/**
 * `selectedTool` is left out of the facts because the bar keeps it in its own state.
 */
export interface BuilderToolsBarProps
  extends BaseProps,
    Omit<BarFacts, 'selectedTool'>,
    EditHandlers,
    Pick<ToolItemProps, 'onNavigate' | 'onToolEvent'> {
  wrapperCls?: string
  hidden?: boolean
  readOnly?: boolean
  showCarousel?: boolean
  topTools?: ToolLayout
  bottomTools?: ToolLayout
  /** What stands between the two bars. */
  children?: ReactNode
  onModeSelect?: (mode: CursorMode, data?: unknown) => unknown
  /** A click that the bar doesn't handle itself. */
  onToolDidClick?: (item: ToolItem, data?: Record<string, unknown>) => unknown
  onToolDidActivate?: (event: undefined, tool: { name: string }) => unknown
  /** Copies to show in place of the card's components; an empty list ends that. */
  onComponentAdjust?: (preview: { cardId?: string; updatedComponents: Component[] }) => unknown
}

export interface BuilderToolsBarState {
  selectedTool?: ToolItem
  showText?: boolean
}

/**
 * Actions that mean a cursor mode. Pen, highlighter and eraser share one, so the owner can't tell
 * them apart by the mode. An action that isn't listed is handled as a plain click.
 */
const MODES = new Map<string | undefined, CursorMode>([
  [TOOL_ACTION.SELECTOR_MODE, CURSOR_MODE.SELECTOR],
  [TOOL_ACTION.TEXT_RECOGNITION_SELECTOR_MODE, CURSOR_MODE.TEXT_RECOGNITION_SELECTOR_MODE],
  [TOOL_ACTION.PEN_MODE, CURSOR_MODE.PEN],
  [TOOL_ACTION.HIGHLIGHTER_MODE, CURSOR_MODE.PEN],
  [TOOL_ACTION.ERASER_MODE, CURSOR_MODE.PEN],
  [TOOL_ACTION.FILL_MODE, CURSOR_MODE.FILL],
])

/** The bars above and below the builder's stage, or the whiteboard's one bar. Turns clicks into modes and edits. */
export class BuilderToolsBar<P = object> extends BaseComponent<BuilderToolsBarProps & P, BuilderToolsBarState> {
  /** The mounted items by `toolName`. */
  readonly tools: Record<string, ToolItem> = {}
  /**
   * Made once per bar, so that renders share one layout. A layout with new classes on each render
   * would make React mount the tools anew.
   */
  private readonly ownTopTools = topTools()

  /**
   * React attaches the children's references before this runs, so `tools` is filled by now. A bar
   * that mounts hidden has no tools and takes none.
   */
  override componentDidMount(): void {
    if (!this.state.selectedTool) this.takeFirstTool()
  }

  takeFirstTool(): void {
    const tool = this.props.isWhiteboard ? this.tools.PenProperty : this.tools.Selector
    if (tool) this.handleToolDidClick(tool, tool.props.sticky)
  }

  /**
   * An arrow function, because the items call it without the bar. The order of the checks matters:
   * the editor loses its focus for any click, the polyline and bare names leave early, and just
   * then is a sticky tool selected and its action looked up.
   */
  handleToolDidClick = (item: ToolItem | string, sticky = false, data?: Record<string, unknown>): void => {
    const { onModeSelect, onToolDidActivate, onToolDidClick } = this.props
    EditorStateStore.blurCurrentEditor()
    // Shapes that are created at once arrive through `handleComponentCreate`; what is left for
    // this path is the polyline. It asks for its mode without becoming the selected tool.
    if (item instanceof Shapes) return void onModeSelect?.(CURSOR_MODE.POLYLINE)
    if (typeof item === 'string') {
      // Of the bare names, these two are passed on and others are dropped.
      if (item === TOOL_NAME.WIDGETS || item === TOOL_NAME.IMPORT_LBA) onToolDidActivate?.(undefined, { name: item })
      return
    }
    // A tool that isn't sticky does its work and leaves the former tool selected.
    if (sticky) this.setState({ selectedTool: item })
    const { action } = item.props
    const mode = MODES.get(action)
    if (mode) onModeSelect?.(mode)
    else if (action === TOOL_ACTION.TOGGLE_TOOL_TEXT) this.setState(({ showText }) => ({ showText: !showText }))
    else onToolDidClick?.(item, data)
  }

  /**
   * Clears the selection first, if there is one, then creates the component, and ends with the
   * selector, so that the pen doesn't stay active over the new component.
   */
  handleComponentCreate = (component: NewComponent): void => {
    const { selectedComponents = [] } = this.props
    if (selectedComponents.length > 0) this.send(COMPONENT_EVENT.CLEAR_SELECTION, { component: selectedComponents })
    this.send(COMPONENT_EVENT.CREATE, { component })
    this.resetToDefaultTool()
  }

  /**
   * `base` is the state before the change and `changed` the state after it; `changeEvents` turns
   * the difference into events. The default is read at the time of the call, so it is the current
   * selection.
   */
  handleComponentChange = (changed: Component[], base = this.props.selectedComponents ?? []): void => {
    // A spotlight covers the card, wherever the revealer that it was had been pulled to.
    const placed = changed.map((one, index) =>
      index === 0 && one.blob.mode === 'spotlight' ? { ...one, styles: { ...one.styles, top: 0, left: 0 } } : one,
    )
    for (const { type, data } of changeEvents(this.props.selectedCard?.id, base, placed)) this.send(type, data)
    // Ends the preview once the edits are sent; otherwise its copies would go on standing in for
    // the card's components.
    this.handleComponentAdjust([])
  }

  handleComponentAdjust = (updatedComponents: Component[]): void => {
    this.props.onComponentAdjust?.({ cardId: this.props.selectedCard?.id, updatedComponents })
  }

  /**
   * A read-only bar and a card with exclusive content disable each tool, a poll each but the
   * selector. The result reaches an item as `disabled`, and the item has the last word: in a
   * read-only local lesson Undo can still be pressed.
   */
  shouldDisableTool({ toolName }: ToolClass): boolean {
    const { readOnly, selectedCard: card } = this.props
    // What a poll has brought can be moved, but nothing is written between.
    return Boolean(readOnly) || hasExclusiveContent(card) || (isPollCard(card) && toolName !== 'Selector')
  }

  /** What a bar that derives from this one gives its items besides. */
  getToolProps(tool: ToolClass): object {
    // `in` also finds `toolItems` on a class that the tool extends.
    return 'toolItems' in tool ? { toolItems: tool.toolItems } : {}
  }

  /**
   * Sets the tool and the mode directly instead of going through a click, so the current editor
   * isn't blurred, and `data` reaches the owner with the mode.
   */
  resetToDefaultTool(data?: unknown): void {
    this.setState({ selectedTool: this.tools.Selector })
    this.props.onModeSelect?.(CURSOR_MODE.SELECTOR, data)
  }

  /**
   * One function for all renders, so React doesn't detach and attach the references each time. A
   * group registers its children under their own names and not itself. The null that React passes
   * on unmounting is ignored, so an entry stays until another item takes its name.
   */
  saveReference = (item: (ToolItem & { getChildrenReferences?: () => Record<string, ToolItem> }) | null): void => {
    if (item?.getChildrenReferences) Object.assign(this.tools, item.getChildrenReferences())
    else if (item?.toolName) this.tools[item.toolName] = item
  }

  override render(): ReactNode {
    const { hidden, wrapperCls, isWhiteboard, showCarousel, children } = this.props
    // The whiteboard has a fixed layout, even if the owner passes others.
    const top = isWhiteboard ? WHITEBOARD_TOOLS : (this.props.topTools ?? this.ownTopTools)
    const bottom = isWhiteboard ? [] : (this.props.bottomTools ?? BOTTOM_TOOLS)
    const look = clsx('ov-tools-bar horizontal', isWhiteboard ? 'whiteboard' : 'mod-slim mod-space-between')
    if (hidden) return null
    return (
      <div className={clsx('ov-toolbar-wrapper', wrapperCls, isWhiteboard && showCarousel && 'carousel-open')}>
        <div className={clsx(look, 'mod-top', this.state.showText && 'show-label')}>{this.renderRow(top, true)}</div>
        {isWhiteboard && <PageMark name="has-whiteboard-tools" />}
        {children}
        {bottom.length > 0 && <div className={clsx(look, 'mod-bottom')}>{this.renderRow(bottom, false)}</div>}
      </div>
    )
  }

  /** Its first section scrolls, and on a narrow page all of it. */
  private renderRow(layout: ToolLayout, isTop: boolean): ReactNode {
    return (
      <div className="toolbar-inner">
        {this.renderToolbarSections(layout, isTop)}
        <ScrollEnds />
      </div>
    )
  }

  renderToolbarSections(layout: ToolLayout, isTop = false): ReactNode {
    // The first section gets scroll ends of its own, besides those of the row.
    return layout.map((section, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a layout is fixed
      <div key={place} className="toolbar-section">
        {section.map((entry, index) => this.renderToolItem(isTop, entry, index))}
        {place === 0 && <ScrollEnds />}
      </div>
    ))
  }

  /** A layout without sections: each entry is a group, and a spacer takes the room that is left. */
  renderToolbarTools(rows: readonly ToolEntry[], isTop = false): ReactNode {
    // A single tool is wrapped into a group of one, while an array stays as it is: `[A, '-', [B,
    // C]]` gives a group with A, a spacer, and a group with B and C.
    return rows.map((row, index) => this.renderToolItem(isTop, row === '-' ? row : [row].flat(), index))
  }

  /**
   * Calls itself for nested groups. A group in which nothing is shown is left out, so no empty box
   * remains. A tool that isn't shown is still rendered, with `visible` false, and so keeps its
   * place in `tools`.
   */
  renderToolItem(isTop: boolean, entry: ToolEntry, index: number): ReactNode {
    if (entry === '-') return <div key={index} className="toolbar-spacer" />
    if (typeof entry === 'function') return this.renderTool(isTop, entry, index)
    if (!this.isShown(entry)) return null
    return (
      <div key={index} className="toolbar-button-group">
        {entry.map((inner, place) => this.renderToolItem(isTop, inner, place))}
      </div>
    )
  }

  private renderTool(isTop: boolean, Tool: ToolClass, index: number): ReactNode {
    const { isLocalApp, hasUndo, hasRedo, lesson, selectedCard, selectedComponents = [], viewScale = 1 } = this.props
    const { onNavigate, onToolEvent, onCardEvent, onComponentEvent } = this.props
    const showText = Boolean(isTop && this.state.showText)
    // The order of the props counts: those from `getToolProps` can replace the ones spread before
    // them, but not `disabled`, `visible` or the handlers that follow.
    return (
      <Tool
        key={`${index}-${Tool.toolName}`}
        ref={this.saveReference}
        {...{ isLocalApp, hasUndo, hasRedo, lesson, selectedCard, selectedComponents, viewScale, showText }}
        {...{ onNavigate, onToolEvent, onCardEvent, onComponentEvent }}
        {...this.getToolProps(Tool)}
        toolProps={this.facts}
        showLabel={showText || undefined}
        disabled={this.shouldDisableTool(Tool)}
        visible={this.isShown(Tool)}
        selectedTool={this.state.selectedTool}
        onClick={this.handleToolDidClick}
        onComponentCreate={this.handleComponentCreate}
        onComponentChange={this.handleComponentChange}
        onComponentAdjust={this.handleComponentAdjust}
      />
    )
  }

  /**
   * The state comes last, so the tools see the bar's own `selectedTool` and `showText`.
   */
  private get facts(): BarFacts {
    return { ...this.props, ...this.state }
  }

  /**
   * A spacer counts as not shown, so a group with nothing else in it disappears. A tool without
   * `shouldDisplay` is shown, and a group is shown as soon as one entry in it is, however deep.
   */
  private isShown(entry: ToolEntry): boolean {
    if (entry === '-') return false
    if (typeof entry === 'function') return entry.shouldDisplay?.(this.facts) ?? true
    return entry.some((inner) => this.isShown(inner))
  }

  /**
   * The card's id is a default that `data` may replace. The outcome isn't awaited, so events leave
   * in the order of the calls.
   */
  private send(type: string, data: EditData): void {
    void sendEdit(this.props.onComponentEvent, {
      src: this,
      type,
      data: { cardId: this.props.selectedCard?.id, ...data },
    })
  }
}
