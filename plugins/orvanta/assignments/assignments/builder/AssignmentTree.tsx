/*
 * Shows an assignment or a response as a tree, in which the resources of one folder can be added,
 * removed and put in order. The owner names that folder and says through `canEdit` whether it may
 * change now. A drag sets `dragged` at its start and `dropPlace` while it moves. The drop only
 * fires RESOURCE_MOVED; the order in the tree changes when `moveTo` is called.
 */
import type { DragEvent, ReactNode } from 'react'
import { colorOf, iconOf } from '#drive/list/itemLabels.ts'
import type { AssignmentResource } from '#tenant-server/contract/assignments.ts'
import { enableTouchDragging } from '#ui-kit/controls/dnd/touchDragging.ts'
import type { TreeItem } from '#ui-kit/legacy/lists/TreeSource.ts'
import { type BuilderNode, BuilderTree } from '../../frame/BuilderTree.tsx'

export const NODE_TYPES = {
  TEACHER_INSTRUCTION: 'instructions',
  RUBRIC: 'rubric',
  STUDENT_RESPONSE: 'response',
  TEACHER_RESOURCE: 'resources',
  STUDENT_RESOURCE: 'attachments',
} as const

export interface AssignmentNode extends BuilderNode {
  /** It only opens and closes. */
  isFolder?: boolean
  resource?: AssignmentResource
}

export const iconOfType = (objectType: string) => `${iconOf(objectType) || 'p-icon-paperclip'} ${colorOf(objectType)}`

/** A folder of the tree, if there is something in it. */
export function toFolderNodes(id: string, name: string, resources: AssignmentResource[] = []): object[] {
  // An empty folder is left out altogether, which is why adding and removing below may have to
  // create or drop the folder itself.
  const items = resources.map(toResourceNode)
  return items.length > 0 ? [{ id, name, items, icon: iconOfType('CATEGORY'), isFolder: true, expanded: true }] : []
}

function toResourceNode(resource: AssignmentResource) {
  const { id, name, objectType } = resource
  return { id, name, objectType, icon: iconOfType(objectType), resource }
}

/** The parts of an assignment or a response. Its owner gives `_toNodes`, and names the folder that can be changed. */
export class AssignmentTree extends BuilderTree {
  declare editableFolder: { id: string; name: string }
  /**
   * A function, as the answer can change while the tree is shown.
   */
  declare canEdit: () => boolean
  declare private dragged?: TreeItem
  declare private dropPlace?: { node: TreeItem; isAfter: boolean }

  override get EVENTS() {
    return { ...super.EVENTS, RESOURCE_MOVED: 'resource:moved' }
  }

  override afterRender(): void {
    super.afterRender()
    this.untilDestroyed(enableTouchDragging())
  }

  get editableResources(): AssignmentNode[] {
    // The folder is missing while it has no resources, hence the empty list.
    return this.findItemById(this.editableFolder.id)?.items ?? []
  }

  isEditable(node?: TreeItem): boolean {
    return Boolean(node && this.canEdit() && this.source.parentOf(node)?.id === this.editableFolder.id)
  }

  resourceExists({ objectId }: { objectId?: string }): boolean {
    // Looks only in the folder that can be changed; the same item in another folder doesn't count.
    return this.editableResources.some(({ resource }) => resource?.objectId === objectId)
  }

  onResourceAdded(resource: AssignmentResource): void {
    const { id, name } = this.editableFolder
    const folder = this.findItemById(id)
    // The first resource brings its folder along, which goes below the first item of the tree.
    if (folder) this.addItem(toResourceNode(resource), folder)
    else this.addItem(toFolderNodes(id, name, [resource])[0]!, this.firstItem())
  }

  onResourceRemoved(node: TreeItem): void {
    // Counted before the removal: with the last resource its folder goes too.
    this.removeItem(this.editableResources.length > 1 ? node : this.editableFolder.id)
  }

  moveTo(node: TreeItem, index: number): void {
    this.source.insert(node, this.source.parentOf(node), index)
  }

  override selectItem(itemOrId: TreeItem | string, extra?: unknown, isForced?: boolean) {
    const node: AssignmentNode | undefined = typeof itemOrId === 'string' ? this.findItemById(itemOrId) : itemOrId
    if (!node?.isFolder) return super.selectItem(itemOrId, extra, isForced)
    // The first item stays open, as everything else lies in it. Other folders open or close, and
    // the selection stays where it was.
    if (node !== this.firstItem()) this.treeWidget?.toggle(node)
    return undefined
  }

  override _nodeTemplate(node: AssignmentNode): ReactNode {
    const drop = this.dropPlace?.node === node ? (this.dropPlace.isAfter ? 'after' : 'before') : undefined
    return (
      // The role lets Chromium name the node by what can be dragged.
      <span role="none" className="ov-assignment-node" draggable={this.isEditable(node)} data-drop={drop}>
        {super._nodeTemplate(node)}
      </span>
    )
  }

  override _tplContent(): ReactNode {
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: the toolbar's buttons move without dragging
      <div
        onDragStart={this.proxy(this.handleDragStart)}
        onDragOver={this.proxy(this.handleDragOver)}
        onDrop={this.proxy(this.handleDrop)}
        onDragEnd={() => Object.assign(this, { dragged: undefined, dropPlace: undefined })}
      >
        {super._tplContent()}
      </div>
    )
  }

  /** Smaller screens scroll by the same gesture, and have the move buttons. */
  private handleDragStart(event: DragEvent): void {
    const node = this.findItem(event.target as Element)
    // Only an editable node on a large screen starts a move. Any other drag is stopped before the
    // browser begins its own.
    if (this.isEditable(node) && this.pageResolution === this.RESOLUTIONS.LARGE) this.dragged = node
    else event.preventDefault()
  }

  private handleDragOver(event: DragEvent): void {
    const node = this.findItem(event.target as Element)
    // Without a drag from this tree, or over a node that can't be changed, there is no box, and
    // the last drop place is cleared.
    const box = this.dragged && this.isEditable(node) ? this.findNode(node)?.getBoundingClientRect() : undefined
    // The middle of the node decides: with top 100 and height 40, a pointer at 125 means after,
    // and one at 120 before.
    this.dropPlace = box && { node: node!, isAfter: event.clientY > box.top + box.height / 2 }
    // Browsers allow a drop only where this event has been cancelled.
    if (box) event.preventDefault()
  }

  private handleDrop(event: DragEvent): void {
    const { dragged: node, dropPlace } = this
    if (!node || !dropPlace) return
    event.preventDefault()
    // The gap is counted with the dragged node still in its place. Moving node 1 behind node 3
    // gives gap 4, and index 3 once the node is taken out. Moving node 3 before node 1 gives 1 for
    // both. Node 1 dropped behind itself gives gap 2 and index 1, so nothing is fired.
    const gap = dropPlace.node.index + Number(dropPlace.isAfter)
    const index = gap > node.index ? gap - 1 : gap
    if (index !== node.index) this.trigger(this.EVENTS.RESOURCE_MOVED, { node, index })
  }
}
