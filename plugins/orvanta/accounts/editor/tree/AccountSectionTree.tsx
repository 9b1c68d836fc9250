/*
 * Draws the section groups as a SelectableTree that opens at the group whose position is
 * currentSection.main. It keeps no state: a click goes on to onSectionClick, and which node is
 * selected is read from treeData.
 */
import type { SectionGroup, SectionPlace } from '../sectionTree.ts'
import type { TreeItem } from './CollapsibleTreeNode.tsx'
import { SelectableTree } from './SelectableTree.tsx'

interface AccountSectionTreeProps {
  treeData: readonly SectionGroup[]
  currentSection: SectionPlace
  onSectionClick?: (node: TreeItem) => unknown
}

/** The editor's sections in their groups, of which only the current one is open at first. */
export function AccountSectionTree({ treeData, currentSection, onSectionClick }: AccountSectionTreeProps) {
  // A node without a sortSeq counts as 0, so it comes before its siblings with 1 or more.
  return (
    <div className="module-left-column-tree">
      <SelectableTree
        wrapperCls="tree-view-container ov-tree"
        treeData={treeData}
        orderByDelegate={(one, other) => (one.sortSeq ?? 0) - (other.sortSeq ?? 0)}
        collapseAllByDefaultExceptIndex={currentSection.main}
        onNodeDidSelect={onSectionClick}
      />
    </div>
  )
}
