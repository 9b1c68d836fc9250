/*
 * Draws a strip of tabs and the contents of those opened so far, with the selection in its own
 * state. A click, or a key that `handleTabKey` turns into one, goes through `handleTabDidClick` to
 * `show`, and then to the owner's `onSelect`. A content is mounted when its tab is first shown and
 * only hidden afterwards, so what was typed into it stays.
 */
import clsx from 'clsx'
import { Children, cloneElement, isValidElement, type ReactElement, type ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { handleTabKey } from './tabKeys.ts'
import { showTab, type TabState } from './tabState.ts'

/** What a child of `Tabs` says of its tab. The child itself is the tab's content and must follow `hidden`. */
export interface TabDescription {
  title?: string
  tabWrapperCls?: string
  tabIconCls?: string
  /** Shown after the title; a 0 too. */
  badgeChild?: ReactNode
  /** Only mark the tab: it can still be chosen. */
  disabled?: boolean
  /**
   * Takes the tab out of the strip by a class, by which `handleTabKey` passes over it, too.
   */
  hidden?: boolean
}

export interface TabsProps extends BaseProps {
  children?: ReactNode
  baseCls?: string
  wrapperCls?: string
  tabstripBaseCls?: string
  tabStripWrappercls?: string
  tabBaseCls?: string
  tabActiveCls?: string
  contentWrapperCls?: string
  /** The titles are headings. */
  headerLinkable?: boolean
  /** The tab shown first. */
  activeTab?: number
  onSelect?: (child: ReactElement<TabDescription>, index: number) => unknown
}

/** A tab strip over its contents. */
export class Tabs extends BaseComponent<TabsProps, TabState> {
  static override readonly defaultProps: TabsProps = {
    ...BaseComponent.defaultProps,
    baseCls: 'ov-tabs',
    wrapperCls: '',
    tabstripBaseCls: 'ov-tabstrip',
    tabStripWrappercls: '',
    tabBaseCls: 'ov-tabs-tab',
    tabActiveCls: 'selected',
    contentWrapperCls: 'ov-tabs-content',
    headerLinkable: false,
    activeTab: 0,
    onSelect: () => Promise.resolve(),
  }

  constructor(props: TabsProps) {
    super(props)
    // `activeTab` is read only here, so a later change of it moves nothing. With 1 the state
    // starts as `selected: 1, opened: [1]`. What the base class put into the state is kept.
    this.state = { ...this.state, ...showTab([], props.activeTab ?? 0) }
  }

  /**
   * Goes back to the first tab without calling `onSelect`; contents already opened stay mounted.
   */
  resetTab(): void {
    this.show(0)
  }

  handleTabDidClick = (child: ReactElement<TabDescription>, index: number): void => {
    this.show(index)
    this.props.onSelect?.(child, index)
  }

  private show(index: number): void {
    // Starts from the latest `opened`, not from `this.state`: if 2 and then 1 are shown in one
    // batch, `[0]` becomes `[0, 2, 1]`, where a stale start would lose the 2.
    this.setState(({ opened }) => showTab(opened, index))
  }

  override render(): ReactNode {
    const { baseCls, wrapperCls, tabstripBaseCls, tabStripWrappercls, contentWrapperCls } = this.props
    const { selected, opened } = this.state
    // Empty children don't count, so `selected` and `opened` are places among the elements
    // present. If a child before them comes or goes, the same numbers mean other tabs. The keys
    // that `toArray` gives keep each content's own state with it.
    const tabs = Children.toArray(this.props.children).filter((child) => isValidElement<TabDescription>(child))
    return (
      <div className={clsx(baseCls, wrapperCls)}>
        <div className={`${tabstripBaseCls}-ctr`}>
          <ul
            className={clsx(tabstripBaseCls, tabStripWrappercls, `mod-${tabs.length}-col`)}
            // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: pages style the tabs as a list
            role="tablist"
            onKeyDown={handleTabKey}
          >
            {tabs.map((child, index) => this.renderTab(child, index))}
          </ul>
        </div>
        <div className={contentWrapperCls}>
          {tabs.map((child, index) => opened.includes(index) && cloneElement(child, { hidden: index !== selected }))}
        </div>
      </div>
    )
  }

  private renderTab(child: ReactElement<TabDescription>, index: number): ReactNode {
    const { tabBaseCls, tabActiveCls, headerLinkable } = this.props
    // These are the owner's props. The `hidden` that `render` sets goes on a clone of the child,
    // so tabs that aren't selected stay visible in the strip.
    const { title, tabWrapperCls, tabIconCls, badgeChild, disabled, hidden } = child.props
    const isSelected = index === this.state.selected
    const Title = headerLinkable ? 'h2' : 'span'
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: the list handles the keys of all its tabs
      <li
        key={child.key}
        // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: as above
        role="tab"
        aria-selected={isSelected}
        tabIndex={isSelected ? 0 : -1}
        className={clsx(
          tabBaseCls,
          tabWrapperCls,
          isSelected && tabActiveCls,
          disabled && 'disabled',
          hidden && 'hidden',
        )}
        onClick={() => this.handleTabDidClick(child, index)}
      >
        {tabIconCls && <span className={tabIconCls} />}
        <Title className="text-ctr">{title}</Title>
        {badgeChild !== undefined && badgeChild !== null && <span className="badge mod-quiet">{badgeChild}</span>}
      </li>
    )
  }
}
