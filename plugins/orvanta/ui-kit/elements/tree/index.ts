export { SortableTree, type SortableTreeProps } from './SortableTree.tsx'
export { TreeNode, type TreeNodeRecord, type TreeRowProps } from './TreeNode.tsx'
export { isDescendant, type TreeItem, type TreeMove, type TreePath } from './treeMoves.ts'
