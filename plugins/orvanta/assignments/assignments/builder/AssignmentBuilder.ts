/*
 * Runs a builder whose tree of resources is added to, ordered and cleared through toolbars and
 * dragging. A subclass gives the tree, the folder and the way to store a drive item; events from
 * the tree and the toolbars lead to `add`, `remove` and `move`. Resources are held both in
 * `entity` and in `leftPanel`, so `add` and `remove` change the two together, and only once the
 * server has answered. `move` changes the tree first and puts it back on failure.
 */
import { addFromWeb } from '#drive/choosers/AddToResourcesPanel.tsx'
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import { canDownload, downloadItem } from '#drive/details/download.ts'
import { confirm } from '#drive/details/questions.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { inBold } from '#drive/notices.ts'
import { plain } from '#drive/plain.ts'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import type { Assignment, AssignmentResource } from '#tenant-server/contract/assignments.ts'
import { BuilderModule } from '../../frame/BuilderModule.tsx'
import { createCopyDialog } from '../resources.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import { RESOURCE_TYPES } from '../services/resourceTypes.ts'
import { type AssignmentNode, type AssignmentTree, NODE_TYPES } from './AssignmentTree.tsx'
import { ResourcePanel } from './ResourcePanel.ts'
import { AssignmentDetailsToolbar, AssignmentResourcesToolbar, type DetailsTools } from './toolbars.tsx'

const { USER_DRIVE, MICRO_COMMUNITY, ORVANTA_PACK, WEB_IMAGE, WEB_VIDEO, WEB_PAGE } = SOURCE_TYPES

export interface ChooserSettings {
  title?: string
  objectTypes?: readonly string[]
  /** Beside the drive. */
  providers?: string[]
  allowUpload?: boolean
}

/** What a teacher's assignment and a student's response share: a tree with resources, which are added, ordered and removed. */
export abstract class AssignmentBuilder<Entity extends Omit<Assignment, 'rubric'>> extends BuilderModule<Entity> {
  declare leftPanel: AssignmentTree
  declare selectedNode?: AssignmentNode

  /** Resources can be added, and those of the editable folder changed. */
  abstract get canEdit(): boolean
  /** The drive entry that holds the resources. */
  abstract get folderId(): string
  abstract createTree(): AssignmentTree
  abstract addDriveItem(item: ListedItem): Promise<AssignmentResource>

  override _constructLeftPanel(): AssignmentTree {
    const tree = this.createTree()
    // A function, so that the tree asks for the right to edit each time and follows a change of
    // it.
    tree.canEdit = () => this.canEdit
    tree.bind(tree.EVENTS.RESOURCE_MOVED, ({ node, index }: { node: AssignmentNode; index: number }) =>
      this.move(node, index),
    )
    return tree
  }

  override _constructLeftPanelToolbar(): AssignmentResourcesToolbar {
    const toolbar = new AssignmentResourcesToolbar({ canAdd: () => this.canEdit })
    toolbar.bind(toolbar.EVENTS.RESOURCE_CLICK, () => this._onResourceClick())
    return toolbar
  }

  override _constructRightPanelToolbar(): AssignmentDetailsToolbar {
    const toolbar = new AssignmentDetailsToolbar({ getTools: () => this.getTools() })
    const { EVENTS } = toolbar
    // The node and its index are read at the click, as both change while the toolbar stays.
    // `getTools` offers these buttons only for a node with a resource, which the non-null marks
    // rely on.
    const moveBy = (step: number) => () => this.move(this.selectedNode!, this.selectedNode!.index + step)
    toolbar.bind(EVENTS.DELETE_RESOURCE, () => this.remove(this.selectedNode!))
    toolbar.bind(EVENTS.DOWNLOAD_TO_MY_COMPUTER, () => downloadItem(this.shownItem!))
    toolbar.bind(EVENTS.DOWNLOAD_TO_MY_DRIVE, () => this._downloadToMyDrive())
    toolbar.bind(EVENTS.MOVE_UP, moveBy(-1))
    toolbar.bind(EVENTS.MOVE_DOWN, moveBy(1))
    return toolbar
  }

  /** Those of a resource. */
  getTools(): DetailsTools {
    const { selectedNode: node, shownItem: item, leftPanel: tree } = this
    // Other nodes, such as the instructions, get no tools.
    if (!node?.resource) return {}
    // `index` is compared with the editable resources alone. Of three, the first has `MOVE_UP`
    // false and `MOVE_DOWN` true, since 0 < 2; a single one has neither.
    const count = tree.editableResources.length
    return {
      DOWNLOAD_TO_MY_COMPUTER: (item && canDownload(item)) || undefined,
      DOWNLOAD_TO_MY_DRIVE: item?.rights?.copy || undefined,
      ...(tree.isEditable(node) && { DELETE_RESOURCE: true }),
      ...(tree.isEditable(node) && count > 1 && { MOVE_UP: node.index > 0, MOVE_DOWN: node.index < count - 1 }),
    }
  }

  /**
   * A caller can narrow the choice with `settings` and take the item itself with `onSelect`.
   * Without these any supported resource is offered and becomes part of the entity, which must be
   * loaded by now.
   */
  _onResourceClick(settings: ChooserSettings = {}, onSelect = this.proxy(this._onAttachmentSelect)): void {
    const {
      title = this.lang.assignment.builder.selectResourceTitle,
      objectTypes = RESOURCE_TYPES,
      allowUpload = true,
    } = settings
    const { providers = [ORVANTA_PACK, WEB_IMAGE, WEB_VIDEO, WEB_PAGE] } = settings
    const { drivePath: [root] = [], sharedCategoryId } = this.entity!
    // An entity in a shared folder chooses from that folder in place of the user's drive. Without
    // a `drivePath` it counts as not shared.
    const isShared = root?.objectType === 'MICRO_COMMUNITY'
    const dialog = new ResourceSelectDialog({
      title,
      selectable: 'single',
      contentFilters: ['CATEGORY', ...objectTypes],
      selectableFilters: objectTypes,
      useContentFilters: true,
      providerFilters: [isShared ? MICRO_COMMUNITY : USER_DRIVE, ...providers],
      providerRootFolders: isShared ? { [MICRO_COMMUNITY]: { ...root, sharedCategoryId } } : undefined,
      allowUpload,
      disableUnsupportedTypes: true,
    })
    dialog.bind(dialog.EVENTS.RESOURCE_SELECT, ({ item }: { item: ListedItem }) => onSelect(plain(item)))
    void this.prompt(dialog)
  }

