import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { ObservableRecord } from '../core/ObservableRecord.ts'
import type { TreeItem, TreeSource } from './TreeSource.ts'

/** A node's element, or the item itself: a new item has no element yet. */
type TreeNode = Element | TreeItem | null

/** What older code asks of the tree itself, by the elements of its nodes. */
export class TreeWidget {
  private readonly dataSource: TreeSource
  private readonly root: () => HTMLElement | undefined
  private readonly mark: (item: TreeItem | undefined) => void
  private readonly marked: () => TreeItem | undefined
  private readonly readings = new Map<TreeItem, Promise<unknown>>()

  constructor(
    dataSource: TreeSource,
    root: () => HTMLElement | undefined,
    marked: () => TreeItem | undefined,
    mark: (item: TreeItem | undefined) => void,
  ) {
    this.dataSource = dataSource
    this.root = root
    this.marked = marked
    this.mark = mark
  }

  dataItem(node?: TreeNode): TreeItem | undefined {
    if (node instanceof ObservableRecord) return node
    const uid = node?.closest<HTMLElement>('[role=treeitem]')?.dataset.uid
    return uid ? this.find(({ uid: own }) => own === uid) : undefined
  }

  findByUid(uid: string): HTMLElement | undefined {
    return this.root()?.querySelector<HTMLElement>(`[role=treeitem][data-uid=${JSON.stringify(uid)}]`) ?? undefined
  }

  find(isWanted: (item: TreeItem) => boolean): TreeItem | undefined {
    for (const item of this.dataSource.all()) if (isWanted(item)) return item
    return undefined
  }

  /** Marks the node as selected; without one, tells which is. */
  select(node?: TreeNode): HTMLElement | undefined {
    if (node) this.mark(this.dataItem(node))
    const selected = this.marked()
    return selected && this.findByUid(selected.uid)
  }

  clearSelection(): void {
    this.mark(undefined)
  }

  /** Settles when the item's children are there. One whose children don't arrive is closed again, to be tried once more. */
  async expand(node?: TreeNode): Promise<void> {
    const item = this.dataItem(node)
    if (!item?.hasChildren) return
    item.expanded = true
    if (item._loaded) return
    const reading = this.readings.get(item) ?? this.dataSource.read(item)
    this.readings.set(item, reading)
    try {
      await reading
    } catch (error) {
      item.expanded = false
      ErrorLog.error('TreeWidget -> expand', error)
    } finally {
      this.readings.delete(item)
    }
  }

  collapse(node?: TreeNode): void {
    const item = this.dataItem(node)
    if (item) item.expanded = false
  }

  toggle(node?: TreeNode): void {
    if (this.dataItem(node)?.expanded) this.collapse(node)
    else void this.expand(node)
  }
}
