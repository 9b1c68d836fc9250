/*
 * Draws a tool button whose press opens a dropdown, either from the whole button or, when split,
 * from an arrow beside it. A press goes through `handleArrowDidClick` to `toggleDropdown`, whose
 * state decides whether `renderItem` draws the popover. Options built from classes get the bar's
 * own properties and report back through `handleOptionDidClick` to `handleItemDidClick`, which a
 * subclass overrides. The `block` element is shared: it anchors the popover, bounds what counts as
 * an outside press and takes the focus back.
 */
import clsx from 'clsx'
import { createRef, type MouseEvent, type ReactNode, useEffect } from 'react'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { PopoverMenu } from '#ui-kit/elements/buttons/PopoverMenu.tsx'
import { type Placement, placeDropdown } from '#ui-kit/elements/buttons/placeDropdown.ts'
import { watchOutsidePresses } from '#ui-kit/elements/buttons/watchPresses.ts'
import { keepFocus, type ToolButtonProps, type ToolClass, ToolItem, type ToolItemProps } from './ToolItem.tsx'

export interface DropdownToolProps {
  /** The button acts by itself, and an arrow beside it opens the dropdown. */
  hasSplit?: boolean
  /**
   * A click on a button inside the dropdown closes it; clicks between the buttons do not. On by
   * default.
   */
  disposedOnSelect?: boolean
  preferTopAlign?: boolean
  /** Options are always built when the dropdown opens, never before. */
  optionsLazyLoaded?: boolean
  dropdownCls?: string
  dropdownWrapperCls?: string
  dropdownTitle?: string
}

export interface DropdownToolState {
  showDropdown?: boolean
  /**
   * Kept from opening to closing: it asks for focus in the menu at first, and for its return to
   * the tool at the end.
   */
  isOpenedByKey?: boolean
}

/** What `handleItemDidClick` gets: an option's properties, and beside them those of its `config`. */
export type OptionProps = ToolItemProps & { config?: object; mode?: string; fill?: string }

/** A tool with a dropdown. A subclass fills it by `renderDropdownContent`, `renderOptions` or `getDropdownOptions`. */
export class DropdownToolItem<P = object, S = object> extends ToolItem<DropdownToolProps & P, DropdownToolState & S> {
  static override defaultProps: ToolItemProps & DropdownToolProps = { ...ToolItem.defaultProps, disposedOnSelect: true }

  private readonly block = createRef<HTMLDivElement>()

  /**
   * Without arguments it flips the current state.
   */
  toggleDropdown(showDropdown = !this.state.showDropdown, isOpenedByKey = false): void {
    // This has to read the state before `setState` clears the flag. After opening by pointer the
    // focus is left where it is. The first button in the block is the main one, even in a split
    // tool.
    if (!showDropdown && this.state.isOpenedByKey) this.block.current?.querySelector('button')?.focus()
    this.setState({ showDropdown, isOpenedByKey } as DropdownToolState & S)
  }

  /** The dropdown follows its button and its own size by itself; this is for a button that moved alone. */
  positionDropdown(): void {
    // An event made this way does not bubble, so only listeners on the block itself, or capturing
    // ones above it, hear it.
    this.block.current?.dispatchEvent(new Event('scroll'))
  }

  override handleButtonDidClick(event?: MouseEvent): void {
    if (this.props.hasSplit) this.handleDefaultButtonDidClick()
    else this.handleArrowDidClick(event)
  }

  handleDefaultButtonDidClick(): void {
    super.handleButtonDidClick()
  }

  /**
   * Does nothing here; a subclass that lists option classes reacts to the chosen one in it.
   */
  handleItemDidClick(_option: OptionProps): void {}

  renderDropdownContent(): ReactNode {
    return (
      <div className={clsx('dropdown-menu-list', this.props.dropdownCls)} role="menu">
        {this.renderOptions()}
      </div>
    )
  }

