/*
 * Loads the standards that match a filter and a query page by page as the list is scrolled, and
 * keeps track of the ticks. Ticks live in `checkedItems` by id, and `toggleStandard` is where a
 * click changes them. An owner reads the outcome through `getTicked` and `getRemovedIds`, which
 * both look at loaded standards, so a page that hasn't arrived adds nothing to either.
 */
import type { ReactNode } from 'react'
import type { StandardItem, StandardsSearchFilter } from '#foundation/records/Standard.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import type { ListReply, ReadRequest, Sort } from '#ui-kit/legacy/lists/ListSource.ts'
import { PagedListView } from '#ui-kit/legacy/lists/PagedListView.tsx'
import { PAGING } from '#ui-kit/legacy/lists/paging.ts'
import { StandardRows, toStandard } from '#ui-kit/pickers/standards/StandardRows.tsx'

/** The standards that match a search; those that the caller has already begin ticked. */
export class StandardsResultList extends PagedListView {
  declare filter: StandardsSearchFilter
  declare query?: string
  declare preSelectedIds: string[]
  /** A tick beyond this many takes the oldest away. */
  declare maxSelectedItems?: number

  override get EVENTS() {
    return { ...super.EVENTS, LIST_SELECTION_DETAIL: 'list:selection:detail' }
  }

  /**
   * Defaults that the options may replace. The empty `preSelectedIds` lets `getRemovedIds` filter
   * without a check.
   */
  override init(options: object): void {
    super.init({
      pagination: { type: PAGING.SCROLL, pageSize: 10 },
      autoBind: true,
      showSelectedCheckBox: true,
      restoreSelectedItems: true,
      preSelectedIds: [],
      ...options,
    })
  }

  override _getSort(): Sort {
    return { field: 'code', dir: 'ASC' }
  }

  override async fetchListData({ data: { page, pageSize } }: ReadRequest): Promise<ListReply> {
    const paging = { pageNumber: page, pageSize }
    // An empty reply becomes an object without data, so the list gets a reply in either case.
    return (await StandardsService.getStandardsSearch(this.filter, this._getSort(), paging, this.query)) ?? {}
  }

  /** In the list's order. */
  getTicked(): StandardItem[] {
    return this.source.items.filter(({ id }) => this.checkedItems[id]).map(toStandard)
  }

  /** What the teacher has seen and no longer wants: a standard that never loaded isn't removed. */
  getRemovedIds(): string[] {
    // With `a` and `z` preselected and just `a` loaded, unticking `a` gives `['a']`; `z` isn't
    // found and is left out.
    return this.preSelectedIds.filter((id) => this.findItemById(id) && !this.checkedItems[id])
  }

  toggleStandard({ id }: StandardItem): void {
    const { checkedItems, maxSelectedItems = Infinity } = this
    // The key is deleted rather than set to false, because the limit below counts keys.
    if (checkedItems[id]) delete checkedItems[id]
    else checkedItems[id] = true
    // Ids that don't look like integers keep the order in which they were added. With a limit of 2
    // and `p`, `q`, `r` ticked in turn, `slice(0, -2)` leaves `p` to be removed. Without a limit,
    // `slice(0, -Infinity)` is empty.
    for (const oldest of Object.keys(checkedItems).slice(0, -maxSelectedItems)) delete checkedItems[oldest]
    // Told after the limit was applied, so `items` no longer holds what it took away.
    this.trigger(this.EVENTS.LIST_SELECTION_CHANGED, {
      item: this.findItemById(id),
      items: this.getTicked(),
      userSelect: true,
    })
  }

  override _constructList(): ReactNode {
    return (
      <StandardRows
        className={this.showSelectedCheckBox ? 'no-selected-state' : undefined}
        source={this.source}
        hasCheckbox={this.showSelectedCheckBox}
        tickedIds={this.getTicked().map(({ id }) => id)}
        onToggle={this.proxy(this.toggleStandard)}
        onDetailDidClick={(item) => this.trigger(this.EVENTS.LIST_SELECTION_DETAIL, { item })}
      />
    )
  }
}
