import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { ObservableRecord } from '../core/ObservableRecord.ts'
import type { TreeItem, TreeSource } from './TreeSource.ts'

/** A node's element, or the item itself: a new item has no element yet. */
type TreeNode = Element | TreeItem | null

/** What older code asks of the tree itself, by the elements of its nodes. */
export class TreeWidget {
  readonly dataSource: TreeSource
  private readonly root: () => HTMLElement | undefined
  private readonly mark: (item: TreeItem | undefined) => void
  private readonly marked: () => TreeItem | undefined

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

  expand(node?: TreeNode): void {
    const item = this.dataItem(node)
    if (!item?.hasChildren) return
    item.expanded = true
    if (!item._loaded) void this.read(item)
  }

  collapse(node?: TreeNode): void {
    const item = this.dataItem(node)
    if (item) item.expanded = false
  }

  toggle(node?: TreeNode): void {
    if (this.dataItem(node)?.expanded) this.collapse(node)
    else this.expand(node)
  }

  parent(node?: TreeNode): HTMLElement | undefined {
    const item = this.dataItem(node)
    const parent = item && this.dataSource.parentOf(item)
    return parent && this.findByUid(parent.uid)
  }

  text(node?: Element | null): string {
    return node?.querySelector('.ov-tree__text')?.textContent ?? ''
  }

  append(record: object, parentNode?: TreeNode): TreeItem {
    return this.dataSource.insert(record, this.dataItem(parentNode))
  }

  insertBefore(record: object | Element, reference: TreeNode): TreeItem | undefined {
    return this.place(record, reference, 0)
  }

  insertAfter(record: object | Element, reference: TreeNode): TreeItem | undefined {
    return this.place(record, reference, 1)
  }

  remove(node?: TreeNode): void {
    const item = this.dataItem(node)
    if (item) this.dataSource.remove(item)
  }

  /** An item whose children don't arrive is closed again, so that the user can try once more. */
  private async read(item: TreeItem): Promise<void> {
    try {
      await this.dataSource.read(item)
    } catch (error) {
      item.expanded = false
      ErrorLog.error('TreeWidget -> read', error)
    }
  }

  private place(record: object | Element, referenceNode: TreeNode, offset: number): TreeItem | undefined {
    const item = record instanceof Element ? this.dataItem(record) : record
    const reference = this.dataItem(referenceNode)
    if (!item || !reference || item === reference) return undefined
    const parent = this.dataSource.parentOf(reference)
    // Without the moved item, its later siblings stand one place earlier.
    if (record instanceof Element) this.dataSource.remove(item as TreeItem)
    return this.dataSource.insert(item, parent, reference.index + offset)
  }
}
