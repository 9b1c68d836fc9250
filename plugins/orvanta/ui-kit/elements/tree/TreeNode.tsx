import clsx from 'clsx'
import { type CSSProperties, type HTMLAttributes, memo, type ReactNode, type RefCallback } from 'react'
import { SanitizedHtml } from '../../media/SanitizedHtml.tsx'
import { isDescendant, type TreeItem, type TreePath } from './treeMoves.ts'

type Html = string | ((place: { node: never; path: TreePath; treeIndex: number }) => string)

export interface TreeNodeRecord extends TreeItem {
  title?: Html
  subtitle?: Html
  children?: TreeNodeRecord[] | (() => unknown)
}

/** What the tree gives the component that draws a row. */
export interface TreeRowProps extends Omit<HTMLAttributes<HTMLDivElement>, 'title' | 'style'> {
  node: TreeNodeRecord
  path: TreePath
  treeIndex: number
  canDrag?: boolean
  /** The dragged row may be dropped where it is held now. */
  canDrop?: boolean
  isDragging?: boolean
  didDrop?: boolean
  draggedNode?: TreeItem | null
  /** The `ref` of the element by which the row is dragged, and of the one that is seen under the pointer. */
  connectDragSource?: RefCallback<HTMLElement>
  connectDragPreview?: RefCallback<HTMLElement>
  leftButtons?: ReactNode[]
  rightButtons?: ReactNode[]
  style?: CSSProperties
}

/** A row of the sortable tree: a handle, a title between buttons, and perhaps a subtitle. */
export const TreeNode = memo(function TreeNode({
  node,
  path,
  treeIndex,
  canDrag,
  canDrop,
  isDragging,
  didDrop,
  draggedNode,
  connectDragSource,
  connectDragPreview,
  leftButtons,
  rightButtons,
  className,
  style,
  ...rest
}: TreeRowProps) {
  const isHeld = isDragging && !didDrop
  const isInDragged = draggedNode ? isDescendant(draggedNode, node) : false
  const read = (text?: Html) => (typeof text === 'function' ? text({ node: node as never, path, treeIndex }) : text)
  const subtitle = read(node.subtitle)
  return (
    <div {...rest} className="node-content-wrapper" style={{ height: '100%' }}>
      <div className="row-wrapper">
        <div
          ref={connectDragPreview}
          className={clsx(
            'row',
            isHeld && 'row-being-hovered',
            isHeld && canDrop === false && 'row-not-droppable',
            className,
          )}
          style={{ opacity: isInDragged ? 0.5 : 1, ...style }}
        >
          {canDrag &&
            (typeof node.children === 'function' && node.expanded ? (
              <div className="loading-node" />
            ) : (
              <div ref={connectDragSource} className="move-handle p-icon-grip" />
            ))}
          <div className={clsx('row-content', canDrag === false && 'row-not-draggable')}>
            <Toolbar buttons={leftButtons} />
            <div className="row-label">
              <SanitizedHtml
                wrapperCls={clsx('row-title', subtitle && 'row-title-with-subtitle')}
                text={read(node.title)}
              />
              {subtitle && <SanitizedHtml wrapperCls="row-sub-title" text={subtitle} />}
            </div>
            <Toolbar buttons={rightButtons} />
          </div>
        </div>
      </div>
    </div>
  )
})

function Toolbar({ buttons = [] }: { buttons?: ReactNode[] }) {
  return (
    <div className="row-toolbar">
      {buttons.map((button, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row's buttons keep their places
        <div key={index} className="row-toolbar-button">
          {button}
        </div>
      ))}
    </div>
  )
}
