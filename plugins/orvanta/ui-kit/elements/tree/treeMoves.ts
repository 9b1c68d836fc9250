/** A node of a tree. Only nodes that have a list of children, be it an empty one, take others in. */
export interface TreeItem {
  id?: string | number
  /** A function while the children are still to be loaded. */
  children?: TreeItem[] | (() => unknown)
  expanded?: boolean
}

export type TreePath = (string | number)[]

/** A row of the tree as it is shown. */
export interface TreeRow<Node extends TreeItem = TreeItem> {
  node: Node
  parent: Node | null
  /** The keys from the root to the node. */
  path: TreePath
  treeIndex: number
  depth: number
}

/** A drop that may come: where the node stands and where it would. */
export interface TreeMove<Node extends TreeItem = TreeItem> {
  node: Node
  prevPath: TreePath
  prevParent: Node | null
  prevTreeIndex: number
  nextPath: TreePath
  nextParent: Node | null
  nextTreeIndex: number
  /** The tree after the move, for owners that accept it as it is. */
  treeData: Node[]
}

export function rowsOf<Node extends TreeItem>(treeData: Node[]): TreeRow<Node>[] {
  const rows: TreeRow<Node>[] = []
  const add = (nodes: Node[], parent: Node | null, path: TreePath) => {
    for (const node of nodes) {
      const treeIndex = rows.length
      const own = [...path, node.id ?? treeIndex]
      rows.push({ node, parent, path: own, treeIndex, depth: path.length })
      if (node.expanded && Array.isArray(node.children)) add(node.children as Node[], node, own)
    }
  }
  add(treeData, null, [])
  return rows
}

export function isDescendant(older: TreeItem, younger: TreeItem): boolean {
  const { children } = older
  return Array.isArray(children) && children.some((child) => child === younger || isDescendant(child, younger))
}

/** Moves a row between others. `drift` is how many levels deeper, or higher, the pointer asks for. */
export function planMove<Node extends TreeItem>(
  treeData: Node[],
  dragged: TreeRow<Node>,
  /** How many of the other rows lie above the pointer. */
  place: number,
  drift: number,
): TreeMove<Node> {
  const others = otherRows(rowsOf(treeData), dragged.node)
  const before = others[place - 1]
  const highest = others[place]?.depth ?? 0
  const deepest = before ? before.depth + (takesChildren(before.node) ? 1 : 0) : 0
  const depth = Math.max(highest, Math.min(deepest, dragged.depth + drift))
  const above = others.slice(0, place)
  const parentRow = depth > 0 ? above.findLast((row) => row.depth === depth - 1) : undefined
  const parent = parentRow?.node ?? null
  const position = above.filter((row) => row.parent === parent).length
  return {
    node: dragged.node,
    prevPath: dragged.path,
    prevParent: dragged.parent,
    prevTreeIndex: dragged.treeIndex,
    nextPath: [...(parentRow?.path ?? []), dragged.node.id ?? place],
    nextParent: parent,
    nextTreeIndex: place,
    treeData: childrenAfter(null, treeData, dragged.node, parent, position),
  }
}

export type KeyMove = 'up' | 'down' | 'out' | 'in'

/**
 * The move that a key asks for: to the next place above or below where the node may be dropped, or a level out or in.
 * Nothing when there is none.
 */
export function planKeyMove<Node extends TreeItem>(
  treeData: Node[],
  moved: TreeRow<Node>,
  key: KeyMove,
  canDrop: (move: TreeMove<Node>) => boolean = () => true,
): TreeMove<Node> | undefined {
  const { treeIndex, parent } = moved
  if (key === 'out' || key === 'in') {
    const move = planMove(treeData, moved, treeIndex, key === 'in' ? 1 : -1)
    return move.nextParent !== parent && canDrop(move) ? move : undefined
  }
  const step = key === 'up' ? -1 : 1
  const last = otherRows(rowsOf(treeData), moved.node).length
  for (let place = treeIndex + step; place >= 0 && place <= last; place += step) {
    const move = planMove(treeData, moved, place, 0)
    if (canDrop(move)) return move
  }
  return undefined
}

/** The rows that stay where they are while a node is dragged with all that is in it. */
export function otherRows<Node extends TreeItem>(rows: TreeRow<Node>[], dragged: Node): TreeRow<Node>[] {
  return rows.filter(({ node }) => node !== dragged && !isDescendant(dragged, node))
}

const takesChildren = ({ children, expanded }: TreeItem) =>
  Array.isArray(children) && (expanded === true || children.length === 0)

function childrenAfter<Node extends TreeItem>(
  owner: Node | null,
  nodes: Node[],
  moved: Node,
  parent: Node | null,
  position: number,
): Node[] {
  const next = nodes
    .filter((node) => node !== moved)
    .map((node) => {
      if (!Array.isArray(node.children)) return node
      return { ...node, children: childrenAfter(node, node.children as Node[], moved, parent, position) }
    })
  if (owner === parent) next.splice(position, 0, moved)
  return next
}
