/*
 * Draws one list row that can be clicked, focused and worked by keyboard, and tracks whether it is
 * pointed at. Subclasses replace the content or add metadata, while the row element and its events
 * stay here. Enter and Space are turned into a click by the shared key handler, so mouse and
 * keyboard reach the owner by the same path.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { handleRowKey } from './handleRowKey.ts'

export interface SelectableListItemProps extends BaseProps {
  /** The record that the row shows. */
  item?: object
  text?: string
  itemClassName?: string
  wrapperCls?: string
  selectedClassName?: string
  isSelected?: boolean
  meta?: ReactNode
  metaClassName?: string
  itemClass?: string
  /**
   * Gets the row component, not the record; the receiver reads the record from the row's props.
   */
  onItemDidClick?: (row: never) => unknown
}

export interface SelectableListItemState {
  isHovered: boolean
}

/** The base of the rows of a `DataList`. */
export class SelectableListItem<P = object, S = object> extends BaseComponent<
  P & SelectableListItemProps,
  S & SelectableListItemState
> {
  static override readonly defaultProps: SelectableListItemProps = {
    ...BaseComponent.defaultProps,
    text: '',
    itemClassName: '',
    wrapperCls: 'resource-info',
    selectedClassName: 'k-state-selected',
    isSelected: false,
    meta: '',
    metaClassName: 'resource-info-meta',
    itemClass: 'item',
    onItemDidClick: () => Promise.resolve(),
  }

  constructor(props: P & SelectableListItemProps) {
    super(props)
    // Spreads what the base class may have set, so that only the hover flag is added.
    this.state = { ...this.state, isHovered: false }
  }

  handleItemDidClick = (): void => {
    this.props.onItemDidClick?.(this as never)
  }

  /**
   * Mouseover bubbles up from the children and fires again as the pointer crosses them, hence the
   * check before setting state. Focus comes through here too, so a row reached by keyboard counts
   * as hovered.
   */
  handleMouseOver = (): void => {
    if (!this.state.isHovered) this.setHovered(true)
  }

  handleMouseLeave = (): void => {
    this.setHovered(false)
  }

  /**
   * Drawn after the content; a subclass overrides it to add something.
   */
  renderMetadata(): ReactNode {
    return null
  }

  renderContent(): ReactNode {
    return <div className={this.props.itemClassName}>{this.props.text}</div>
  }

  override render(): ReactNode {
    const { wrapperCls, selectedClassName, isSelected } = this.props
    return (
      <li
        className={clsx(wrapperCls, isSelected && selectedClassName)}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard selects rows, too
        tabIndex={0}
        aria-current={isSelected || undefined}
        onClick={this.handleItemDidClick}
        onKeyDown={handleRowKey}
        onMouseOver={this.handleMouseOver}
        onMouseLeave={this.handleMouseLeave}
        onFocus={this.handleMouseOver}
        onBlur={this.handleMouseLeave}
      >
        {this.renderContent()}
        {this.renderMetadata()}
      </li>
    )
  }

  /**
   * The cast is needed because S is generic. setState merges, so a subclass's own state is kept.
   */
  private setHovered(isHovered: boolean): void {
    this.setState({ isHovered } as S & SelectableListItemState)
  }
}
