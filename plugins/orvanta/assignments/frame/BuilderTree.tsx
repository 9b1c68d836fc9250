import clsx from 'clsx'
import type { ReactNode } from 'react'
import type { TreeItem } from '#ui-kit/legacy/lists/TreeSource.ts'
import { TreeView } from '#ui-kit/legacy/lists/TreeView.tsx'

/** A node shows its `name` behind its `icon` (style classes); `schemaData` is the record that its form edits. */
export interface BuilderNode extends TreeItem {
  name?: string
  icon?: string
  objectType?: string
  schemaData?: object
}

/** A builder's tree, made of the entity that it is given. */
export class BuilderTree<Entity = unknown> extends TreeView {
  declare entity?: Entity
  /** Selected after loading, unless the address names another. */
  declare defaultSelectionItemId?: string | null
  declare private wantedId?: string

  override init(options: object): void {
    super.init({ asyncSelectionChange: true, currentTheme: this.THEME_TYPES.THEME_LIGHT, ...options })
  }

  /** The top nodes, each with its `items`. */
  _toNodes(_entity: Entity): object[] {
    return []
  }

  /** With an id, that node is selected then. */
  override async load(entity?: Entity, selectedId?: string): Promise<void> {
    this.entity = entity
    this.wantedId = selectedId
    if (this.view) await this.reload()
  }

  override async fetchTreeData(): Promise<object[]> {
    return this.entity ? this._toNodes(this.entity) : []
  }

  /** Differs once what the node shows, or what its panel was opened with, has changed. */
  _versionOf({ text, name }: BuilderNode & { text?: string }): unknown {
    return text ?? name
  }

  /** Takes over what others have changed, and tells whether the selected node is as it was. Closed ones stay closed. */
  follow(entity: Entity): boolean {
    const { selected } = this
    const version = () => selected && JSON.stringify(this._versionOf(selected))
    const before = version()
    this.entity = entity
    const nodes = this._toNodes(entity) as BuilderNode[]
    // The top node is the entity, which had no id before it was stored.
    const top = this.firstItem()
    if (top && nodes[0]) top.id = nodes[0].id
    this.takeOver(nodes)
    return selected !== undefined && this.findItemById(selected.id) === selected && version() === before
  }

  /** After loading again, the node that was selected stays so. */
  override _autoSelectFirstItem(): void {
    const wanted = [this.wantedId, this.selected?.id, this.readSelection(), this.defaultSelectionItemId]
    const item = wanted.map((id) => id && this.findItemById(String(id))).find(Boolean) || this.firstItem()
    this.wantedId = undefined
    if (item) void this.selectQuietly(item as TreeItem, true)
  }

  private takeOver(records: readonly BuilderNode[], parent?: TreeItem): void {
    this.source.follow(records, parent)
    const { items } = parent ?? this.source
    for (const node of items.slice(records.length)) this.removeItem(node, true)
    for (const [index, record] of records.entries()) this.takeOver(record.items ?? [], items[index])
  }

  /** What follows a node's name. */
  _nodeExtras(_node: BuilderNode): ReactNode {
    return null
  }

  override _nodeTemplate(node: BuilderNode): ReactNode {
    return (
      <>
        {node.icon && <span className={clsx('ov-builder-tree__icon', node.icon)} aria-hidden />}
        <span className="ov-cut ov-grow" title={node.name}>
          <bdi>{node.name}</bdi>
        </span>
        {this._nodeExtras(node)}
      </>
    )
  }
}
