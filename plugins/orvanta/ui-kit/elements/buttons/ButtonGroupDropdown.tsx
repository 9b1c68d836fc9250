/*
 * Draws a button that can carry a menu. Without options a click still runs onClick, but no menu is
 * drawn; with them, the base class opens and closes it.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { DropdownButton, type DropdownButtonProps } from './DropdownButton.tsx'

export interface ButtonGroupDropdownProps extends DropdownButtonProps {
  /** Names the button for the count of clicks. */
  trackingEventId?: string
  /** Further attributes of the button, by name. */
  trackingMetadata?: Record<string, string>
}

/** A button of a button group, with options below it if there are any. */
export class ButtonGroupDropdown extends DropdownButton<ButtonGroupDropdownProps> {
  /**
   * A static defaultProps hides the inherited one, so the base defaults are spread in; without
   * them options and disposedOnSelect would have none.
   */
  static override readonly defaultProps: ButtonGroupDropdownProps = {
    ...DropdownButton.defaultProps,
    trackingEventId: '',
    trackingMetadata: {},
  }

  /**
   * The metadata is spread after the other attributes but before onClick, so it can replace those
   * but not the handler. Boolean matters because React would draw a bare length of 0 as text.
   */
  override render(): ReactNode {
    const { wrapperCls, buttonCls, disabled, hideButton, iconCls, textCls, title, hasCaret, options } = this.props
    const { trackingEventId, trackingMetadata } = this.props
    const { showDropdown } = this.state
    return (
      <div className={clsx(wrapperCls, 'btn-group', showDropdown && 'open')}>
        <button
          type="button"
          className={clsx('button', buttonCls)}
          disabled={disabled}
          hidden={hideButton}
          aria-expanded={options?.length ? showDropdown : undefined}
          data-click-event-id={trackingEventId}
          {...trackingMetadata}
          onClick={this.handleButtonDidClick}
        >
          {iconCls && <span className={clsx('button-icon', iconCls)} />}{' '}
          {title && <span className={textCls}>{title}</span>}{' '}
          {hasCaret && <span className="dropdown-caret p-icon-caret-down" />}
        </button>
        {Boolean(options?.length) && this.renderDropdown()}
      </div>
    )
  }
}
