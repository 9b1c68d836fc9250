import { reaction } from 'mobx'
import type { MouseEvent, ReactNode } from 'react'
import { followNews } from '#foundation/collab/followNews.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import type { ClassFolder, Grouping, SectionRecord } from '#tenant-server/contract/classes.ts'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import type { TreeItem, TreeRequest } from '#ui-kit/legacy/lists/TreeSource.ts'
import { TreeView } from '#ui-kit/legacy/lists/TreeView.tsx'
import type { SavedGrouping } from '../groupings/GroupingPageView.ts'
import { ClassService } from '../services/ClassService.ts'
import { StudentGroupingService } from '../services/StudentGroupingService.ts'
import type { ClassInfo } from '../shell/ClassInfo.ts'
import { mayJoinClass } from '../shell/classRules.ts'
import { ClassTreeFrame } from './ClassTreeFrame.tsx'
import { copyClass, createGrouping, deleteClass, listClassActions, syncClass } from './classActions.ts'
import {
  folderId,
  NODE_TYPES,
  type NodeRecord,
  toClassNode,
  toFolderNodes,
  toGroupingNode,
  toTopNodes,
} from './nodes.ts'
import { isOnClassPage, PageSteps } from './PageSteps.ts'
import type { Place } from './steps.ts'

export type Node = TreeItem & NodeRecord

const FEW_CLASSES = 4
const LAST_CLASS = 'lastClass'

/** A fixed node's has neither details nor path. */
export interface Selection extends Partial<Pick<ClassInfo, 'classDetail' | 'path'>> {
  item: Pick<NodeRecord, 'id' | 'type' | 'text'> & Partial<ClassInfo>
}

/** The user's classes with their folders. The address keeps the selected node. */
export class ClassTreeView extends TreeView {
  declare selected?: Node
  declare googleClassroomEnabled?: boolean
  declare googleClassroomConnected?: boolean
  declare hasFailed?: boolean
  /** The node that the page has shown last. */
  declare currentNode?: Node
  declare detailReads: NewestRead
  declare steps: PageSteps

  get NODE_TYPES() {
    return NODE_TYPES
  }

  override get EVENTS() {
    return {
      ...super.EVENTS,
      DELIVER: 'class:deliver',
      STUDENT_ADD: 'student:add',
      CLASS_EDIT: 'class:edit',
      IMPORT_GOOGLE_CLASSROOM: 'class:import',
      LOAD_ENROLL_CLASS: 'class:enroll',
      /** The user has gone back or forward, and another part of the selected node's page is to be in front. */
      PART_CHANGED: 'part:changed',
    }
  }

  override init(options: object): void {
    super.init(options)
    this.detailReads = new NewestRead()
    this.steps = new PageSteps(
      (change) => this.writeAddress(change),
      // A grouping's address begins with its class and folder.
      (address) => this.findNodeById(address.split('-')[2] ?? address) !== undefined,
    )
  }

  override afterRender(): void {
    super.afterRender()
    this.untilDestroyed(
      reaction(
        // Not its class: that is let go while the session is still about to end.
        () => ClassSessionStore.sessionState.sessionToken,
        () => this.catchUp(),
      ),
    )
    this.untilDestroyed(onPageReturn(() => this.catchUp()))
    // To a teacher it only tells of the students in her classes.
    if (mayJoinClass()) this.untilDestroyed(followNews('roster', () => this.catchUp()))
    if (UserContext.isStudent()) this.untilDestroyed(followNews('session', () => this.catchUp()))
  }

  override async fetchTreeData({ data: { id } }: TreeRequest): Promise<object[]> {
    try {
      return id ? await readFolders(id) : await this.readTopLevel()
    } catch (error) {
      if (id) showRefusal(error, this.lang.class.tree.loadError)
      else this.hasFailed = true
      throw error
    }
  }

  /** The node that the address names, else the first one. A student without a class is first asked for its code. */
  override _autoSelectFirstItem(): void {
    const hasClass = (this.source.items as Node[]).some(({ classId }) => classId)
    const isNewcomer = !hasClass && mayJoinClass() && !this.readSelection()
    if (this.firstItem() && !isNewcomer) void this.showRemembered(true)
    else this.trigger(this.EVENTS.LOAD_ENROLL_CLASS)
  }

