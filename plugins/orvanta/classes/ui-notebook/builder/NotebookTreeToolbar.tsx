/*
 * Draws the add button with its menu and the two move buttons, and reports what was chosen as
 * events. Each selection passes through `checkToolbarStatus`, which stores the item and sets the
 * state of the buttons; later clicks refer to that stored item. What can be added and where an
 * item stands are asked of the two functions given in the options.
 */
import type { MouseEvent, ReactNode } from 'react'
import { BuilderToolbarBase } from '#assignments/frame/BuilderToolbarBase.ts'
import type { BuilderNode } from '#assignments/frame/BuilderTree.tsx'
import { NEW_ITEM_ID } from '#drive/details/DriveItemForm.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { type MenuItem, MenuItemFilter } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { DropdownMenuView, type MenuEntry } from '#ui-kit/legacy/menus/DropdownMenuView.tsx'
import { canMove, type Place } from './notebookNodes.ts'

/**
 * `capable` decides whether the menu offers the entry for an item, and `action` is run by the
 * receiver of the event, not by this toolbar.
 */
export type AddEntry = MenuEntry & Pick<MenuItem, 'capable'> & { action: (item: BuilderNode) => unknown }

/** Adds to a notebook's tree and moves its items. It only tells what the user wants. */
export class NotebookTreeToolbar extends BuilderToolbarBase {
  declare listActions: () => AddEntry[]
  declare placeOf: (item: BuilderNode) => Place
  declare treeItem?: BuilderNode
  declare _enableAdd: boolean
  declare _disableMoveItemUp: boolean
  declare _disableMoveItemDown: boolean
  declare menu?: DropdownMenuView

  override get EVENTS() {
    return { ...super.EVENTS, ACTION_SELECTED: 'action:selected', MOVE_UP: 'item:move:up', MOVE_DOWN: 'item:move:down' }
  }

  override init(options: object): void {
    super.init({ _enableAdd: false, _disableMoveItemUp: true, _disableMoveItemDown: true, ...options })
  }

  override checkToolbarStatus(item?: BuilderNode): void {
    const place = item && this.placeOf(item)
    this.treeItem = item
    // An item that isn't stored yet has the placeholder id, and nothing can be added to it.
    this._enableAdd = Boolean(item?.id && item.id !== NEW_ITEM_ID)
    // The ends of a section don't stop a page. The first page of the second section has no sibling
    // above, as 0 - 1 is -1, but its section can go from 1 to 0, so the up button is enabled.
    this._disableMoveItemUp = !canMove(place, -1)
    this._disableMoveItemDown = !canMove(place, 1)
  }

  _onAddClick({ currentTarget }: MouseEvent): void {
    const entries = MenuItemFilter.filter(this.listActions(), this.treeItem)
    // One menu is made at the first click and kept. Its entries are set anew at each click,
    // because they depend on the selected item.
    this.menu ??= this.createMenu()
    this.menu.setDataSource(entries)
    if (entries.length > 0) void this.menu.show(currentTarget)
  }

  override destroy(): void {
    // The toolbar made the menu, so it also has to take it down; before the first click there is
    // none.
    this._destroyProperty(this.menu)
    super.destroy()
  }

  override _tplContent(): ReactNode {
    const { addBtnLbl, upBtnTT, downBtnTT } = this.lang.notebook.builder.tool
    const tell = (event: string) => () => this.trigger(event, { treeItem: this.treeItem })
    return (
      <div className="toolbar-inner">
        <div className="toolbar-section ov-grow">
          <Button
            icon="p-icon-plus"
            text={addBtnLbl}
            disabled={!this._enableAdd}
            action={this.proxy(this._onAddClick)}
          />
        </div>
        <div className="toolbar-section" data-repeats>
          <IconButton
            icon="p-icon-caret-up"
            label={upBtnTT}
            disabled={this._disableMoveItemUp}
            onClick={tell(this.EVENTS.MOVE_UP)}
          />
          <IconButton
            icon="p-icon-caret-down"
            label={downBtnTT}
            disabled={this._disableMoveItemDown}
            onClick={tell(this.EVENTS.MOVE_DOWN)}
          />
        </div>
      </div>
    )
  }

  private createMenu(): DropdownMenuView {
    const menu = new DropdownMenuView()
    // `treeItem` is read when an entry is picked, so the event names the item selected at that
    // moment.
    menu.bind(menu.EVENTS.MENU_SELECTION_CHANGED, ({ item: menuItem }: { item: AddEntry }) =>
      this.trigger(this.EVENTS.ACTION_SELECTED, { treeItem: this.treeItem, menuItem }),
    )
    return menu
  }
}
