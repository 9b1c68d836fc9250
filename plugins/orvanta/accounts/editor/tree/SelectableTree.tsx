/*
 * Draws nested nodes by calling itself for the children and leaves each row to CollapsibleTreeNode
 * or to a component the owner picks. The selection isn't stored here: it is read from isSelected
 * on the nodes, and a click only tells the owner, who must pass changed data back.
 */
import clsx from 'clsx'
import type { ComponentType, ReactNode } from 'react'
import { CollapsibleTreeNode, type TreeItem, type TreeNodeProps } from './CollapsibleTreeNode.tsx'

export interface SelectableTreeProps {
  wrapperCls?: string
  treeData: TreeItem | readonly TreeItem[]
  /** Orders children; the top nodes keep their order. */
  orderByDelegate?: (one: TreeItem, other: TreeItem) => number
  treeNodeClassDelegate?: (node: TreeItem) => ComponentType<TreeNodeProps>
  allButFirstCollapsedByDefault?: boolean
  collapseAllByDefaultExceptIndex?: number | null
  /** A click on the selected node is reported again. */
  allowReselect?: boolean
  /** The selection waits for its promise. */
  onNodeWillSelect?: (node: TreeItem, selected: TreeItem | undefined) => unknown
  onNodeDidSelect?: (node: TreeItem) => unknown
}

/** A tree whose owner says which node is selected. */
export function SelectableTree(props: SelectableTreeProps) {
  const { wrapperCls, treeData, orderByDelegate = () => 0, treeNodeClassDelegate, allowReselect = true } = props
  // Accepts one node or a list: a single node becomes a list of one, and a list in a list is
  // flattened by one level.
  const tops = [treeData].flat()
  // With -1 every row starts open. With 2, the rows at positions 0, 1 and 3 start collapsed and
  // the one at 2 open; the position is that among siblings, so the same number counts at each
  // depth.
  const openIndex = props.allButFirstCollapsedByDefault ? 0 : (props.collapseAllByDefaultExceptIndex ?? -1)

  const select = async (node: TreeItem) => {
    // The owner hears of the coming selection together with the present one. If its promise
    // rejects, neither the event nor onNodeDidSelect follows.
    await props.onNodeWillSelect?.(node, findSelected(tops))
    // Only nodes without children announce themselves on the document. Listeners run before
    // onNodeDidSelect, and also when allowReselect holds that call back.
    if (!node.children?.length) document.dispatchEvent(new Event('Tree.selection.change'))
    if (allowReselect || !node.isSelected) props.onNodeDidSelect?.(node)
  }
  const draw = (node: TreeItem, index: number): ReactNode => {
    const Node = treeNodeClassDelegate?.(node) ?? CollapsibleTreeNode
    // The children are copied before sorting, since sort works in place and would reorder the
    // owner's data. The default comparison gives 0, which keeps the given order.
    return (
      <Node
        key={node.id}
        item={node}
        isSelected={node.isSelected}
        collapsedByDefault={openIndex >= 0 && index !== openIndex}
        onNodeDidClick={() => select(node)}
      >
        {[...(node.children ?? [])].sort(orderByDelegate).map(draw)}
      </Node>
    )
  }
  return (
    <div className={clsx('tree-view-ctr', wrapperCls)}>
      <ul className="tree-view">{tops.map(draw)}</ul>
    </div>
  )
}

/**
 * Searches depth first, and a selected node wins over selected ones below it. Gives undefined when
 * nothing is selected.
 */
function findSelected(nodes: readonly TreeItem[]): TreeItem | undefined {
  return nodes.map((node) => (node.isSelected ? node : findSelected(node.children ?? []))).find(Boolean)
}
