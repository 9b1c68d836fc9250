import type { MouseEvent, ReactNode } from 'react'
import { colorOf, iconOf } from '#drive/list/itemLabels.ts'
import { plain } from '#drive/plain.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type BuilderNode, BuilderTree } from '../../frame/BuilderTree.tsx'
import { type Member, PackTreeNodeSchema } from '../packRecords.ts'
import { AddMenu } from './AddMenu.ts'
import type { BuilderSetup } from './BuilderSetup.ts'

/** A node without an id is a member that is stored only once its form has been saved. */
export interface PackNode extends BuilderNode {
  text: string
  spriteCssClass: string
  objectType: string
  schemaData: Member
  items: PackNode[]
}

/** A pack above its members. */
export class PackTree extends BuilderTree<Member> {
  declare setup: BuilderSetup
  declare selected?: PackNode
  declare private menu: AddMenu

  override get EVENTS() {
    return { ...super.EVENTS, ACTION_SELECTED: 'action:selected' }
  }

  override get SELECTION_STATE(): string {
    return 'packtree-s'
  }

  override init({ setup, ...options }: { setup: BuilderSetup }): void {
    super.init(options)
    this.setup = setup
    this.menu = new AddMenu(setup.actionList(), (chosen) => this.trigger(this.EVENTS.ACTION_SELECTED, chosen))
    this.untilDestroyed(() => this.menu.destroy())
  }

  get root(): PackNode {
    return this.firstItem() as PackNode
  }

  override _toNodes(entity: Member): object[] {
    return [toNode(entity, entity.name || this.setup.blankName(), true)]
  }

  parentOf(node: PackNode): PackNode | undefined {
    return this.source.parentOf(node) as PackNode | undefined
  }

  /** Packs, courses and units in their own builder hold members, and show a form. */
  isContainer(node: PackNode): boolean {
    return !this.parentOf(node) || node.objectType === 'UNIT'
  }

  /** Where what is added at a node goes. */
  containerAt(node: PackNode): PackNode {
    return this.isContainer(node) ? node : this.parentOf(node)!
  }

  addMember(container: PackNode, record: Member, isSelected = true): void {
    const node = this.addItem(toNode(record), container) as PackNode
    Object.assign(container, { expanded: true, _loaded: true })
    if (isSelected) this.showNode(node)
  }

  /** A record that no node has yet is the member that the selected placeholder has become. */
  override updateItem(record: Member & { id: string }): void {
    const known = this.findItemById(record.id) as PackNode | undefined
    const node = known ?? (this.selected?.id ? undefined : this.selected)
    if (!node) return
    const { id, text, schemaData } = toNode({ ...plain(node.schemaData), ...record })
    Object.assign(node, { id, text, schemaData })
    if (!known) this.showNode(node)
  }

  /** The selection goes to what held it. */
  removeMember(node: PackNode): void {
    const container = this.parentOf(node)
    const wasSelected = this.selected === node
    this.removeItem(node)
    if (container && wasSelected) this.showNode(container)
  }

  override _nodeConfigurationSelect(node: PackNode, event: Event | MouseEvent): void {
    this.menu.open(node, this.findNode(node)?.querySelector('.js-configuration') ?? (event.target as Element))
  }

  /** What a container says of its members, below its name. */
  childrenLabel(_node: PackNode): string | undefined {
    return undefined
  }

  override _nodeTemplate(node: PackNode): ReactNode {
    const isContainer = this.isContainer(node)
    const label = isContainer && this.childrenLabel(node)
    return (
      <>
        <span className={`ov-builder-tree__icon ${node.spriteCssClass}`} aria-hidden />
        <span className="ov-pack-node">
          <bdi className="ov-cut" title={node.text}>
            {node.text}
          </bdi>
          {label && <small>{label}</small>}
        </span>
        {isContainer && (
          <button
            type="button"
            className="ov-button button-tertiary p-icon-plus js-configuration"
            data-tt="tooltip"
            disabled={!node.id}
            title={stringFormat(this.lang.pack.builder.tool.addToTT, node.text)}
          />
        )}
      </>
    )
  }

  /** Selects at once: whoever calls has seen to what was unsaved. */
  private showNode(node: PackNode): void {
    this.treeWidget?.select(node)
    this.keepSelection(node.id)
    this._onItemSelect(node)
  }
}

function toNode(record: Member, name = record.name, isTop = false): Pick<PackNode, 'id' | 'text' | 'schemaData'> {
  const { resources, units, driveEntry: _, ...schemaData } = record as Member & { driveEntry?: object }
  const { objectType } = record
  // A pack in a unit has a builder of its own.
  const members = isTop || objectType === 'UNIT' ? (objectType === 'COURSE' ? units : resources) : undefined
  const spriteCssClass = `${iconOf(objectType)} ${colorOf(objectType)}`
  const node = PackTreeNodeSchema({ id: record.id, name, objectType, spriteCssClass, expanded: true })
  return Object.assign(node, { text: name ?? '', schemaData, items: members?.map((member) => toNode(member)) ?? [] })
}
