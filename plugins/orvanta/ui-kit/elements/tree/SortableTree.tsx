import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import clsx from 'clsx'
import {
  type ComponentType,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { enableTouchDragging } from '../../controls/dnd/touchDragging.ts'
import { isRightToLeft, sidewardKeys } from '../readingDirection.ts'
import { findTreeGoal } from './findTreeGoal.ts'
import { TreeNode, type TreeNodeRecord, type TreeRowProps } from './TreeNode.tsx'
import { type KeyMove, otherRows, planKeyMove, planMove, rowsOf, type TreeMove, type TreeRow } from './treeMoves.ts'

type Place = Pick<TreeRow, 'path' | 'treeIndex'> & { node: never }

export interface SortableTreeProps {
  treeData?: TreeNodeRecord[]
  /** False: an enclosing view has set up the dragging. */
  allowDnD?: boolean
  wrapperCls?: string
  'aria-label'?: string
  /** With "auto" each row is as high as what it shows. */
  rowHeight?: number | 'auto'
  canDrag?: boolean | ((row: Place) => boolean)
  canDrop?: (move: TreeMove<never>) => boolean
  /** A node was moved. The tree shows the old order until the owner passes the new one. */
  onDrop?: (move: TreeMove<never>) => unknown
  onSelect?: (row: Place) => unknown
  /** The owner opens or closes the node. */
  onNodeToggle?: (toggled: { node: never }) => unknown
  /** Indentation of each level in pixels. */
  scaffoldBlockPxWidth?: number
  nodeContentRenderer?: ComponentType<never>
  /** Further properties for every row; they come before the tree's own. */
  nodeProps?: object
}

type Pointer = Pick<MouseEvent, 'clientX' | 'clientY'>

/** The row that is being dragged, and where it would land. */
interface Hold {
  row: TreeRow<TreeNodeRecord>
  move?: TreeMove<TreeNodeRecord>
  isAllowed: boolean
  /** Where the line that shows this is drawn, from the tree's top. */
  goalTop?: number
}

/** A tree whose rows can be selected, and dragged to another place. */
export function SortableTree({
  treeData = [],
  allowDnD = true,
  wrapperCls,
  'aria-label': label,
  rowHeight,
  canDrag = true,
  canDrop,
  onDrop,
  onSelect,
  onNodeToggle,
  scaffoldBlockPxWidth = 24,
  nodeContentRenderer,
  nodeProps,
}: SortableTreeProps) {
  const height = rowHeight || 40
  const Row = (nodeContentRenderer ?? TreeNode) as ComponentType<TreeRowProps>
  const rows = rowsOf(treeData)
  const tree = useRef<HTMLDivElement>(null)
  const [hold, setHold] = useState<Hold>()
  /** The row that the keyboard has moved, by its new path: the focus goes with it once the owner has moved it, too. */
  const movedPath = useRef<string>(undefined)
  const mayDrag = ({ node, path, treeIndex }: TreeRow<TreeNodeRecord>) =>
    typeof canDrag === 'function' ? canDrag({ node: node as never, path, treeIndex }) : canDrag

  const plan = useEffectEvent((row: TreeRow<TreeNodeRecord>, start: Pointer, now: Pointer): Hold => {
    const others = otherRows(rows, row.node)
    const boxes = itemsOf(tree.current!).map((item) => item.getBoundingClientRect())
    const place = others.filter(({ treeIndex }) => middleOf(boxes[treeIndex]) < now.clientY).length
    const edge = boxes[others[place]?.treeIndex ?? -1]?.top ?? boxes.at(-1)?.bottom ?? 0
    const goalTop = edge - tree.current!.getBoundingClientRect().top + tree.current!.scrollTop
    const inward = isRightToLeft(tree.current!) ? start.clientX - now.clientX : now.clientX - start.clientX
    const drift = scaffoldBlockPxWidth > 0 ? Math.trunc(inward / scaffoldBlockPxWidth) : 0
    const move = planMove(treeData, row, place, drift)
    return { row, move, goalTop, isAllowed: canDrop?.(move as TreeMove<never>) ?? true }
  })
  const drop = useEffectEvent(({ move, isAllowed }: Hold) => {
    const isMoved = move && (move.nextTreeIndex !== move.prevTreeIndex || move.nextParent !== move.prevParent)
    if (isMoved && isAllowed) onDrop?.(move as TreeMove<never>)
  })

  const handleKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    if (!event.altKey) return handleTreeKey(event)
    const row = rows[itemsOf(tree.current!).indexOf(event.target as HTMLElement)]
    const key = moveOf(event)
    if (!row || !key) return
    event.preventDefault()
    const move = mayDrag(row) && planKeyMove(treeData, row, key, canDrop as ((move: TreeMove) => boolean) | undefined)
    if (!move) return
    movedPath.current = move.nextPath.join('/')
    onDrop?.(move as TreeMove<never>)
  }
  useLayoutEffect(() => {
    const index = rowsOf(treeData).findIndex(({ path }) => path.join('/') === movedPath.current)
    movedPath.current = undefined
    if (index >= 0) itemsOf(tree.current!)[index]?.focus()
  }, [treeData])

  useEffect(() => (allowDnD ? enableTouchDragging() : undefined), [allowDnD])
  useEffect(() => {
    const element = tree.current!
    return dropTargetForElements({
      element,
      canDrop: ({ source }) => source.data.tree === element,
      onDrag: ({ source, location }) => {
        const next = plan(source.data.row as Hold['row'], location.initial.input, location.current.input)
        setHold((before) => (isSameGoal(before, next) ? before : next))
      },
      onDragLeave: ({ source }) => setHold({ row: source.data.row as Hold['row'], isAllowed: false }),
      onDrop: ({ source, location }) =>
        drop(plan(source.data.row as Hold['row'], location.initial.input, location.current.input)),
    })
  }, [])

  const shown = rows.map((row) => {
    const { node, path, treeIndex, depth } = row
    const place = { node: node as never, path, treeIndex }
    const hasChildren = typeof node.children === 'function' || Boolean(node.children?.length)
    return (
      <div
        key={path.join('/')}
        role="treeitem"
        tabIndex={treeIndex === 0 ? 0 : -1}
        aria-level={depth + 1}
        aria-expanded={hasChildren ? Boolean(node.expanded) : undefined}
        aria-keyshortcuts={mayDrag(row) ? 'Alt+ArrowUp Alt+ArrowDown' : undefined}
        className="ov-sortable-tree__row"
        style={{ height, paddingInlineStart: depth * scaffoldBlockPxWidth }}
      >
        {onNodeToggle &&
          (hasChildren ? (
            <button
              type="button"
              tabIndex={-1}
              aria-hidden
              className={clsx('ov-sortable-tree__twig', node.expanded ? 'p-icon-caret-down' : 'p-icon-caret-right')}
              onClick={() => onNodeToggle({ node: node as never })}
            />
          ) : (
            <span className="ov-sortable-tree__twig" />
          ))}
        <DraggableRow
          Row={Row}
          tree={tree}
          row={row}
          hold={hold}
          canDrag={mayDrag(row)}
          onEnd={setHold}
          rowProps={{ onClick: () => onSelect?.(place), ...nodeProps }}
        />
      </div>
    )
  })

  return (
    <div
      ref={tree}
      className={clsx('ov-sortable-tree', wrapperCls)}
      role="tree"
      aria-label={label}
      onKeyDown={handleKeyDown}
    >
      {inBlocks(shown)}
      {hold?.move && (
        <div
          className={clsx('ov-sortable-tree__goal', !hold.isAllowed && 'mod-refused')}
          style={{
            top: hold.goalTop,
            insetInlineStart: (hold.move.nextPath.length - 1) * scaffoldBlockPxWidth,
          }}
        />
      )}
    </div>
  )
}

