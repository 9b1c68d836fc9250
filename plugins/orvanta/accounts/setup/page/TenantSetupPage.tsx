/*
 * Builds the administrators' page: the tree on the left and, in the centre, the module that
 * moduleOf picks for the selected node. Selecting a node swaps the module and loads it, while the
 * create and import events of the tree first bring up the matching list through showListOf. An
 * import runs from its form through the choice of files to an importer, and ends in
 * _onImportEnded. The field node is shared by these paths and shows a slow selection that a newer
 * one has overtaken it.
 */
import '#drive/drive.css'
import '#drive/page/drive-page.css'
import './setup.css'
import type { ReactNode } from 'react'
import { chooseFiles } from '#drive/uploads/chooseFiles.ts'
import { UploadProgressWindow } from '#drive/uploads/UploadProgressWindow.tsx'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { BodyWrapperLayout } from '#ui-kit/legacy/layouts/pageViews.tsx'
import type { TreeItem } from '#ui-kit/legacy/lists/TreeSource.ts'
import { ConfigurationBrowser } from '../entities/ConfigurationBrowser.tsx'
import { UserImporter } from '../imports/UserImporter.ts'
import { UserImportForm } from '../imports/UserImportForm.tsx'
import { JobSearchModule } from '../jobs/JobSearchModule.tsx'
import { AuthenticationProvidersModule } from '../providers/AuthenticationProvidersModule.ts'
import { MarketplaceReviewModule } from '../review/MarketplaceReviewModule.tsx'
import { RosterSearchView } from '../rosters/RosterSearchView.tsx'
import { type NodeType, SETUP_CONSTANTS, type SetupNode } from '../SETUP_CONSTANTS.ts'
import { StandardsSetupModule } from '../standards/StandardsSetupModule.tsx'
import { ConfigurationTree } from './ConfigurationTree.tsx'
import type { SetupListView } from './SetupListView.tsx'
import { listNodes, type TreeAction } from './setupNodes.ts'

const { TREE_ITEMS } = SETUP_CONSTANTS

/**
 * The page handles its modules alike and never looks into their rows, so the row type is left
 * unknown.
 */
type Module = SetupListView<unknown>

/** A parent stands for its first child. */
const FIRST_CHILDREN: Partial<Record<NodeType, NodeType>> = {
  [TREE_ITEMS.USER_MANAGEMENT]: TREE_ITEMS.STAFF,
  [TREE_ITEMS.MARKETPLACE_MANAGEMENT]: TREE_ITEMS.MARKETPLACE_PENDING_ITEMS,
}

/** The list in which each kind of new or imported item appears. */
const LISTS: Record<string, NodeType> = {
  STAFF: TREE_ITEMS.STAFF,
  STUDENT: TREE_ITEMS.STUDENT,
  ROLE: TREE_ITEMS.ROLE,
  PERFORMANCE_BAND: TREE_ITEMS.PERFORMANCE_BANDS,
  import_staff: TREE_ITEMS.STAFF,
  import_student: TREE_ITEMS.STUDENT,
  upload_marketing: TREE_ITEMS.STAFF,
}

/** Where administrators run their school: the tree, and beside it the module of the selected node. */
export default class TenantSetupPage extends BodyWrapperLayout {
  /**
   * Stays undefined when listNodes is empty, because afterRender then returns before building
   * anything.
   */
  declare configTree?: ConfigurationTree
  declare configBrowser: ConfigurationBrowser
  declare rosterModule: RosterSearchView
  declare jobModule: JobSearchModule
  declare standardsModule: StandardsSetupModule
  declare marketplaceModule: MarketplaceReviewModule
  /**
   * Made on the first visit to its node, whereas the other modules are made in afterRender.
   */
  declare authenticationModule?: AuthenticationProvidersModule
  declare uploadsWindow: UploadProgressWindow
  declare staffImporter: UserImporter
  declare studentImporter: UserImporter
  declare marketingImporter: UserImporter
  declare importForm?: UserImportForm
  /** The node whose module is shown, or on its way. */
  declare node?: SetupNode
  /** Takes away what was said of the import before, which would cover the next one's questions. */
  declare hideSummary?: () => void
  declare selections: number

