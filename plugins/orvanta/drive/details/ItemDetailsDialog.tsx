/*
 * Shows one item's full-size preview in a modal window titled with the item's name. The window's
 * close control and a click on its overlay both end in the panel's own close().
 */
import type { ReactNode } from 'react'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { ModalWindow, ModalWindowBody } from '#ui-kit/modals/ModalWindow.tsx'
import type { ListedItem } from '../list/prepareItem.ts'
import { plain } from '../plain.ts'
import { ItemPreview } from './ItemPreview.tsx'

/** An item in a large window. */
export class ItemDetailsDialog extends PromptablePanel {
  declare item: ListedItem

  override init(options: object): void {
    super.init(options)
    // The item can be read only after super.init() has taken over the options, since nothing here
    // gives it a value.
    this.item = plain(this.item)
  }

  override isDirty(): boolean {
    return false
  }

  override _tplContent(): ReactNode {
    const close = () => this.close()
    return (
      <ModalWindow title={this.item.name} wrapperCls="ov-item-dialog" onClose={close} promiseOverlayDidClick={close}>
        <ModalWindowBody>
          <ItemPreview item={this.item} isFull />
        </ModalWindowBody>
      </ModalWindow>
    )
  }
}