  renderOptions(): ReactNode {
    return this.getDropdownOptions().map((Option, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the list is fixed
      <Option key={index} {...this.getOptionProps(Option)} onClick={this.handleOptionDidClick} />
    ))
  }

  getDropdownOptions(): ToolClass[] {
    return []
  }

  override renderItem(buttonProps: ToolButtonProps): ReactNode {
    const { hasSplit, visible } = this.props
    const { disabled, title } = buttonProps
    // A hidden or disabled tool draws no dropdown even while `showDropdown` is still true, and
    // `aria-expanded` follows what is drawn.
    const isOpen = Boolean(this.state.showDropdown && visible && !disabled)
    const opener = { 'aria-haspopup': true, 'aria-expanded': isOpen }
    const className = clsx(buttonProps.className, 'mod-has-dropdown')
    return (
      <div ref={this.block} className="btn-group" hidden={!visible}>
        {this.renderButton(hasSplit ? buttonProps : { ...buttonProps, ...opener, className })}
        {hasSplit && (
          <button
            type="button"
            className="toolbar-button tool-arrow mod-has-dropdown"
            aria-label={labelledText(title ?? '', lang.tools.options)}
            disabled={disabled}
            {...opener}
            onMouseDown={keepFocus}
            onClick={(event) => this.handleArrowDidClick(event)}
          />
        )}
        {isOpen && this.renderDropdown()}
      </div>
    )
  }

  /** What the bar gave this item, without what makes it this very item. */
  protected getOptionProps(Option: ToolClass): ToolItemProps {
    // Handlers, such as `onClick`, stay off this list of the item's own names although they have
    // defaults, so options still get the bar's handlers.
    const own = Object.keys((this.constructor as typeof ToolItem).defaultProps).filter((name) => !name.startsWith('on'))
    const fromBar = this.passthrough(own)
    return {
      ...fromBar,
      asOption: true,
      visible: Option.shouldDisplay?.({ ...this.props.toolProps, ...fromBar }) ?? true,
    }
  }

  private handleArrowDidClick(event?: MouseEvent): void {
    // A click made by the keyboard has a `detail` of 0, one by the pointer 1 or more. A call
    // without an event counts as the pointer's.
    this.toggleDropdown(undefined, event?.detail === 0)
  }

  /**
   * An arrow function, since it is handed over as `onClick` and needs its `this`. The option
   * passes itself, and its properties win over those of the same name in `config`.
   */
  private handleOptionDidClick = ({ props }: { props: OptionProps }): void => {
    this.handleItemDidClick({ ...props.config, ...props })
  }

  private renderDropdown(): ReactNode {
    const { dropdownWrapperCls, dropdownTitle, disposedOnSelect } = this.props
    const close = () => this.toggleDropdown(false)
    return (
      <PopoverMenu
        className={clsx('ov-tool-dropdown', dropdownWrapperCls)}
        anchor={() => this.block.current!.getBoundingClientRect()}
        place={this.place}
        focusFirst={this.state.isOpenedByKey}
        onClose={close}
      >
        <OutsidePress inside={() => this.block.current} onPress={close} />
        {/* biome-ignore lint/a11y: hears the clicks of the buttons in it */}
        <div onClick={({ target }) => disposedOnSelect && (target as Element).closest('button') && close()}>
          {dropdownTitle && <div className="dropdown-header">{dropdownTitle}</div>}
          {this.renderDropdownContent()}
        </div>
      </PopoverMenu>
    )
  }

  /**
   * Reads `preferTopAlign` at each placement, so a changed property counts the next time.
   */
  private place: Placement = (anchor, menu, page) =>
    placeDropdown(anchor, menu, page, { preferTopAlign: this.props.preferTopAlign })
}

function OutsidePress({ inside, onPress }: { inside: () => Element | null; onPress: () => void }) {
  // Without a dependency list the effect runs after each render, so the watcher is replaced and
  // works with the latest callbacks; what `watchOutsidePresses` returns is the cleanup.
  useEffect(() => watchOutsidePresses(inside, onPress))
  return null
}
