/*
 * Draws a button and, while it is open, a floating list of whatever entries the page hands in. A
 * click on the button runs through the base class, which holds the open state and by default
 * closes the dropdown after a press on an entry. A click on an entry first stores its place in the
 * state, then tells the page, and closes the menu itself only after a choice by keyboard.
 */
import clsx from 'clsx'
import { Children, isValidElement, type MouseEvent, type ReactNode } from 'react'
import { BUTTON_KINDS, type ButtonType } from './Button.tsx'
import { DropdownButton, type DropdownButtonState } from './DropdownButton.tsx'
import { mirrored, type Placement, placeDropdown } from './placeDropdown.ts'

export interface ButtonDropdownProps {
  icon?: string
  buttonType?: ButtonType
  alignRight?: boolean
  /** The entries, drawn by the page: links like those of `AriaMenuItem`. */
  menuItems?: ReactNode
  /** Told of the chosen entry and its place in the list. */
  onSelectedItem?: (item: ReactNode, index: number) => unknown
  highlightPreviousSelectedItem?: boolean
}

interface ButtonDropdownState {
  selected?: number
}

/** A button with a menu of entries that the page draws. */
export class ButtonDropdown extends DropdownButton<ButtonDropdownProps, ButtonDropdownState> {
  /**
   * The base class's block isn't set here, so before the first click the menu is placed by the div
   * it is drawn in.
   */
  override render(): ReactNode {
    const { wrapperCls, icon, buttonType = 2, title, tooltip, disabled, alignRight } = this.props
    const { showDropdown } = this.state
    return (
      <div className={clsx('ov-button-dropdown', alignRight && 'mod-align-right', wrapperCls, showDropdown && 'open')}>
        <button
          type="button"
          className={clsx(BUTTON_KINDS[buttonType], icon)}
          disabled={disabled}
          title={tooltip || undefined}
          aria-label={title || tooltip || undefined}
          aria-expanded={showDropdown}
          onClick={this.handleButtonDidClick}
        >
          {title && <span className="ov-button__text">{title}</span>}
        </button>
        {this.renderDropdown()}
      </div>
    )
  }

  /**
   * Children.toArray drops null and booleans, so the index counts only what is drawn: with [false,
   * A, B], A is 0.
   */
  override renderDropdownContent(): ReactNode {
    const { menuItems, highlightPreviousSelectedItem } = this.props
    return (
      <ul className="dropdown-menu-list AriaMenuButton-menu">
        {Children.toArray(menuItems).map((item, index) => (
          // biome-ignore lint/a11y: the entry inside is the control; this only notes which one it was
          <li
            key={isValidElement(item) ? item.key : index}
            className={clsx(highlightPreviousSelectedItem && this.state.selected === index && 'selected')}
            onClick={(event) => this.handleItemDidClick(item, index, event)}
          >
            {item}
          </li>
        ))}
      </ul>
    )
  }

  /**
   * Only alignRight counts here; the base class's side, top and drop-up wishes aren't passed on.
   * It is read at each placing, and PopoverMenu mirrors the result again where text runs right to
   * left.
   */
  protected override placeMenu: Placement = (...question) =>
    (this.props.alignRight ? mirrored(placeDropdown) : placeDropdown)(...question)

  private handleItemDidClick(item: ReactNode, index: number, event: MouseEvent<HTMLElement>): void {
    // A disabled entry neither becomes the selected one nor reaches the page.
    if ((event.target as Element).closest('[aria-disabled="true"], .mod-disabled')) return
    this.setState({ selected: index } as ButtonDropdownState & DropdownButtonState)
    this.props.onSelectedItem?.(item, index)
    if (event.detail === 0) this.handleDropdownWillClose()
  }
}
