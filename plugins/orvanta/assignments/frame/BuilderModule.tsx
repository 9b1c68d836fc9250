import clsx from 'clsx'
import type { ReactNode } from 'react'
import { textsOf } from '#drive/details/formValues.ts'
import { confirm } from '#drive/details/questions.tsx'
import { plain } from '#drive/plain.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { savedInTime } from '#foundation/routing/savedInTime.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { CollapsableModuleLayout } from '#ui-kit/legacy/layouts/CollapsableModuleLayout.tsx'
import type { TreeView } from '#ui-kit/legacy/lists/TreeView.tsx'
import type { ToolbarView } from '#ui-kit/legacy/menus/ToolbarView.ts'
import type { ConfirmOptions } from '#ui-kit/legacy/windows/ConfirmWindow.tsx'
import { askToSave } from './askToSave.ts'
import { BuilderPropertyForm } from './BuilderPropertyForm.tsx'
import type { BuilderNode, BuilderTree } from './BuilderTree.tsx'

export interface BuilderEntity {
  id?: string
  name?: string
  objectType?: string
  editAccess?: boolean
}

/** A panel says itself whether it has something to save. Its save tells of a failure, and rejects. */
export interface BuilderPanel extends LegacyView {
  _isCreatingEmptyItem?: boolean
  isDirty?(): boolean
  saveItemDetail?(): Promise<unknown>
  resetForm?(): void
}

const COLUMNS = { LEFT: 0, RIGHT: 1, COLLAPSIBLE: 2 }

/** A tree, the panel of its selected node, and a column that can be folded away; smaller screens show one at a time. */
export class BuilderModule<Entity extends BuilderEntity = BuilderEntity> extends CollapsableModuleLayout {
  declare entity?: Entity
  /** The folder of an entity that isn't stored yet. */
  declare directoryId?: string
  declare defaultSelectionItemId?: string | null
  declare selectedNode?: BuilderNode
  declare previousNode?: BuilderNode
  declare leftPanel: TreeView
  declare leftPanelToolbar?: ToolbarView
  declare rightPanel?: BuilderPanel
  declare rightPanelToolbar?: ToolbarView
  declare layoutMod?: string
  declare focusedColumn: number
  declare showCollapsible: boolean
  /** The user has gone to the tree, so that what is chosen there next leads back to it. */
  declare private isInContents?: boolean
  declare leftToolbarContainerDOM?: HTMLElement
  declare rightToolbarContainerDOM?: HTMLElement
  declare private saving?: Promise<boolean>

  override get EVENTS() {
    return { ...super.EVENTS, ENTITY_CREATED: 'entity:created' }
  }

  override get COLUMNS() {
    return COLUMNS
  }

  override get LAYOUT_MODIFIERS() {
    return { RIGHT_CONSTRAIN: 'mod-right-constraint' }
  }

  override get elementCls(): string {
    return 'ov-module-layout ov-builder-module'
  }

  get isUnsaved(): boolean {
    return Boolean(this.rightPanel?._isCreatingEmptyItem || this.rightPanel?.isDirty?.())
  }

  override init(options: object): void {
    super.init({ focusedColumn: COLUMNS.LEFT, showCollapsible: false, ...options })
  }

  override afterRender(): void {
    const tree = this._constructLeftPanel()
    this.leftPanel = tree
    tree.asyncSelectionChange = true
    tree.maySelect = () => this.mayLeave()
    tree.unbind(tree.EVENTS.TREE_SELECTION_CHANGED, this.proxy(this._onNodeSelectionChange))
    tree.bind(tree.EVENTS.TREE_SELECTION_CHANGED, this.proxy(this._onNodeSelectionChange))
    tree.bind(tree.EVENTS.TREE_SELECTION_RECLICK, () => this.focusColumn(COLUMNS.RIGHT))
    this.leftPanelToolbar = this._constructLeftPanelToolbar()
    this.rightPanelToolbar = this._constructRightPanelToolbar()
    void this.renderLeft(tree)
    void this.renderInto(this.leftToolbarContainerDOM, this.leftPanelToolbar)
    void this.renderInto(this.rightToolbarContainerDOM, this.rightPanelToolbar)
    super.afterRender()
  }

  override _constructLeftPanel(): TreeView {
    throw new Error(`${this.constructor.name} gives no tree`)
  }

  _constructLeftPanelToolbar(): ToolbarView | undefined {
    return undefined
  }

  _constructRightPanelToolbar(): ToolbarView | undefined {
    return undefined
  }

  override _constructRightPanel(node: BuilderNode, objectType?: string): BuilderPanel | undefined {
    return this._constructPropertyPanel(node, objectType)
  }

  _constructPropertyPanel(node: BuilderNode, objectType?: string): BuilderPropertyForm {
    const { items: _, schemaData, ...own } = node.toJSON()
    const item = { ...(schemaData ?? own), objectType }
    return new BuilderPropertyForm({ item, showNewHint: true, _hideCancelButton: true })
  }

