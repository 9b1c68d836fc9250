/*
 * Draws one row of a tree and, below it, the list of its children, which the caller hands over
 * already drawn. Whether the row is open is its own state, while whether it is selected comes from
 * outside. A click may do both things: open or close the row, and report it to the owner.
 */
import clsx from 'clsx'
import { type MouseEvent, type ReactNode, useState } from 'react'

export interface TreeItem {
  id: string
  text: string
  /** The class of its icon. */
  icon?: string
  children?: TreeItem[]
  isSelected?: boolean
  sortSeq?: number
}

export interface TreeNodeProps {
  item: TreeItem
  isSelected?: boolean
  collapsedByDefault?: boolean
  childCls?: string
  /** Its children, drawn. */
  children?: ReactNode
  onNodeDidClick?: () => unknown
  onNodeWillExpand?: () => unknown
  onNodeWillCollapse?: () => unknown
}

/** A row of a tree. One with children opens and closes. */
export function CollapsibleTreeNode(props: TreeNodeProps) {
  const { item, isSelected, collapsedByDefault = false, childCls, children, onNodeDidClick } = props
  // Only the first render reads collapsedByDefault; a later change of the prop doesn't open or
  // close a row that is already there.
  const [isCollapsed, setIsCollapsed] = useState(collapsedByDefault)
  const hasChildren = Boolean(item.children?.length)
  const isOpen = hasChildren && !isCollapsed
  const toggle = async () => {
    // The hook is awaited before the state changes, so one that returns a promise holds the row
    // back until it settles, and one that throws leaves the row as it was.
    await (isCollapsed ? props.onNodeWillExpand : props.onNodeWillCollapse)?.()
    setIsCollapsed(!isCollapsed)
  }
  const handleClick = (event: MouseEvent) => {
    // Keeps the click from reaching the handlers of elements further up.
    event.stopPropagation()
    if (hasChildren) void toggle()
    // The caret only opens or closes. A click elsewhere on a row with children does that and also
    // selects it; a row without children has no caret, so its clicks are reported.
    const isOnToggle = event.target instanceof Element && event.target.matches('.node-trigger')
    if (!isOnToggle) onNodeDidClick?.()
  }
  // Closed children stay mounted and are merely hidden, so rows further down keep their own open
  // or closed state.
  return (
    <li className={clsx('item', isOpen && 'is-expanded')}>
      <button
        type="button"
        className={clsx('node-ctr list-item', isSelected && 'state-selected')}
        aria-expanded={hasChildren ? isOpen : undefined}
        aria-current={isSelected || undefined}
        onClick={handleClick}
      >
        {item.icon && <span className={clsx('node-icon', item.icon)} aria-hidden="true" />}
        <span className="node-text ov-grow">{item.text}</span>
        {hasChildren && <span className={`node-trigger p-icon-caret-${isOpen ? 'up' : 'down'}`} aria-hidden="true" />}
      </button>
      {hasChildren && (
        <ul className={clsx('node-group', childCls)} hidden={!isOpen}>
          {children}
        </ul>
      )}
    </li>
  )
}
