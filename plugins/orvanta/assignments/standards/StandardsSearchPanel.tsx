/*
 * Collects the search criteria and opens the results over itself. `takeCriteria` keeps the filter
 * and the query up to date, and `search` hands them to a new results panel. What is attached there
 * comes back through `attachingItems`, which announces it as this panel's own event and closes it.
 * `hasResults` lets one results panel exist at a time, until that one is disposed of.
 */
import type { ReactNode } from 'react'
import type { StandardItem, StandardsSearchFilter } from '#foundation/records/Standard.ts'
import { type StandardsCriteria, toFilter } from '#ui-kit/pickers/standards/standardsCriteria.ts'
import { LegacyStandardsTree } from './LegacyStandardsTree.tsx'
import { StandardDetailPanel } from './StandardDetailPanel.tsx'
import { StandardsCriteriaFields } from './StandardsCriteriaFields.tsx'
import { StandardsOverlay } from './StandardsOverlay.ts'

/** Asks what to search for, opens the results, and passes on what is attached there. */
export class StandardsSearchPanel extends StandardsOverlay {
  /** The standards that the caller has already. */
  declare preSelectedIds?: string[]
  /**
   * Checkboxes are shown unless this is exactly false.
   */
  declare showSelectedCheckBox?: boolean
  declare maxSelectedItems?: number
  declare target?: unknown
  declare filter: StandardsSearchFilter
  declare query: string
  declare hasResults: boolean

  override init(options: object): void {
    const { titleLbl, searchTitleLbl, cancelBtn } = this.lang.standards.filter
    const actionSet = {
      GET_STANDARDS: { actionIcon: 'search button-primary', actionText: searchTitleLbl, handler: () => this.search() },
      CANCEL: { actionIcon: 'times', actionText: cancelBtn, handler: () => this.close() },
    }
    // The filter and the query have a value from the start, so a search works before any field was
    // touched.
    super.init({ title: titleLbl, actionSet, filter: toFilter({}), query: '', hasResults: false, ...options })
  }

  search(): void {
    // The button and the Enter key both end here, so a second press while results are open does
    // nothing.
    if (!this.isRenderComplete || this.hasResults) return
    // The results get a copy of the ids, so changes to their array don't reach the caller's.
    const results = new LegacyStandardsTree({
      filter: this.filter,
      query: this.query,
      showSelectedCheckBox: this.showSelectedCheckBox !== false,
      preSelectedIds: [...(this.preSelectedIds ?? [])],
      maxSelectedItems: this.maxSelectedItems,
    })
    const { STANDARDS_ATTACHING, DISPOSE, SHOW_DETAIL } = results.EVENTS
    results.bind(STANDARDS_ATTACHING, this.proxy(this.attachingItems))
    results.bind(DISPOSE, () => this.set('hasResults', false))
    // The review is prompted by the results, so it covers them, and closing it leads back to the
    // list.
    results.bind(SHOW_DETAIL, ({ item }: { item: StandardItem }) =>
      results.prompt(new StandardDetailPanel({ target: this.target, id: item.id })),
    )
    // Set before the prompt, so that a call during it is refused as well.
    this.hasResults = true
    this.prompt(results)
  }

  override _panelContent(): ReactNode {
    return (
      <StandardsCriteriaFields onCriteriaDidChange={this.proxy(this.takeCriteria)} onSearch={() => this.search()} />
    )
  }

  /**
   * Assigns a new filter instead of changing the old one, which results opened earlier may still
   * hold.
   */
  private takeCriteria(criteria: StandardsCriteria): void {
    this.filter = toFilter(criteria)
    this.query = criteria.searchText ?? ''
  }
}
