/*
 * Keeps a list and the detail of its selected row in step. A selection in the list fills the
 * detail, and changes or deletions that the detail announces go back into the list. When the user
 * returns to the page, `catchUp` reads the list again and closes a detail whose row is gone.
 */
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ClassPageView } from '../shell/ClassPageView.ts'
import type { DetailPanel } from '../shell/DetailPanel.ts'
import type { DeliveredList } from './DeliveredList.tsx'

/** The frame of the tabs of delivered work: a list beside the detail of its selected row. */
export abstract class DeliveredTab<Row extends { id: string }> extends ClassPageView {
  declare list: DeliveredList<Row>
  declare detail?: DetailPanel<Row>

  override afterRender(): void {
    super.afterRender()
    const options = { classInfo: this.context }
    const list = this.createList({ ...options, autoSelectFirstItem: this.hasRoomForDetail })
    const detail = this.createDetail(options)
    // `select` reads `this.detail`, so both must be set before the next line, which starts the tab
    // with the detail closed.
    Object.assign(this, { list, detail })
    this.select(undefined)
    // An item without an id counts as no selection.
    list.bind(list.EVENTS.LIST_SELECTION_CHANGED, ({ item }: { item: Row }) => this.select(item.id ? item : undefined))
    detail?.bind(detail.EVENTS.ITEM_UPDATED, ({ item }: { item: Row }) => list.updateItem(item))
    detail?.bind(detail.EVENTS.ITEM_DELETED, ({ itemId }: { itemId: string }) => this.remove(itemId))
    this.untilDestroyed(onPageReturn(() => this.catchUp()))
    void this.renderCenter(list)
    void this.renderRight(detail as LegacyView | undefined, true)
  }

  protected abstract createList(options: object): DeliveredList<Row>

  /** None for a user who may see only the list. */
  protected abstract createDetail(options: object): DetailPanel<Row> | undefined

  /** Work may have been scored, renamed or deleted in another window. */
  private async catchUp(): Promise<void> {
    const { list, detail, promptableStack } = this
    const { source } = list
    // While a prompt is open, the list and the row under it stay as they are.
    if (promptableStack.length > 0) return
    await source.refresh()
    // During the wait the tab may have been destroyed, the list given another source, or a new
    // read begun. Its rows then say nothing about what was deleted.
    if (this.isDestroyed || source !== list.source || source.isLoading) return
    list.toggleEmptyList(list.itemsLength() === 0)
    if (detail?.row && !list.findItemById(detail.row.id)) this.select(undefined)
  }

  private select(row: Row | undefined): void {
    this.detail?.show(row)
    // The side opens only for a row and only if this user has a detail at all.
    this.showDetail(Boolean(row && this.detail))
  }

  private remove(id: string): void {
    this.list.removeItem(id)
    // Another row may be open by now, and that one stays.
    if (this.detail?.row?.id === id) this.select(undefined)
    if (this.list.itemsLength() === 0) this.trigger(this.EVENTS.ITEM_LIST_EMPTY, { id: this.classInfo.id })
  }
}
