import { holderOf, ObservableRecord, setHolder } from '../core/ObservableRecord.ts'

/** An item of a tree. Its fields are the record's own; these are what the tree knows besides. */
export interface TreeItem extends ObservableRecord {
  id: string
  /** Names the item's node, also where the record has no id yet. */
  uid: string
  /** Its place among its siblings. */
  index: number
  hasChildren?: boolean
  expanded?: boolean
  /** Its children have arrived. */
  _loaded?: boolean
  items: TreeItem[]
}

export type TreeReply = object[] | { items?: object[]; data?: object[] } | null | undefined

export interface TreeRequest {
  /** The item whose children are wanted; none for the top level. */
  data: { id?: string; [option: string]: unknown }
}

let nextUid = 1

/** The items of a tree; children are read when their parent is first expanded. A late reply of an earlier read is dropped. */
export class TreeSource extends ObservableRecord {
  declare items: TreeItem[]
  declare _loaded: boolean
  declare readonly fetch: (request: TreeRequest) => Promise<TreeReply>
  declare readonly latest: Map<ObservableRecord, number>

  constructor(fetch: (request: TreeRequest) => Promise<TreeReply>) {
    super({ items: [], _loaded: false, fetch, latest: new Map() })
  }

  /** Reads the children of an item, or the top level. Tells whether this was the newest read of them. */
  async read(parent?: TreeItem): Promise<boolean> {
    const owner = parent ?? this
    const number = (this.latest.get(owner) ?? 0) + 1
    this.latest.set(owner, number)
    const reply = await this.fetch({ data: { id: parent?.id } })
    if (this.latest.get(owner) !== number) return false
    this.setItems(owner as TreeItem, (Array.isArray(reply) ? reply : (reply?.items ?? reply?.data)) ?? [])
    owner._loaded = true
    return true
  }

  /** Late replies find nobody. */
  close(): void {
    this.latest.clear()
  }

  parentOf(item: TreeItem): TreeItem | undefined {
    const holder = holderOf(item)
    return holder && holder !== this ? (holder as TreeItem) : undefined
  }

  siblingsOf(item: TreeItem): TreeItem[] {
    return (this.parentOf(item) ?? this).items
  }

  *all(items: TreeItem[] = this.items): Generator<TreeItem> {
    for (const item of items) {
      yield item
      yield* this.all(item.items)
    }
  }

  /** Adds a record, or moves an item that the tree has already, to the place among the parent's children. */
  insert(record: object, parent?: TreeItem, index?: number): TreeItem {
    const owner = parent ?? this
    const item = toTreeItem(record)
    if (holderOf(item)) this.remove(item)
    setHolder(item, owner, 'items')
    const place = index ?? owner.items.length
    owner.items.splice(place, 0, item)
    if (parent) parent.hasChildren = true
    this.number(owner.items)
    return item
  }

  /**
   * Takes over what a parent's children are now. Items that stay, or have moved here, keep their state. Those that are gone
   * stand last, for the caller to remove.
   */
  follow(records: readonly { id: string }[], parent?: TreeItem): void {
    const owner = parent ?? this
    const known = new Map(Array.from(this.all(), (item) => [item.id, item]))
    for (const [index, record] of records.entries()) {
      const item = known.get(record.id)
      if (!item || owner.items[index] !== item) this.insert(item ?? record, parent, index)
      const { items: _, expanded: __, ...fields } = record as Partial<TreeItem>
      if (item) Object.assign(item, fields)
    }
    owner._loaded = true
  }

  remove(item: TreeItem): void {
    // A record that comes from elsewhere is held by something else.
    const siblings: TreeItem[] | undefined = this.siblingsOf(item)
    const index = siblings?.indexOf(item) ?? -1
    if (index < 0) return
    siblings.splice(index, 1)
    this.number(siblings)
    const parent = this.parentOf(item)
    if (parent && !siblings.length) parent.hasChildren = false
  }

  private setItems(owner: TreeItem, records: object[]): void {
    const items = records.map(toTreeItem)
    for (const item of items) setHolder(item, owner, 'items')
    owner.set('items', items)
    this.number(owner.items)
  }

  private number(items: TreeItem[]): void {
    for (const [index, item] of items.entries()) item.index = index
  }
}

function toTreeItem(record: object): TreeItem {
  if (record instanceof ObservableRecord && record.get('uid')) return record as TreeItem
  const item = (record instanceof ObservableRecord ? record : new ObservableRecord(record)) as TreeItem
  item.uid ??= `node-${nextUid++}`
  const children = (item.items ?? []).map(toTreeItem)
  item.items = []
  item.set('items', children)
  for (const [index, child] of children.entries()) {
    child.index = index
    setHolder(child, item, 'items')
  }
  if (children.length) Object.assign(item, { hasChildren: true, _loaded: true })
  return item
}
