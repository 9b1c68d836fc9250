import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import type { Edges } from '#foundation/utils/geometry.ts'
import { type Focusable, focused } from '../../focus/FocusPlace.ts'
import { CHOICE_LIST } from '../choices/CHOICE_LIST.ts'
import { type DropdownOption, DropdownOptions } from './DropdownOptions.tsx'
import { PopoverMenu } from './PopoverMenu.tsx'
import { type Placement, placeDropdown } from './placeDropdown.ts'
import { watchPresses } from './watchPresses.ts'

export interface DropdownButtonProps extends BaseProps {
  wrapperCls?: string
  buttonCls?: string
  dropdownCls?: string
  dropdownWrapperCls?: string
  iconCls?: string
  textCls?: string
  options?: DropdownOption[]
  /** What the options' `enabled` is asked about. */
  context?: unknown
  title?: string
  tooltip?: string
  hidden?: boolean
  disabled?: boolean
  hasCaret?: boolean
  /** No trigger of its own: code opens the dropdown, as for context menus. */
  hideButton?: boolean
  /** Opens as soon as it is on the page. */
  autoShow?: boolean
  /** Any press closes the dropdown, one on an entry too. */
  disposedOnSelect?: boolean
  preferSideAlign?: boolean
  preferTopAlign?: boolean
  dropUp?: boolean
  onClick?: (event: MouseEvent<HTMLElement>) => unknown
  onSelect?: (option: DropdownOption, event: MouseEvent<HTMLElement>) => unknown
}

export interface DropdownButtonState {
  showDropdown: boolean
  /** Opened by the keyboard, which then expects to be in the menu. */
  focusFirst?: boolean
}

const CLOSING_DELAY = 200

/** The one dropdown that is open on this page. */
let current: DropdownButton | null = null
let isWatching = false

/** A button with a floating dropdown; tools derive from it and fill the dropdown with contents of their own. */
export class DropdownButton<P = object, S = object> extends BaseComponent<
  P & DropdownButtonProps,
  S & DropdownButtonState