const BLOCK = 10

/** So the browser passes over many rows at once while they are out of view, in each frame. */
function inBlocks(rows: ReactNode[]): ReactNode[] {
  return Array.from({ length: Math.ceil(rows.length / BLOCK) }, (_, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a block is a place, whichever rows stand there
    <div key={index} className="ov-sortable-tree__block">
      {rows.slice(index * BLOCK, (index + 1) * BLOCK)}
    </div>
  ))
}

interface DraggableRowProps {
  Row: ComponentType<TreeRowProps>
  tree: RefObject<HTMLElement | null>
  row: TreeRow<TreeNodeRecord>
  hold?: Hold
  canDrag: boolean
  onEnd: (hold: undefined) => void
  rowProps: object
}

/** Connects the elements that the row's renderer names with the dragging. */
function DraggableRow({ Row, tree, row, hold, canDrag, onEnd, rowProps }: DraggableRowProps) {
  const [handle, setHandle] = useState<HTMLElement | null>(null)
  const [preview, setPreview] = useState<HTMLElement | null>(null)
  const latest = useRef(row)
  useEffect(() => {
    latest.current = row
  })
  useEffect(() => {
    const element = preview ?? handle
    if (!canDrag || !element) return
    // In Chromium a row has no name if what it shows can be dragged, unless that has no role.
    if (!element.role) element.setAttribute('role', 'none')
    return draggable({
      element,
      dragHandle: handle ?? undefined,
      getInitialData: () => ({ tree: tree.current, row: latest.current }),
      onDrop: () => onEnd(undefined),
    })
  }, [tree, handle, preview, canDrag, onEnd])
  const isDragging = hold?.row.node === row.node
  return (
    <Row
      {...rowProps}
      node={row.node}
      path={row.path}
      treeIndex={row.treeIndex}
      canDrag={canDrag}
      canDrop={isDragging ? hold.isAllowed : undefined}
      isDragging={isDragging}
      didDrop={false}
      draggedNode={hold?.row.node ?? null}
      connectDragSource={setHandle}
      connectDragPreview={setPreview}
    />
  )
}