  override redrawState(): void {
    const { node, part } = this.steps.now
    if (!this.currentNode || !isOnClassPage()) return
    const isPhone = this.pageResolution === this.RESOLUTIONS.SMALL
    if (this.steps.isShown) this.keepCurrent()
    else if (isPhone && (part === 'tree' || !node)) {
      // Whatever was shown behind the tree at that time, it is the last one now.
      this.steps.replace({ node: addressOf(this.currentNode), part: 'tree' })
      this.trigger(this.EVENTS.PART_CHANGED, { part: 'tree' })
    } else if (node === addressOf(this.currentNode)) this.trigger(this.EVENTS.PART_CHANGED, { part })
    // On the way back, classes that are gone are passed over.
    else if (AppRouter.getHistoryEntry(1) && !this.findNodeById(node.split('-')[0]!)) AppRouter.back()
    else void this.showRemembered(true)
  }

  /** On a phone, instead of what the selected node shows. */
  get isInFront(): boolean {
    return this.pageResolution === this.RESOLUTIONS.SMALL && this.steps.now.part === 'tree'
  }

  /** Notes in the address which part of the page is in front. */
  keepPart(part: Place['part']): void {
    if (part === 'tree' && UserContext.isStudent()) this.openClasses()
    this.steps.goTo({ ...this.steps.now, part })
  }

  override async selectItem(itemOrId: TreeItem | string, isNew?: unknown, isForced = false): Promise<void> {
    const node = typeof itemOrId === 'string' ? this.findNodeById(itemOrId) : (itemOrId as Node)
    if (!node) return
    if (node === this.selected && !isForced) return this._onItemRecklick(node)
    if (!(await mayLeavePage())) return this.steps.undo()
    this.selected = node
    if (node.hasChildren) void this.open(node.id)
    try {
      const read = await this.detailReads.run(() => this.describe(node, isNew === true))
      if (!read || this.isDestroyed) return
      this.currentNode = node
      this.keepNode()
      if (node.classId) LegacyStorageHelper.setValue(LAST_CLASS, node.classId)
      this.trigger(this.EVENTS.TREE_SELECTION_CHANGED, read.answer)
      requestAnimationFrame(() => this.findNode(node)?.scrollIntoView({ block: 'nearest' }))
    } catch (error) {
      this.selected = this.currentNode
      showRefusal(error, this.lang.class.tree.loadError)
      if (node.classId) await this.catchUp({ leavesGone: true })
    }
  }

  override clearSelection(): void {
    this.detailReads.drop()
    super.clearSelection()
  }

  /** Opens the way to a node and selects it anew. Its class's id comes first in the id of a folder. */
  async showNode(id: string, isNew = false): Promise<void> {
    await this.open(id.split('-')[0]!)
    const node = this.findNodeById(id)
    for (const above of node ? this.findItemPath(node).slice(0, -1) : []) above.expanded = true
    if (node) await this.selectItem(node, isNew, true)
  }

  /** After a form or a task: shows the class that was saved, or else what was shown before. */
  async _onUpdateClassTree(savedClass?: SectionRecord): Promise<void> {
    if (!savedClass) return this.showRemembered()
    const { id, displayName, classCode } = savedClass
    const known = this.findNodeById(id)
    if (!known) {
      this.addClass({ id, type: NODE_TYPES.CLASS, name: displayName, classCode })
      return this.showNode(folderId(id, NODE_TYPES.ROSTER))
    }
    // Another type of list has other folders.
    Object.assign(known, { text: displayName, classCode, _loaded: false })
    return this.currentNode?.classId === id ? this.showRemembered() : this.showNode(id)
  }

  /** A new class stands first among the classes. It is shown at once where nothing else is. */
  addClass(folder: ClassFolder): void {
    const place = (this.source.items as Node[]).filter(({ classId }) => !classId).length
    const node = this.source.insert(toClassNode(folder), undefined, place)
    if (!this.currentNode) void this.selectItem(node)
  }

  async syncClass({ id }: { id: string }): Promise<void> {
    if ((await syncClass(id)) && !this.isDestroyed && this.selected?.classId === id) await this.reload()
  }

