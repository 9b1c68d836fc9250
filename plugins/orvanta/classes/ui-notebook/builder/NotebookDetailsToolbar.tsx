/*
 * Draws the reset and delete buttons above the form and reports clicks as events, which
 * `NotebookBuilderModule` acts on. Whoever selects an item calls `checkToolbarStatus`, which
 * remembers the item and works out whether it may be deleted. `placeOf` has to be handed in with
 * the options, because the toolbar doesn't know the tree.
 */
import type { ReactNode } from 'react'
import { BuilderToolbarBase } from '#assignments/frame/BuilderToolbarBase.ts'
import type { BuilderNode } from '#assignments/frame/BuilderTree.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { canDelete, type Place } from './notebookNodes.ts'

/** Resets the form of the selected item, or deletes the item. It only tells what the user wants. */
export class NotebookDetailsToolbar extends BuilderToolbarBase {
  declare placeOf: (item: BuilderNode) => Place
  declare item?: BuilderNode
  declare _disableDeleteBtn: boolean

  override get EVENTS() {
    return { ...super.EVENTS, DELETE: 'details:delete', RESET: 'details:reset' }
  }

  override init(options: object): void {
    super.init({ _disableDeleteBtn: true, ...options })
  }

  override checkToolbarStatus(item?: BuilderNode): void {
    this.item = item
    // Without an item, `placeOf` isn't called and `canDelete` answers false, so the button is
    // disabled.
    this._disableDeleteBtn = !canDelete(item && this.placeOf(item))
  }

  override _tplContent(): ReactNode {
    const { resetBtnTT, deleteBtnTT } = this.lang.notebook.builder.tool
    // The item is read at the click and not at the drawing, so the event carries the latest one.
    const tell = (event: string) => () => this.trigger(event, { item: this.item })
    return (
      <div className="toolbar-inner">
        <div className="toolbar-section ov-grow" />
        <div className="toolbar-section">
          <IconButton icon="p-icon-rotate-left" label={resetBtnTT} onClick={tell(this.EVENTS.RESET)} />
          <IconButton
            icon="p-icon-trash-o"
            label={deleteBtnTT}
            disabled={this._disableDeleteBtn}
            onClick={tell(this.EVENTS.DELETE)}
          />
        </div>
      </div>
    )
  }
}