const isSameGoal = (one: Hold | undefined, other: Hold) =>
  one?.row.node === other.row.node &&
  one.isAllowed === other.isAllowed &&
  one.move?.nextTreeIndex === other.move?.nextTreeIndex &&
  one.move?.nextParent === other.move?.nextParent

const middleOf = (box?: DOMRect) => (box ? box.top + box.height / 2 : 0)

/** The keyboard of the tree: arrows lead from row to row and open them, Enter and Space select. */
function handleTreeKey(event: KeyboardEvent<HTMLElement>): void {
  const item = event.target as HTMLElement
  if (!item.matches('[role="treeitem"]')) return
  const isOpen = item.ariaExpanded === 'true'
  const [opening, closing] = sidewardKeys(item)
  const goal = findTreeGoal(item, event.key)
  if (goal) goal.focus()
  else if (event.key === 'Enter' || event.key === ' ') (item.lastElementChild as HTMLElement | null)?.click()
  else if (event.key === (isOpen ? closing : opening)) {
    item.querySelector<HTMLElement>('.ov-sortable-tree__twig')?.click()
  } else return
  event.preventDefault()
}

const itemsOf = (tree: HTMLElement) => [...tree.querySelectorAll<HTMLElement>('[role="treeitem"]')]

/** With Alt, the arrows move the row itself. */
function moveOf({ key, currentTarget }: KeyboardEvent<HTMLElement>): KeyMove | undefined {
  const [inward, outward] = sidewardKeys(currentTarget)
  const moves: Record<string, KeyMove> = { ArrowUp: 'up', ArrowDown: 'down', [inward]: 'in', [outward]: 'out' }
  return moves[key]
}