  async addGrouping(grouping: Grouping, isNew = false): Promise<void> {
    await this.open(grouping.sectionId)
    const roster = this.findNodeById(folderId(grouping.sectionId, NODE_TYPES.ROSTER))
    if (roster && !this.findNodeById(grouping.id)) this.source.insert(toGroupingNode(grouping), roster)
    await this.showNode(grouping.id, isNew)
  }

  takeSavedGrouping({ grouping: { id, name }, formerId }: SavedGrouping): void {
    const node = this.findNodeById(formerId)
    if (!node) return
    Object.assign(node, { id, text: name })
    if (node === this.currentNode) this.keepNode()
  }

  async removeGrouping(id: string): Promise<void> {
    const classId = this.findNodeById(id)?.classId
    this.removeItem(id, true)
    if (classId) await this.showNode(folderId(classId, NODE_TYPES.ROSTER))
  }

  /** Asks the page for something that takes the place of what it shows. */
  async raise(event: string, details?: object): Promise<void> {
    if (await mayLeavePage()) this.trigger(event, details)
  }

  focusCodeEntry(): void {
    this.element?.querySelector('input')?.focus()
  }

  /** What a class allows changes as students come and go, so that it is asked each time. */
  override async _nodeConfigurationSelect(node: TreeItem, event: Event | MouseEvent): Promise<void> {
    const anchor = this.findNode(node)?.querySelector('.js-configuration') ?? (event.target as Element)
    try {
      const { data: section } = await ClassService.getClassDetails(node.id)
      const dataSource = listClassActions(section)
      if (this.isDestroyed || dataSource.length === 0) return
      this.showMenu(anchor, dataSource, ({ event }) => this.act(event, section))
    } catch (error) {
      showRefusal(error, this.lang.class.tree.loadError)
    }
  }

  override _nodeTemplate(item: TreeItem): ReactNode {
    const { id, type, text, spriteCssClass, sessionActive } = item as Node
    const { menuLbl, sessionRuns } = this.lang.class.tree
    const hasMenu = type === NODE_TYPES.CLASS && (this.selected ?? this.currentNode)?.classId === id
    return (
      <>
        <span className={`ov-class-kind ${spriteCssClass}`} aria-hidden />
        <bdi className="ov-cut ov-grow" title={text}>
          {text}
        </bdi>
        {sessionActive && (
          <span className="ov-class-tree__live" role="img" title={sessionRuns} aria-label={sessionRuns} />
        )}
        {hasMenu && (
          <button
            type="button"
            className="ov-button button-tertiary p-icon-ellipsis-v js-configuration"
            data-tt="tooltip"
            title={stringFormat(menuLbl, text)}
          />
        )}
      </>
    )
  }

