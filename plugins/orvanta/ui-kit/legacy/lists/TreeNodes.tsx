import { observer } from 'mobx-react-lite'
import type { CSSProperties, FocusEvent, KeyboardEvent } from 'react'
import { sidewardKeys } from '../../elements/readingDirection.ts'
import { findTreeGoal } from '../../elements/tree/findTreeGoal.ts'
import type { TreeItem } from './TreeSource.ts'
import type { TreeView } from './TreeView.tsx'

interface TreeNodesProps {
  view: TreeView
  items: TreeItem[]
  level: number
  tabStop: TreeItem | undefined
}

export const TreeNodes = observer(function TreeNodes({ items, ...props }: TreeNodesProps) {
  return items.map((item) => <TreeNode key={item.uid} item={item} {...props} />)
})

interface TreeNodeProps extends Omit<TreeNodesProps, 'items'> {
  item: TreeItem
}

const TreeNode = observer(function TreeNode({ view, item, level, tabStop }: TreeNodeProps) {
  const { hasChildren, expanded, _loaded } = item
  const handleKeyDown = (event: KeyboardEvent<HTMLElement>) => handleNodeKey(event, view, item)
  const handleFocus = (event: FocusEvent) => {
    event.stopPropagation()
    if (event.target === event.currentTarget) showRow(event.currentTarget)
    // From a button in its node, Tab goes on to the selected one below.
    const { selected } = view
    const leadsOn = event.target !== event.currentTarget && selected && view.findItemPath(selected).includes(item)
    view.set('focused', leadsOn ? undefined : item)
  }
  return (
    <div
      role="treeitem"
      tabIndex={item === tabStop ? 0 : -1}
      data-uid={item.uid}
      aria-level={level}
      aria-selected={view.selected === item}
      aria-expanded={hasChildren ? Boolean(expanded) : undefined}
      onFocus={handleFocus}
      onBlur={() => view.set('focused', undefined)}
      onKeyDown={handleKeyDown}
    >
      <div
        className="list-item"
        aria-current={view.selected === item || undefined}
        style={{ '--d': level - 1 } as CSSProperties}
      >
        <span className="ov-tree__twig twig">
          {hasChildren && <span className={twigOf(Boolean(expanded), Boolean(_loaded))} />}
        </span>
        <span className="ov-tree__text ov-grow">{view._nodeTemplate(item)}</span>
      </div>
      {/* A closed branch keeps its nodes: the selected one may be among them. */}
      {item.items.length > 0 && (
        // biome-ignore lint/a11y/useSemanticElements: a group of tree items, not of fields
        <div role="group" hidden={!expanded}>
          <TreeNodes view={view} items={item.items} level={level + 1} tabStop={tabStop} />
        </div>
      )}
    </div>
  )
})

/** The browser brings a focused node into view with all its branches, and so may show the end of them only. */
function showRow(node: Element): void {
  requestAnimationFrame(() => node.firstElementChild?.scrollIntoView({ block: 'nearest' }))
}

function twigOf(isExpanded: boolean, isLoaded: boolean): string {
  if (!isExpanded) return 'p-icon-caret-right'
  return isLoaded ? 'p-icon-caret-down' : 'p-icon-spinner'
}

function handleNodeKey(event: KeyboardEvent<HTMLElement>, view: TreeView, item: TreeItem): void {
  const node = event.currentTarget
  // With these, the arrows are the browser's: Alt and left go back.
  if (event.target !== node || event.altKey || event.metaKey) return
  const goal = findTreeGoal(node, event.key)
  const [inward, outward] = sidewardKeys(node)
  if (goal) goal.focus()
  else if (event.key === inward) void view.treeWidget?.expand(node)
  else if (event.key === outward) view.treeWidget?.collapse(node)
  else if (event.key === 'Enter' || event.key === ' ') void view.selectQuietly(item)
  else return
  event.preventDefault()
  event.stopPropagation()
}
