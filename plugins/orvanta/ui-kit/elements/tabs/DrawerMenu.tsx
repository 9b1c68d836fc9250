// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { Children, isValidElement, PureComponent, type ReactElement, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { handleTabKey } from './tabKeys.ts'

/** What a child of `DrawerMenu` says of its tab; the child itself is the panel. */
export interface DrawerTabDescription {
  tabTitle?: string
  iconCls?: string
  buttonTxt?: string
}

export interface DrawerMenuProps {
  children?: ReactNode
  expanded?: boolean
  /** Read whenever the owner draws the menu again, and only when it isn't 0: a 0 leaves the user's choice alone. */
  currentIndex?: number
  onChange?: (index: number) => unknown
  onToggleClick?: () => unknown
}

interface DrawerMenuState {
  tabIndex: number
  isPanelExpanded: boolean
  /**
   * The props object that the state was last brought in line with; unset only until the first
   * render.
   */
  given?: DrawerMenuProps
}

/** Icon tabs beside a drawer with the chosen tab's panel. One page holds one. */
export class DrawerMenu extends PureComponent<DrawerMenuProps, DrawerMenuState> {
  static readonly defaultProps: DrawerMenuProps = {
    children: [],
    currentIndex: 0,
    onChange: () => Promise.resolve(),
    onToggleClick: () => Promise.resolve(),
  }

  override state: DrawerMenuState = { tabIndex: 0, isPanelExpanded: false }

  static getDerivedStateFromProps(props: DrawerMenuProps, state: DrawerMenuState): Partial<DrawerMenuState> | null {
    // At first only `expanded` is taken: `tabIndex` stays 0, whatever `currentIndex` says.
    if (!state.given) return { given: props, isPanelExpanded: Boolean(props.expanded) }
    if (state.given === props) return null
    // Without an index to follow, the props are only noted. A new `expanded` has no effect then
    // either.
    if (!props.currentIndex) return { given: props }
    // With a `currentIndex` of 2 the third tab is chosen; if `expanded` is left out, the drawer
    // stays as it was.
    return { given: props, tabIndex: props.currentIndex, isPanelExpanded: props.expanded ?? state.isPanelExpanded }
  }

  /**
   * A click on the chosen tab opens or closes the drawer, and a click on another tab always leaves
   * it open. With tab 0 chosen and open, clicking 0 closes it, and clicking 1 then opens it on tab
   * 1. `onChange` is called in each case, even when the index is the same as before.
   */
  handleTabDidClick = (index: number): void => {
    this.setState(({ tabIndex, isPanelExpanded }) => ({
      tabIndex: index,
      isPanelExpanded: index !== tabIndex || !isPanelExpanded,
    }))
    this.props.onChange?.(index)
  }

  handleToggleDidClick = (): void => {
    // Works from the state before it, not from `this.state`, so that two clicks handled together
    // cancel out.
    this.setState(({ isPanelExpanded }) => ({ isPanelExpanded: !isPanelExpanded }))
    this.props.onToggleClick?.()
  }

  override render(): ReactNode {
    const { tabIndex, isPanelExpanded } = this.state
    // Texts and empty children are dropped before counting, so an index means a place among the
    // elements that are there: if the first of three is left out, the second becomes 0. `toArray`
    // also gives each element a key, which its tab and its panel share. Every panel is mounted
    // from the start; the chosen one differs by class and `aria-hidden`.
    const panels = Children.toArray(this.props.children).filter((child) => isValidElement<DrawerTabDescription>(child))
    return (
      <div className="ov-menu--drawer">
        <div className="ov-menu--drawer__tab-list-wrapper" role="tablist" onKeyDown={handleTabKey}>
          <ul className="ov-menu--drawer__tab-list" role="presentation">
            {panels.map((panel, index) => this.renderTab(panel, index))}
          </ul>
        </div>
        <div className={clsx('ov-menu--drawer__tab-panel-wrapper', isPanelExpanded && 'mod-expanded')}>
          {panels.map((panel, index) => (
            <div
              key={panel.key}
              id={`${tabIdOf(index)}-panel`}
              role="tabpanel"
              aria-labelledby={tabIdOf(index)}
              aria-describedby={tabIdOf(index)}
              aria-hidden={index !== tabIndex}
              className={clsx('ov-menu--drawer__tab-panel', index === tabIndex && 'mod-selected')}
            >
              {panel}
            </div>
          ))}
        </div>
        <button
          type="button"
          className="ov-menu--drawer__tab-panel-toggle"
          aria-label={lang.core.header.menu}
          aria-expanded={isPanelExpanded}
          onClick={this.handleToggleDidClick}
        >
          <span className="ov-menu--drawer__tab-panel-toggle-grip" />
        </button>
      </div>
    )
  }

  /**
   * The `role="tab"` is what `handleTabKey` looks for. It turns Enter on the chosen tab into a
   * click, so that key opens and closes the drawer, too.
   */
  private renderTab({ key, props }: ReactElement<DrawerTabDescription>, index: number): ReactNode {
    const isSelected = index === this.state.tabIndex
    return (
      <li key={key} className="ov-menu--drawer__item" role="presentation">
        <button
          type="button"
          id={tabIdOf(index)}
          className={clsx('ov-menu--drawer__tab toolbar-button', props.iconCls, isSelected && 'mod-selected')}
          role="tab"
          title={props.tabTitle}
          aria-controls={`${tabIdOf(index)}-panel`}
          aria-selected={isSelected}
          data-defaultopen={isSelected}
          tabIndex={isSelected ? 0 : -1}
          onClick={() => this.handleTabDidClick(index)}
        >
          {props.buttonTxt}
        </button>
      </li>
    )
  }
}

/**
 * Ids come from the position alone, so a second menu on the page would repeat them. Index 0 gives
 * `menuItemId1`, and its panel `menuItemId1-panel`.
 */
const tabIdOf = (index: number) => `menuItemId${index + 1}`
