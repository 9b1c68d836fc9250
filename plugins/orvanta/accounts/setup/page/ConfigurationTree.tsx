/*
 * Shows the nodes of the setup as a tree and offers the actions that fit each one. The create
 * button acts for the selected node and the menu button for its own node; both open their menu
 * through showActions. The chosen action reaches _onActionSelect, which turns it into an event.
 * The tree itself creates and imports nothing; that is left to whoever binds those events.
 */
import type { MouseEvent, ReactNode } from 'react'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { MenuItemFilter } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { MailNote } from '#ui-kit/elements/states/MailNote.tsx'
import type { TreeItem } from '#ui-kit/legacy/lists/TreeSource.ts'
import { TreeView } from '#ui-kit/legacy/lists/TreeView.tsx'
import { listActions, listNodes, type TreeAction, type TreeNode } from './setupNodes.ts'

/** The parts of the setup, with the menus that create and import. */
export class ConfigurationTree extends TreeView {
  declare possibleActions: TreeAction[]
  declare showCreateBtn: boolean

  override get EVENTS() {
    return {
      ...super.EVENTS,
      ADD_ENTITY: 'entity:add',
      ADD_PERFORMANCE: 'performance:add',
      IMPORT_ENTITY: 'entity:import',
    }
  }

  override get elementCls(): string {
    return 'ov-drive-tree'
  }

  override init(options: object): void {
    // These defaults stand before the options, so a caller can replace them, the mayLeavePage
    // check included.
    const selecting = { asyncSelectionChange: true, maySelect: mayLeavePage }
    super.init({ autoSelectFirstItem: true, dataTextField: 'name', ...selecting, ...options })
    this.possibleActions = listActions()
    this.showCreateBtn = this.hasPermission('USER_MANAGE', 'ROLE_CRUD')
  }

  override async fetchTreeData(): Promise<TreeNode[]> {
    return listNodes()
  }

  /**
   * The parent is expanded first, because the search runs over the items of the expanded node.
   * Values are compared with ===, so '1' does not find 1. The result is undefined if the parent or
   * a matching child is missing.
   */
  async getInnerNodeByField(field: string, parentType: string, value: unknown): Promise<TreeItem | undefined> {
    const parent = await this.expandItem(parentType)
    return parent?.items.find((child) => child.get(field) === value)
  }

  /** Its module comes to the front again, and starts over. */
  override _onItemRecklick(item: TreeItem): void {
    void this.selectQuietly(item, true)
  }

  override _nodeConfigurationSelect(node: TreeItem, { target }: Event | MouseEvent): void {
    this.showActions(node, target as Element)
  }

  _onCreateActionClick({ currentTarget }: MouseEvent): void {
    // The button itself is the opener here, even when the click landed on its icon.
    this.showActions(this.selected, currentTarget)
  }

  _onActionSelect({ action, type: entityType, parentType }: TreeAction): void {
    const { ADD_ENTITY, ADD_PERFORMANCE, IMPORT_ENTITY } = this.EVENTS
    // CREATE_PERFORMANCE_BAND becomes ADD_PERFORMANCE and other creating actions become
    // ADD_ENTITY. An import carries the id of the selected node as directoryId, or undefined when
    // none is selected.
    if (action === 'IMPORT_ENTITY') this.trigger(IMPORT_ENTITY, { entityType, directoryId: this.selected?.id })
    else this.trigger(action === 'CREATE_PERFORMANCE_BAND' ? ADD_PERFORMANCE : ADD_ENTITY, { entityType, parentType })
  }

  override _nodeTemplate(item: TreeItem): ReactNode {
    const { icon, name } = item as TreeItem & TreeNode
    const showMenu = (event: MouseEvent) => {
      // Keeps the click from bubbling to the elements around the button, where it could count as a
      // click on the node.
      event.stopPropagation()
      this._nodeConfigurationSelect(item, event)
    }
    return (
      <>
        <span className={icon} aria-hidden />
        <span className="ov-drive-tree__name ov-cut" title={name}>
          {name}
        </span>
        {this.actionsFor(item).length > 0 && (
          <Button
            buttonType={3}
            icon="p-icon-ellipsis-v"
            wrapperCls="js-configuration"
            tooltip={stringFormat(this.lang.config.tree.menuLbl, name)}
            action={showMenu}
          />
        )}
      </>
    )
  }

  override _tplContent(): ReactNode {
    return (
      <>
        {this.showCreateBtn && (
          <div className="ov-drive-tree__buttons">
            <Button
              buttonType={1}
              icon="p-icon-plus"
              text={this.lang.config.tree.createBtn}
              disabled={this.actionsFor(this.selected).length === 0}
              action={this.proxy(this._onCreateActionClick)}
            />
          </div>
        )}
        {super._tplContent()}
        {!AppConfig.allowEmail() && <p className="alert alert-warning">{this.lang.config.tree.noMail}</p>}
        <MailNote />
      </>
    )
  }

  /**
   * The buttons and the menu share this filter, so a button is offered only where showActions has
   * something to open. The node is undefined while nothing is selected.
   */
  private actionsFor(node?: TreeItem): TreeAction[] {
    return MenuItemFilter.filter(this.possibleActions, node)
  }

  /**
   * Opens nothing when no action fits the node, so callers need not check first.
   */
  private showActions(node: TreeItem | undefined, opener: Element): void {
    const actions = this.actionsFor(node)
    if (actions.length > 0) this.showMenu(opener, actions, this.proxy(this._onActionSelect))
  }
}
