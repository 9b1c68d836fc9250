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

  /** Whether the entity has other nodes, names or another order than the tree shows. */
  differsFrom(entity: Entity): boolean {
    return outlineOf(this._toNodes(entity) as BuilderNode[]) !== outlineOf(this.source.items)
  }

  /** After loading again, the node that was selected stays so. */
  override _autoSelectFirstItem(): void {
    const wanted = [this.wantedId, this.selected?.id, this.readSelection(), this.defaultSelectionItemId]
    const item = wanted.map((id) => id && this.findItemById(String(id))).find(Boolean) || this.firstItem()
    this.wantedId = undefined
    if (item) void this.selectQuietly(item as TreeItem, true)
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

function outlineOf(nodes: readonly (BuilderNode & { text?: string })[]): string {
  return JSON.stringify(nodes.map(({ id, text, name, items = [] }) => [id, text ?? name, outlineOf(items)]))
}
