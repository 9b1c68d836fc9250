/*
 * Keeps the panel beside a list in step with the selected row: a subclass supplies the row's title
 * and actions, `show` puts them in place, and changes are announced as events for the list to
 * hear.
 */
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import type { ClassInfo } from './ClassInfo.ts'

/** What stands beside a list: the selected row, and what can be done with it. */
export abstract class DetailPanel<Row extends { id: string }> extends ActionPanel {
  declare classInfo: ClassInfo
  declare row?: Row

  override get EVENTS() {
    return { ...super.EVENTS, ITEM_DELETED: 'item:deleted', ITEM_UPDATED: 'item:updated' }
  }

  override get elementCls(): string {
    return `${super.elementCls} ov-class-detail`
  }

  /**
   * Called without a row it empties the panel: the title becomes undefined and the set of actions
   * has no entries.
   */
  show(row?: Row): void {
    this.row = row
    this.title = row && this.titleOf(row)
    void this.loadItemActions(row, row ? this.actionsFor(row) : {})
    this.scrollToTop()
  }

  protected abstract titleOf(row: Row): string

  protected abstract actionsFor(row: Row): ActionSet

  protected announceUpdate(item: Row): void {
    // The user may have selected another row before the update arrived, so the panel is redrawn
    // only for the same id. The event goes out either way.
    if (this.row?.id === item.id) this.show(item)
    this.trigger(this.EVENTS.ITEM_UPDATED, { item })
  }

  protected announceDeletion({ id }: Row): void {
    this.trigger(this.EVENTS.ITEM_DELETED, { itemId: id })
  }
}
