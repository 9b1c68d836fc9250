/*
 * Shows the sortable tree and its single rows in the gallery. The tree sample keeps its data in
 * state, and a drop or a toggle puts another array there, while the row samples get fixed props.
 * Both draw on one constant list.
 */
import { useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import { Button } from '../buttons/Button.tsx'
import { SortableTree } from './SortableTree.tsx'
import { TreeNode, type TreeNodeRecord } from './TreeNode.tsx'

/**
 * The row sample takes the node at index 2, so the order counts. That node has no list of
 * children, so it takes no others in.
 */
const QUESTIONS: TreeNodeRecord[] = [
  {
    id: 'one',
    title: '<b>Section 1</b>',
    expanded: true,
    children: [
      { id: 'third', title: 'How large is the third angle?', subtitle: 'Multiple Choice' },
      { id: 'right', title: 'A triangle can have two right angles.', subtitle: 'True / False' },
    ],
  },
  { id: 'two', title: '<b>Section 2</b>', expanded: true, children: [{ id: 'label', title: 'Label the angle.' }] },
  { id: 'end', title: 'The end <script>alert(1)</script>' },
]

const gallery: Gallery = {
  SortableTree: function SortableTreeSample({ log }) {
    const [treeData, setTreeData] = useState(QUESTIONS)
    return (
      <SortableTree
        treeData={treeData}
        rowHeight={52}
        canDrop={({ nextTreeIndex }) => nextTreeIndex > 0}
        onDrop={({ treeData, prevTreeIndex, nextTreeIndex }) => {
          log('onDrop')(prevTreeIndex, nextTreeIndex)
          // This is the tree after the move, not the state of the same name.
          setTreeData(treeData)
        }}
        onSelect={({ treeIndex }) => log('onSelect')(treeIndex)}
        onNodeToggle={({ node }) =>
          setTreeData(treeData.map((item) => (item === node ? { ...item, expanded: !item.expanded } : item)))
        }
      />
    )
  },
  // Props alone set these states. A function as children together with expanded puts the loading
  // sign where the handle would be; isDragging without didDrop, and canDrop false, mark a refused
  // place.
  TreeNode: ({ log }) => (
    <div className="gallery-wide">
      <TreeNode
        node={QUESTIONS[2]!}
        path={['end']}
        treeIndex={0}
        canDrag
        rightButtons={[
          <Button key="more" buttonType={4} icon="p-icon-ellipsis-v" tooltip="More" action={log('more')} />,
        ]}
      />
      <TreeNode node={{ title: 'Loading', children: () => {}, expanded: true }} path={[]} treeIndex={1} canDrag />
      <TreeNode node={{ title: 'Refused' }} path={[]} treeIndex={2} canDrag isDragging canDrop={false} />
      <TreeNode node={{ title: 'Can’t be dragged' }} path={[]} treeIndex={3} canDrag={false} />
    </div>
  ),
}

export default gallery