  override init(options: object): void {
    super.init({ bodyWrapperCls: 'ov-body-wrapper ov-drive-page ov-setup', selections: 0, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    if (listNodes().length === 0) return
    const tree = new ConfigurationTree()
    const { TREE_SELECTION_CHANGED, ADD_ENTITY, ADD_PERFORMANCE, IMPORT_ENTITY } = tree.EVENTS
    this.configTree = tree
    tree.bind(TREE_SELECTION_CHANGED, this.proxy(this._onTreeSelectionChanged))
    for (const event of [ADD_ENTITY, ADD_PERFORMANCE]) tree.bind(event, this.proxy(this.onAddItem))
    tree.bind(IMPORT_ENTITY, this.proxy(this.onImportItem))
    void this.renderLeft(tree)

    // Must exist before the importers, since createImporter hands each one to
    // uploadsWindow.follow.
    this.uploadsWindow = new UploadProgressWindow()
    void this.uploadsWindow.create()
    this.staffImporter = this.createImporter('importStaff')
    this.studentImporter = this.createImporter('importStudents')
    this.marketingImporter = this.createImporter('uploadMarketing')

    this.marketplaceModule = new MarketplaceReviewModule()
    this.rosterModule = new RosterSearchView()
    this.jobModule = new JobSearchModule()
    // Lets the browser start an action by the same route as the menus of the tree, so both end in
    // the same events.
    const runAction = (action: TreeAction) => tree._onActionSelect(action)
    this.configBrowser = new ConfigurationBrowser({ runAction })
    this.standardsModule = new StandardsSetupModule()
  }

  async _onTreeSelectionChanged({ item }: { item: TreeItem }): Promise<void> {
    const tree = this.configTree
    if (!this.view || !tree) return
    const { id, type, name } = item as TreeItem & SetupNode
    const firstChild = FIRST_CHILDREN[type]
    // A parent has no view of its own, so the work is left to the selection of its first child. If
    // that child is not found, the module shown before stays.
    if (firstChild) {
      const child = await tree.getInnerNodeByField('type', type, firstChild)
      if (child) await tree.selectQuietly(child, true)
      return
    }
    // The counter makes the key new on each selection: id 'staff' with selections at 4 gives
    // 'staff5', and the next visit 'staff6'. A list that uses it in its listKey therefore starts
    // afresh even for the same node.
    const node = { id, type, name, key: `${id}${++this.selections}` }
    const module = this.moduleOf(node)
    for (const one of this.modules) one?.dropPanels()
    // Set before the wait, so that a later selection can overwrite it while renderCenter is still
    // busy.
    this.node = node
    await this.renderCenter(module)
    // Goes by this.node, not by the local module. If jobs are selected while the staff list is
    // still rendering, both calls leave the job module visible. Modules not yet rendered have no
    // element and are skipped.
    for (const one of this.modules) if (one?.element) one.element.hidden = one !== this.moduleOf(this.node)
    // Only the latest selection loads; an overtaken one stops here.
    if (this.node === node) module.load(node)
  }

  async onAddItem({ entityType }: { entityType: string }): Promise<void> {
    // The list must be up first, because addItem works on the node that the browser shows.
    if (await this.showListOf(entityType)) this.configBrowser.addItem()
  }

  async onImportItem({ entityType, directoryId }: { entityType: string; directoryId?: string }): Promise<void> {
    if (!(await this.showListOf(entityType))) return
    const form = new UserImportForm({ type: entityType, directoryId })
    const { IMPORT_STAFF, IMPORT_STUDENT, IMPORT_MARKETING } = form.EVENTS
    form.bind(IMPORT_STAFF, () => this.chooseFor(this.staffImporter))
    form.bind(IMPORT_STUDENT, () => this.chooseFor(this.studentImporter))
    // The date is read when the event comes, not when it is bound, so a change made in the form
    // until then counts.
    form.bind(IMPORT_MARKETING, () => this.chooseFor(this.marketingImporter, form.dateUpdateInput))
    // Kept so that _onImportEnded can close the form.
    this.importForm = form
    await this.configBrowser.prompt(form)
  }

  override destroy(): void {
    const importers = [this.staffImporter, this.studentImporter, this.marketingImporter]
    this._destroyProperty(this.configTree, this.uploadsWindow, ...importers, ...this.modules)
    super.destroy()
  }

  override _tplContent(): ReactNode {
    const { nothingTitle, nothingDescription } = this.lang.config.page
    if (listNodes().length > 0) return super._tplContent()
    return <EmptyState wrapperCls="p-icon-lock" title={nothingTitle} description={nothingDescription} />
  }

  /**
   * Read afresh on each use, so the authentication module is included once it exists; until then
   * its entry is undefined, and callers must allow for that.
   */
  private get modules(): (Module | undefined)[] {
    const { configBrowser, rosterModule, jobModule, standardsModule, marketplaceModule, authenticationModule } = this
    return [configBrowser, rosterModule, jobModule, standardsModule, marketplaceModule, authenticationModule]
  }

  /**
   * Pending and reviewed marketplace items share one module. Types without a case, such as STAFF
   * or ROLE, are shown by configBrowser, which is why showListOf can always render that one.
   */
  private moduleOf(node: SetupNode): Module {
    switch (node.type) {
      case TREE_ITEMS.ROSTERS:
        return this.rosterModule
      case TREE_ITEMS.JOB_RESULTS:
        return this.jobModule
      case TREE_ITEMS.STANDARDS:
        return this.standardsModule
      case TREE_ITEMS.MARKETPLACE_PENDING_ITEMS:
      case TREE_ITEMS.MARKETPLACE_REVIEWED_ITEMS:
        return this.marketplaceModule
      case TREE_ITEMS.AUTHENTICATION_PROVIDERS:
        this.authenticationModule ??= new AuthenticationProvidersModule({ tenantInfo: node, client: true })
        return this.authenticationModule
      default:
        return this.configBrowser
    }
  }

  /** A node's menu can be used while another node is selected. False when there is no such list. */
  private async showListOf(entityType: string): Promise<boolean> {
    const item = this.configTree?.findItemById(LISTS[entityType] ?? '')
    if (!this.view || !item) return false
    // A node already shown is not selected again, since each selection gets a new key and would
    // load the list anew.
    if (this.node?.id !== item.id) await this.configTree?.selectQuietly(item, true)
    await this.renderCenter(this.configBrowser)
    this.configBrowser.focusColumn(this.configBrowser.COLUMNS.MIDDLE!)
    return true
  }

  private createImporter(operation: string): UserImporter {
    const importer = new UserImporter(operation, (summary, hasFailed) => this._onImportEnded(summary, hasFailed))
    this.uploadsWindow.follow(importer)
    return importer
  }

  private async chooseFor(importer: UserImporter, listedAt?: number | null): Promise<void> {
    const files = await chooseFiles(importer.FILE_TYPES)
    // Before the first import has ended there is no summary to hide, hence the optional call.
    this.hideSummary?.()
    // Each importer serves the page for its whole life, so the date is written on every run. A
    // null or missing date becomes undefined, and none is left over from the run before.
    importer.listedAt = listedAt ?? undefined
    await importer.upload(files)
  }

  /** The notice takes over from the uploads window, which leads nowhere. */
  private _onImportEnded(summary: string, hasFailed: boolean): void {
    this.importForm?.close()
    this.configBrowser.refresh()
    // The window closes only when all its items have an outcome: if one of two uploads has ended,
    // it stays open for the other.
    if (this.uploadsWindow.items.every(({ outcome }) => outcome)) this.uploadsWindow.opened = false
    const showJob = () => void this.configTree?.selectItem(TREE_ITEMS.JOB_RESULTS, undefined, true)
    const action = { text: this.lang.config.uploader.showJob, onClick: showJob }
    // A failure changes only the type of the notice; the summary and the way to the job stay the
    // same.
    this.hideSummary = showNotice({ type: hasFailed ? 'warning' : 'success', text: summary, timeout: 0, action })
    // Ties the notice to the page, so that its action does not outlive the tree it selects in.
    this.untilDestroyed(this.hideSummary)
  }
}