  /** Stores the new entity in the folder. The answer's `id` is the one that the page's address takes. */
  async createEntity(_record: object, _parentId?: string): Promise<{ id?: string }> {
    throw new Error(`${this.constructor.name} creates nothing`)
  }

  /**
   * Stores a node's record, whose changed properties lie over the others. `changes` is what differs from the stored
   * record, as the rest may have been changed elsewhere, and its `old` texts, with which the school joins the new ones.
   */
  async updateEntity(_record: object, _changes: object): Promise<object | undefined> {
    throw new Error(`${this.constructor.name} changes nothing`)
  }

  override _load(entity: unknown = {}): void {
    this.entity = entity as Entity
    this.leftPanel.set('defaultSelectionItemId', this.defaultSelectionItemId)
    this.leftPanel.load(entity)
  }

  /** Others have changed the entity. The open panel stays unless its node has changed, and with it the place in a text. */
  follow(entity: Entity): void {
    this.entity = entity
    const tree = this.leftPanel as BuilderTree
    if (tree.follow(entity)) this.checkToolbars()
    else tree._autoSelectFirstItem()
  }

  /** Takes over what has just been stored. The open form stays, unless nothing in it is unsaved and the tree opens elsewhere. */
  async settle(entity: Entity): Promise<void> {
    this.entity = entity
    const tree = this.leftPanel as BuilderTree
    tree.follow(entity)
    this.checkToolbars()
    const next = tree.findItemById(this.defaultSelectionItemId ?? '')
    if (!next || this.isUnsaved) return
    await tree.selectQuietly(next)
    // Whoever has typed the name types on.
    this.rightContainerDOM?.querySelector<HTMLElement>('[contenteditable="true"]')?.focus()
  }

  _onNodeSelectionChange({ item }: { item: BuilderNode }): void {
    // A new member has just been stored, and its form is written on.
    if (item === this.selectedNode && this.isUnsaved) return
    this.previousNode = this.selectedNode
    this.selectedNode = item
    this.showRightPanel(this._constructRightPanel(item, item.objectType))
    this.checkToolbars()
    this.focusColumn(COLUMNS.RIGHT)
  }

  checkToolbars(): void {
    const node = this.selectedNode
    const parent = node && this.leftPanel.source.parentOf(node)
    this.leftPanelToolbar?.checkToolbarStatus(node, parent)
    this.rightPanelToolbar?.checkToolbarStatus(node, parent)
  }

  showRightPanel(panel?: BuilderPanel): void {
    if (panel === this.rightPanel) return
    this._destroyProperty(this.rightPanel)
    this.rightPanel = panel
    if (panel instanceof BuilderPropertyForm) panel.bind(panel.EVENTS.SUBMIT, () => this.save())
    void this.renderRight(panel)
    this.rightContainerDOM?.scrollTo({ top: 0, behavior: 'instant' })
  }

  /** Saves the panel that is shown, and tells whether that worked. */
  save(): Promise<boolean> {
    this.saving ??= this.saveEntityItem(this.rightPanel)
      .then(
        () => true,
        () => false,
      )
      .finally(() => (this.saving = undefined))
    return this.saving
  }

  /** Rejects, once the user has been told why, if nothing was stored. */
  async saveEntityItem(panel?: BuilderPanel): Promise<unknown> {
    return panel instanceof BuilderPropertyForm ? this.saveProperties(panel) : panel?.saveItemDetail?.()
  }

  resetEntityItemForm(): void {
    this.rightPanel?.resetForm?.()
  }

  /** For the tool, which looks like the undoing of one step: nothing brings back what it takes. */
  async askToReset(): Promise<void> {
    const { title, resetMessage: msg, yesBtn: yesText, noBtn: noText } = lang.core.confirmation
    const panel = this.rightPanel
    const question: ConfirmOptions = { title, msg, yesText, noText, defaultAction: 'no', isFinal: true }
    if (this.isUnsaved && !(await this._showConfirm(question))) return
    if (panel === this.rightPanel) this.resetEntityItemForm()
  }

  /**
   * Deals with what is unsaved, and tells whether that worked. Whoever goes on in the builder means what they wrote; who
   * leaves it, or a new item without having written anything, is asked.
   */
  async mayLeave(isExit = false): Promise<boolean> {
    if (this.saving) await savedInTime(this.saving)
    if (!this.isUnsaved) return true
    const panel = this.rightPanel
    const answer = isExit || !panel?.isDirty?.() ? await askToSave() : 'save'
    if (answer !== 'discard') return answer === 'save' && savedInTime(this.save())
    this.resetEntityItemForm()
    if (panel instanceof BuilderPropertyForm && panel._isCreatingEmptyItem) {
      panel._isCreatingEmptyItem = false
      panel.close()
    }
    return true
  }

  /** Tells whether the answer was yes. */
  _showConfirm(question: ConfirmOptions): Promise<boolean> {
    return confirm(question)
  }

  override focusColumn(column: number): void {
    this.focusedColumn = column
    if (column === COLUMNS.LEFT || !this.isInContents) return
    this.isInContents = false
    if (this.pageResolution !== this.RESOLUTIONS.LARGE) AppRouter.addStep(this.proxy(this.returnToContents))
  }

