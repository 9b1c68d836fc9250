/*
 * Draws the parts of an accessible tab set, which find each other through a context and through
 * ids. The wrapper hands the active id, the direction and a `choose` callback down; a click on a
 * tab calls `choose` with its id, and the selection moves only once the owner passes a new
 * `activeTabId` or `active`. Keys take the same path, because `handleTabKey` on the list clicks
 * the tab it finds.
 */
import clsx from 'clsx'
import { createContext, type ElementType, memo, type ReactNode, useContext, useMemo } from 'react'
import { handleTabKey } from './tabKeys.ts'

interface TabSet {
  activeTabId?: string
  letterNavigation: boolean
  isHorizontal: boolean
  choose: (id: string) => void
}

/**
 * Without a wrapper the parts still draw: the list is horizontal, letters find no tab, a click
 * does nothing, and only `active` selects.
 */
const TabSetContext = createContext<TabSet>({ letterNavigation: false, isHorizontal: true, choose: () => {} })

export interface AriaTabWrapperProps {
  wrapperCls?: string
  /** Joined to the wrapper's own class without a space. */
  variantCls?: string
  tag?: ElementType
  activeTabId?: string
  /**
   * When false, the tabs carry no `data-letters`, which is all that `handleTabKey` searches.
   */
  letterNavigation?: boolean
  /** The tabs stand above their panels, not beside them. */
  isHorizontal?: boolean
  /** Told of the chosen tab; its owner then marks it as active. */
  onChange?: (tabId: string) => unknown
  children?: ReactNode
}

/** An accessible tab set, whose owner decides which tab is active. */
export const AriaTabWrapper = memo(function AriaTabWrapper({
  wrapperCls = '',
  variantCls = '',
  tag: Tag = 'div',
  activeTabId,
  letterNavigation = true,
  isHorizontal = false,
  onChange,
  children,
}: AriaTabWrapperProps) {
  // A context redraws its readers whenever the value is another object, so this one is kept while
  // its parts are the same. An `onChange` made anew in each render of the owner undoes that.
  const tabSet = useMemo(
    () => ({ activeTabId, letterNavigation, isHorizontal, choose: (id: string) => void onChange?.(id) }),
    [activeTabId, letterNavigation, isHorizontal, onChange],
  )
  return (
    <TabSetContext value={tabSet}>
      <Tag className={clsx(`ov-aria-tab-wrapper${variantCls}`, isHorizontal && 'mod-horizontal', wrapperCls)}>
        {children}
      </Tag>
    </TabSetContext>
  )
})

export interface AriaTabListProps {
  wrapperCls?: string
  tag?: ElementType
  children?: ReactNode
}

export const AriaTabList = memo(function AriaTabList({
  wrapperCls = '',
  tag: Tag = 'div',
  children,
}: AriaTabListProps) {
  const { isHorizontal } = useContext(TabSetContext)
  return (
    <Tag
      className={clsx('ov-aria-tab-list', wrapperCls)}
      role="tablist"
      aria-orientation={isHorizontal ? 'horizontal' : 'vertical'}
      onKeyDown={handleTabKey}
    >
      {children}
    </Tag>
  )
})

export interface AriaTabProps {
  /**
   * Becomes the element's id, so it must be unique on the page, and is what `onChange` is told.
   */
  id: string
  active?: boolean
  /** The tab is found by the first letter of this text. */
  letterNavigationText?: string
  tag?: ElementType
  wrapperCls?: string
  children?: ReactNode
}

export const AriaTab = memo(function AriaTab({
  id,
  active = false,
  letterNavigationText,
  tag: Tag = 'div',
  wrapperCls = '',
  children,
}: AriaTabProps) {
  const { activeTabId, letterNavigation, choose } = useContext(TabSetContext)
  const isActive = active || activeTabId === id
  return (
    <Tag
      id={id}
      className={clsx('ov-aria-tab', active && 'mod-active', wrapperCls)}
      role="tab"
      aria-selected={isActive}
      aria-controls={panelIdOf(id)}
      tabIndex={isActive ? 0 : -1}
      data-letters={letterNavigation ? letterNavigationText : undefined}
      onClick={() => choose(id)}
    >
      {children}
    </Tag>
  )
})

export interface AriaTabPanelWrapperProps {
  wrapperCls?: string
  children?: ReactNode
}

export const AriaTabPanelWrapper = memo(function AriaTabPanelWrapper({
  wrapperCls = '',
  children,
}: AriaTabPanelWrapperProps) {
  return <div className={clsx('ov-aria-tab-panel-wrapper', wrapperCls)}>{children}</div>
})

export interface AriaTabPanelProps {
  /** The id of its tab. */
  tabId: string
  /**
   * Left out, the wrapper's `activeTabId` decides. A false hides the panel even if its tab is the
   * active one, whereas on an `AriaTab` a false still lets `activeTabId` select it.
   */
  active?: boolean
  tag?: ElementType
  wrapperCls?: string
  children?: ReactNode
}

export const AriaTabPanel = memo(function AriaTabPanel({
  tabId,
  active,
  tag: Tag = 'div',
  wrapperCls = '',
  children,
}: AriaTabPanelProps) {
  const { activeTabId } = useContext(TabSetContext)
  return (
    <Tag
      id={panelIdOf(tabId)}
      className={clsx('ov-aria-tab-panel', active && 'mod-active', wrapperCls)}
      role="tabpanel"
      aria-labelledby={tabId}
      hidden={!(active ?? activeTabId === tabId)}
    >
      {children}
    </Tag>
  )
})

export const AriaTabPanelInner = memo(function AriaTabPanelInner({ children }: { children?: ReactNode }) {
  return <div className="ov-aria-tab-panel-inner">{children}</div>
})

/**
 * Tab and panel must both build the id here, or `aria-controls` points nowhere: `notes` gives
 * `notes-panel`.
 */
const panelIdOf = (tabId: string) => `${tabId}-panel`