  override _tplContent(): ReactNode {
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: each node hears its keys itself
      <div
        className="ov-class-tree"
        onClick={this.proxy(this._onTreeClick)}
        onContextMenu={this.proxy(this._checkItemRightClick)}
        {...bind(this, { element: 'treeDOM' })}
      >
        <ClassTreeFrame view={this} />
      </div>
    )
  }

  private async act(action: string | undefined, section: SectionRecord): Promise<void> {
    if (action === 'CLASS_SYNC') await this.syncClass(section)
    else if (action === 'CLASS_DELETE') {
      if (!(await deleteClass(section))) return
      this.removeItem(section.id, true)
      await this.showRemembered()
    } else if (action === 'CLASS_DUPLICATE') {
      const copy = await copyClass(section, (name) => this.findItemsByField('text', name).length > 0)
      if (copy) await this._onUpdateClassTree(copy)
    } else if (action === 'GROUPING_ADD') {
      const grouping = (await mayLeavePage()) && (await createGrouping(section.id))
      if (grouping) await this.addGrouping(grouping, true)
    } else {
      const events: Record<string, string> = this.EVENTS
      await this.raise(events[action ?? ''] ?? '', { item: section, classDetail: section })
    }
  }

  /** A student's classes have few folders each, and their homework is in one. Of many classes, only the last used opens. */
  private openClasses(): void {
    const classes = (this.source.items as Node[]).filter(({ classId }) => classId)
    const last = LegacyStorageHelper.getValue(LAST_CLASS)
    for (const { id, _loaded } of classes)
      if (!_loaded && (classes.length <= FEW_CLASSES || id === last)) void this.open(id)
  }

  private findNodeById(id: string): Node | undefined {
    return this.findItemById(id) as Node | undefined
  }

  private async readTopLevel(): Promise<NodeRecord[]> {
    this.hasFailed = false
    const { folders, ...google } = (await ClassService.getClassTree()).data
    Object.assign(this, google)
    return toTopNodes(folders)
  }

  /**
   * Another window or a colleague may have renamed, made or deleted classes meanwhile. A deleted one that is on show only
   * goes once the user has left it, with what they may be writing there.
   */
  private async catchUp({ leavesGone = false } = {}): Promise<void> {
    if (!this.source._loaded) return
    try {
      const classes = toTopNodes((await ClassService.getClassTree()).data.folders).filter(({ classId }) => classId)
      if (this.isDestroyed) return
      const held = (this.source.items as Node[]).filter(({ classId }) => classId)
      const first = this.source.items.length - held.length
      const shown = this.selected
      const gone = held.filter(({ id }) => !classes.some((one) => one.id === id))
      for (const { id } of gone) if (leavesGone || id !== shown?.classId) this.removeItem(id, true)
      for (const [index, record] of classes.entries()) {
        const known = this.findNodeById(record.id)
        if (known) Object.assign(known, record)
        else this.source.insert(record, undefined, first + index)
      }
      if (shown && !this.findNodeById(shown.id)) await this.showRemembered()
    } catch (error) {
      ErrorLog.warn('ClassTreeView -> catchUp', error)
    }
  }

  private async open(id: string): Promise<void> {
    await this.treeWidget?.expand(this.findNodeById(id))
  }

  /** The user has gone back and forward again before the other node was there. */
  private keepCurrent(): void {
    if (!this.selected || this.selected === this.currentNode) return
    this.detailReads.drop()
    this.selected = this.currentNode
  }

  private keepNode(): void {
    if (!this.currentNode) return
    const node = addressOf(this.currentNode)
    const { now } = this.steps
    this.steps.goTo({ node, part: now.node === node && now.part === 'tree' ? 'tree' : '' })
  }

  /** As far down the remembered way as the tree still reaches. */
  private async showRemembered(isFromAddress = false): Promise<void> {
    const [top = '', folder, grouping = ''] = String(this.readSelection() ?? '').split('-')
    if (isFromAddress && top && !this.findNodeById(top)) showError(this.lang.security.errorCodes['error.access.denied'])
    if (folder) await this.open(top)
    const id = [grouping, `${top}-${folder}`, top].find((one) => this.findNodeById(one)) ?? this.firstItem()?.id
    if (!id) this.trigger(this.EVENTS.CLEAR_SELECTION)
    else if (folder) await this.showNode(id)
    else await this.selectItem(id, false, true)
  }

  /** Students enrol while the page is open, so that no details are kept from an earlier selection. */
  private async describe(node: Node, isNew: boolean): Promise<Selection> {
    const { id, type, text, classId, name = '', categoryObjectId = '' } = node
    if (!classId) return { item: { id, type, text } }
    const path = (this.findItemPath(node) as Node[]).map((step) => ({ id: step.id, text: step.text }))
    const { classCode, sessionActive, isCoTeacherClass, sessionCodes = [] } = this.findNodeById(classId) ?? node
    const item = { id, classId, type, text, name, categoryObjectId, classCode, sessionActive, isNew, isCoTeacherClass }
    const classDetail = UserContext.isStudent()
      ? { classCode, sessionActive }
      : (await ClassService.getClassDetails(classId)).data
    return { item: { ...item, sessionCodes: [...sessionCodes] }, classDetail, path }
  }
}

async function readFolders(classId: string): Promise<NodeRecord[]> {
  const [node, groupings] = await Promise.all([
    ClassService.getClassNode(classId),
    UserContext.isStudent() ? undefined : StudentGroupingService.getGroupings(classId),
  ])
  return toFolderNodes(node.data, groupings?.data ?? [])
}

function addressOf({ id, type, classId = '' }: Node): string {
  return type === NODE_TYPES.GROUPING ? `${folderId(classId, NODE_TYPES.ROSTER)}-${id}` : id
}