  async _onAttachmentSelect(item: ListedItem): Promise<void> {
    const isOwn = item.sourceType === USER_DRIVE || item.sourceType === MICRO_COMMUNITY
    // Only drive items are looked up in the tree. One from elsewhere is stored by `copyIn` as an
    // entry of its own, so there is nothing to compare it with.
    if (isOwn && this.leftPanel.resourceExists(item))
      showError(this.lang.assignment.builder.existingResourceErrorMessage)
    else await this.add(() => (isOwn ? this.addDriveItem(item) : this.copyIn(item)))
  }

  _downloadToMyDrive(): void {
    void this.prompt(createCopyDialog(this.selectedNode!.resource!))
  }

  /** The selected resource, once its details have come. */
  protected get shownItem(): ListedItem | undefined {
    // Other panels can stand on the right, and they have no such item.
    return this.rightPanel instanceof ResourcePanel ? this.rightPanel.item : undefined
  }

  protected createResourcePanel(resource: ResourcePanel['resource'], options?: object): ResourcePanel {
    const panel = new ResourcePanel({ resource, ...options })
    // Carries a new name over to the tree, where the node may be gone by then.
    panel.bind(panel.EVENTS.ITEM_UPDATED, ({ item }: { item: ListedItem }) =>
      this.leftPanel.findItemById(resource.id)?.set('name', item.name),
    )
    return panel
  }

  /** Leads a smaller screen to where the other resources are listed. */
  protected showRest(): void {
    this.focusColumn(this.COLUMNS.LEFT)
  }

  /** Stores a resource and shows it in the tree. A failure is told. */
  protected async add(store: () => Promise<AssignmentResource>): Promise<AssignmentResource | undefined> {
    const { assessmentAddInfoMessage: text, resourceAddErrorMessage } = this.lang.assignment.builder
    try {
      const resource = await store()
      // Built from the entity as it is after the await, so a resource that was added in the
      // meantime is kept.
      this.entity = { ...this.entity!, resources: [...(this.entity!.resources ?? []), resource] }
      this.leftPanel.onResourceAdded(resource)
      if (resource.objectType === 'ASSESSMENT') showNotice({ text, timeout: 5000 })
      return resource
    } catch (error) {
      showRefusal(error, resourceAddErrorMessage)
      // Tells the caller that nothing was stored; the entity and the tree are as before.
      return undefined
    }
  }

  /** What isn't in the user's own folders comes to live in the assignment or the response. */
  private async copyIn(item: ListedItem): Promise<AssignmentResource> {
    // Web items are made into entries of the folder, others are copied there. One item goes in, so
    // the first result is the copy.
    const { id, name, objectId, objectType } = DRIVE_CONSTANTS.WEB_PROVIDERS.includes(item.sourceType)
      ? await addFromWeb(item, this.folderId)
      : (await ResourceProviderService.copyResources([item], this.folderId))[0]!
    // An entry without an `objectId` of its own goes by its `id`.
    return { id, categoryObjectId: id, name, objectId: objectId ?? id, objectType }
  }

  private async remove(node: AssignmentNode): Promise<void> {
    const {
      resourceRemoveTitle: title,
      resourceRemoveMsg,
      resourceRemoveAnswersMsg,
      resourceRemoveErrorMessage,
      tools,
    } = this.lang.assignment.builder
    // Students' answers are at stake only with questions, so only then does the question mention
    // them.
    const hint = node.resource?.hasQuestions ? `<br><br>${resourceRemoveAnswersMsg}` : ''
    const msg = stringFormat(resourceRemoveMsg, inBold(node.name ?? '')) + hint
    const noText = this.lang.elementModal.cancelLabel
    if (!(await confirm({ title, msg, yesText: tools.remove, noText, isFinal: true }))) return
    try {
      // The server comes first: if it refuses, the resource stays in the entity and in the tree.
      await AssignmentService.removeResource(node.id)
    } catch (error) {
      return showRefusal(error, resourceRemoveErrorMessage)
    }
    this.entity = { ...this.entity!, resources: this.entity!.resources?.filter(({ id }) => id !== node.id) }
    this.leftPanel.onResourceRemoved(node)
    // The removed node can't stay selected, so the instructions take its place before a smaller
    // screen goes back to the list.
    await this.leftPanel.selectItem(NODE_TYPES.TEACHER_INSTRUCTION)
    this.showRest()
  }

  private async move(node: AssignmentNode, index: number): Promise<void> {
    const tree = this.leftPanel
    // Kept because `moveTo` changes the node's index, and a refused order has to be undone.
    const before = node.index
    tree.moveTo(node, index)
    try {
      // Sends the ids of all editable resources in their new order, not only the one that moved: c
      // moved to the front of a, b, c sends c, a, b.
      await AssignmentService.orderResources(tree.editableResources.map(({ id }) => id))
    } catch (error) {
      tree.moveTo(node, before)
      showRefusal(error, this.lang.assignment.builder.orderErrorMessage)
    }
  }
}