  protected showContents(): void {
    this.focusColumn(COLUMNS.LEFT)
    this.isInContents = true
  }

  /** The browser's Back does this where one column shows at a time. */
  private returnToContents(): boolean {
    const isCovered = this.view && this.focusedColumn !== COLUMNS.LEFT && this.pageResolution !== this.RESOLUTIONS.LARGE
    if (isCovered) this.showContents()
    return Boolean(isCovered)
  }

  /** Opens what the panel in view leads to. Where one column shows at a time, the browser's Back leads to that panel again. */
  protected async openFromPanel(id: string): Promise<void> {
    const origin = this.selectedNode
    const select = (node: string) => this.leftPanel.selectItem(node)?.catch(() => {}) // what is unsaved may hold the user
    await select(id)
    if (!origin || this.selectedNode?.id !== id || origin.id === id) return
    if (this.pageResolution === this.RESOLUTIONS.LARGE) return
    AppRouter.addStep(() => {
      const isOpen = this.view && this.selectedNode?.id === id && this.focusedColumn !== COLUMNS.LEFT
      if (isOpen) void select(origin.id)
      return Boolean(isOpen)
    })
  }

  toggleCollapsible(isShown: boolean): void {
    this.showCollapsible = isShown
    if (isShown || this.focusedColumn === COLUMNS.COLLAPSIBLE)
      this.focusColumn(isShown ? COLUMNS.COLLAPSIBLE : COLUMNS.RIGHT)
  }

  override _tplContent(): ReactNode {
    const column = (number: number, name: string) =>
      clsx('ov-builder-module__column', name, number === this.focusedColumn && 'mod-focused')
    return (
      <div {...bind(this, { element: 'contentContainerDOM' }, { className: 'middle-right-wrap' })}>
        <div className={clsx('ov-builder-module__columns', this.layoutMod)}>
          <div className={column(COLUMNS.LEFT, 'mod-tree')}>
            {this.area('leftToolbarContainerDOM', 'ov-builder-module__toolbar primal-left-toolbar')}
            {this.area('leftContainerDOM', 'ov-builder-module__body')}
          </div>
          <div className={column(COLUMNS.RIGHT, 'mod-panel')}>
            <div className="ov-builder-module__bar">
              <Button
                buttonType={3}
                icon="p-icon-navicon"
                wrapperCls="ov-builder-module__back"
                text={this.lang.assignment.frame.contents}
                action={() => this.showContents()}
              />
              {this.area('rightToolbarContainerDOM', 'ov-builder-module__toolbar')}
            </div>
            {this.area('rightContainerDOM', 'ov-builder-module__body')}
          </div>
          <div className={column(COLUMNS.COLLAPSIBLE, 'mod-collapsible')} hidden={!this.showCollapsible}>
            {this.area('moduleCollapsableContainerDOM', 'ov-builder-module__body')}
          </div>
        </div>
        {this.area('promptContainerDOM', 'ov-module-layout__prompts')}
      </div>
    )
  }

  /** What holds a part comes back first, as the part has its place there. */
  private updateLiving(record: { id?: string }, changes: object): Promise<object | undefined> {
    const update = () => outliveDeletion(this.entity?.id, () => this.updateEntity(record, changes))
    return record.id === this.entity?.id ? update() : outliveDeletion(record.id, update)
  }

  private async saveProperties(form: BuilderPropertyForm): Promise<unknown> {
    if (!form.validate()) {
      this.focusColumn(COLUMNS.RIGHT)
      form.element?.querySelector<HTMLElement>('[name=name]')?.focus()
      throw new Error('The form is not complete')
    }
    const { values } = form
    const stored = plain(form.item)
    const isEntity = !this.selectedNode || !this.leftPanel.source.parentOf(this.selectedNode)
    const changes = form.getFormValue(form.isNew ? form.fields : form.touchedFields)
    const record = { ...stored, ...changes }
    form.isBusy = true
    let answer: object | undefined
    try {
      if (!form.isNew) answer = await this.updateLiving(record, { ...changes, old: textsOf(stored) })
      else if (isEntity) answer = await this.createEntity(record, this.directoryId)
      else answer = await form._createItem(form.getFormValue(), stored.parentCategoryObjectId as string | undefined)
    } catch (error) {
      showRefusal(error, this.lang.drive.details.editPropsFail)
      throw error
    } finally {
      form.isBusy = false
    }
    const saved = { ...record, ...answer } as { id: string }
    const isCreated = form.isNew
    // What was typed meanwhile is still unsaved.
    form.settle(saved, values)
    Object.assign(form, { _isCreatingEmptyItem: false, _hideCancelButton: true })
    if (isEntity) this.entity = { ...this.entity!, ...saved }
    if (isEntity && isCreated) this.trigger(this.EVENTS.ENTITY_CREATED, { entity: saved })
    else this.leftPanel.updateItem(saved)
    return saved
  }
}
