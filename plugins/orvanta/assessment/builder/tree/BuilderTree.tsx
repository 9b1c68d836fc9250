/*
 * Turns the assessment's sections and questions into rows of a sortable tree and writes a finished
 * drag back to the store. The same tree array that is drawn also serves the drop check and the
 * search for the row to follow, so both judge a move against what the user sees. The caller
 * supplies the component that draws a row. That component gets `page` through `nodeProps` and has
 * to render the grip, for the drag source is connected there.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import type { FunctionComponent } from 'react'
import { SortableTree } from '#ui-kit/elements/tree/SortableTree.tsx'
import type { TreeRowProps } from '#ui-kit/elements/tree/TreeNode.tsx'
import type { BuilderPage } from '../page/BuilderPage.ts'
import { type AssessmentTreeItem, assessmentTree, canDrop, findTarget, type Move } from './assessmentTree.ts'

export interface RowProps<Item = AssessmentTreeItem>
  extends Pick<TreeRowProps, 'canDrag' | 'isDragging' | 'connectDragSource'> {
  node: Item
  page: BuilderPage
}

interface BuilderTreeProps {
  page: BuilderPage
  label: string
  wrapperCls?: string
  withFooters?: boolean
  Row: FunctionComponent<RowProps>
}

/** The sections and their questions, to be dragged into another order. A lesson's sections stand as its cards do. */
export const BuilderTree = observer(function BuilderTree({
  page,
  label,
  wrapperCls,
  withFooters,
  Row,
}: BuilderTreeProps) {
  const { store } = page
  const tree = assessmentTree(store, withFooters)
  // Keyed by `nodeType`: a footer stays where it is, and a section moves only outside a lesson.
  const mayMove = { QUESTION: true, SECTION: !store.isLBA, SECTION_FOOTER: false }
  return (
    <SortableTree
      aria-label={label}
      wrapperCls={wrapperCls}
      treeData={tree}
      rowHeight="auto"
      scaffoldBlockPxWidth={0}
      nodeContentRenderer={Row}
      nodeProps={{ page }}
      canDrag={({ node }: { node: AssessmentTreeItem }) => mayMove[node.nodeType]}
      canDrop={(move: Move) => canDrop(tree, move)}
      onDrop={(move: Move) => store.insertNodeAfter(move.node.entry, findTarget(tree, move))}
    />
  )
})

/** Where a row is picked up. It keeps its room when the row can't move. */
export function Grip({ canDrag, connectDragSource }: Pick<RowProps, 'canDrag' | 'connectDragSource'>) {
  return <span ref={connectDragSource} className={clsx('ab-grip', canDrag && 'ov-grip p-icon-grip')} aria-hidden />
}