> {
  static override readonly defaultProps: DropdownButtonProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: '',
    buttonCls: '',
    dropdownCls: '',
    options: [],
    title: '',
    tooltip: '',
    hidden: false,
    disabled: false,
    hasCaret: false,
    disposedOnSelect: true,
    preferSideAlign: false,
    preferTopAlign: false,
    onClick: () => Promise.resolve(),
    onSelect: () => Promise.resolve(),
  }

  /** The open dropdown's element. */
  container: HTMLDivElement | null = null
  private block: HTMLElement | null = null
  private trigger: Focusable | null = null
  private point: Edges | null = null
  /** Had the focus when the dropdown was opened by keyboard. */
  private opener: Focusable | undefined

  constructor(props: P & DropdownButtonProps) {
    super(props)
    this.state = { ...this.state, showDropdown: false }
  }

  get isVisible(): boolean {
    return this.state.showDropdown
  }

  get isDisposedOnSelect(): boolean {
    return this.props.disposedOnSelect !== false
  }

  override componentDidMount(): void {
    if (!isWatching) watchPresses(closeAfterPress)
    isWatching = true
    if (this.props.autoShow) this.toggleDropdown(true)
  }

  override componentWillUnmount(): void {
    if (isCurrent(this)) current = null
  }

  toggleDropdown(show: boolean, event?: { type: string; detail?: number; clientX?: number; clientY?: number }): void {
    if (show && !isCurrent(this)) current?.toggleDropdown(false)
    if (show) current = this as unknown as DropdownButton
    else if (isCurrent(this)) current = null
    if (show) this.point = event?.type === 'contextmenu' ? boxOf(event.clientX ?? 0, event.clientY ?? 0) : null
    const focusFirst = show && event?.type === 'click' && event.detail === 0
    if (show) this.opener = focusFirst ? focused() : undefined
    this.setState({ showDropdown: show, focusFirst } as S & DropdownButtonState)
  }

  handleButtonDidClick = (event: MouseEvent<HTMLElement>): void => {
    this.trigger = event.currentTarget
    this.props.onClick?.(event)
    // One that is only still seen, for a choice has just closed it, opens again.
    const isOpen = this.state.showDropdown && isCurrent(this)
    this.toggleDropdown(!isOpen, event)
  }

  handleOptionDidSelect = (option: DropdownOption, event: MouseEvent<HTMLElement>): void => {
    this.props.onSelect?.(option, event)
    // A choice by keyboard has no press that would close the dropdown.
    if (this.isDisposedOnSelect && event.detail === 0) this.handleDropdownWillClose()
  }

  isTrigger(target: Node): boolean {
    return this.trigger?.contains(target) ?? false
  }

  override render(): ReactNode {
    const { wrapperCls, buttonCls, iconCls, textCls, title, tooltip, hidden, disabled, hasCaret, hideButton } =
      this.props
    const { showDropdown } = this.state
    return (
      <div
        ref={this.setBlock}
        className={clsx('ov-dropdown-button', wrapperCls, showDropdown && 'open')}
        hidden={hidden}
      >
        {!hideButton && (
          <button
            type="button"
            className={clsx('button', buttonCls)}
            disabled={disabled}
            title={tooltip || undefined}
            data-tt={tooltip ? 'tooltip' : undefined}
            aria-haspopup="true"
            aria-expanded={showDropdown}
            onClick={this.handleButtonDidClick}
          >
            {iconCls && <span className={iconCls} />}
            {title && <span className={textCls}>{title}</span>}
            {hasCaret && <span className="dropdown-caret p-icon-caret-down" />}
          </button>
        )}
        {this.renderDropdown()}
      </div>
    )
  }

  renderDropdown(): ReactNode {
    if (!this.state.showDropdown) return null
    return (
      <PopoverMenu
        ref={this.setContainer}
        className={this.props.dropdownWrapperCls}
        anchor={this.getAnchor}
        place={this.placeMenu}
        focusFirst={this.state.focusFirst}
        onClose={this.handleDropdownWillClose}
      >
        {this.renderDropdownContent()}
      </PopoverMenu>
    )
  }

  renderDropdownContent(): ReactNode {
    const { options = [], dropdownCls, context } = this.props
    return (
      <DropdownOptions
        className={dropdownCls}
        options={options}
        context={context}
        onSelect={this.handleOptionDidSelect}
      />
    )
  }

  protected placeMenu: Placement = (anchor, menu, page) => {
    const { preferSideAlign, preferTopAlign, dropUp } = this.props
    return placeDropdown(anchor, menu, page, { preferSideAlign, preferTopAlign: preferTopAlign || dropUp })
  }

  protected setBlock = (element: HTMLElement | null): void => {
    this.block = element
  }

  protected setContainer = (element: HTMLDivElement | null): void => {
    this.container = element
  }

  private getAnchor = (): Edges => {
    // Without a button of its own the first one in the block is an entry of the dropdown.
    const button = this.props.hideButton ? undefined : this.block?.querySelector('button')
    const anchor = this.trigger ?? button ?? this.block ?? this.container?.parentElement
    return this.point ?? anchor?.getBoundingClientRect() ?? boxOf(0, 0)
  }

  protected handleDropdownWillClose = (): void => {
    if (this.container?.contains(document.activeElement)) (this.opener ?? this.trigger)?.focus()
    this.toggleDropdown(false)
  }
}

const boxOf = (x: number, y: number): Edges => ({ left: x, right: x, top: y, bottom: y })

const isCurrent = (dropdown: object) => current === dropdown

/** The delay lets the click on an entry run first. */
function closeAfterPress(target: Node): void {
  const dropdown = current
  // Its own button closes it by the click.
  if (!dropdown?.isVisible || !dropdown.container || dropdown.isTrigger(target)) return
  const close = () => {
    current = null
    setTimeout(() => {
      if (current !== dropdown && dropdown.isVisible) flushSync(() => dropdown.toggleDropdown(false))
    }, CLOSING_DELAY)
  }
  if (isInChoiceList(target)) return
  if (!dropdown.container.contains(target)) close()
  else if (dropdown.isDisposedOnSelect && !opensSubmenu(target, dropdown.container)) onRelease(close)
}

/** However slow the press is, the entry must still be there for its click. A finger that scrolls releases nothing. */
function onRelease(callback: () => void): void {
  const end = new AbortController()
  const options = { capture: true, signal: end.signal }
  window.addEventListener('pointercancel', () => end.abort(), options)
  window.addEventListener(
    'pointerup',
    () => {
      end.abort()
      callback()
    },
    options,
  )
}

/** The list of a choice that stands in the dropdown floats outside it. */
const isInChoiceList = (target: Node) => target instanceof Element && target.closest(`.${CHOICE_LIST}`) !== null

/** What the dropdown itself stands in may have been expanded too, such as a row of a tree. */
function opensSubmenu(target: Node, dropdown: Element): boolean {
  const opener = target instanceof Element && target.closest('[aria-expanded]')
  return opener ? dropdown.contains(opener) : false
}
