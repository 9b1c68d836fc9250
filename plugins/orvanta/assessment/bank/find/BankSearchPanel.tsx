/*
 * Adds to the advanced search a button that ends the search in progress. It is enabled only while
 * searchInProgress is set, which the panel itself never does beyond the initial false.
 */
import type { ReactNode } from 'react'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ItemBankAdvancedSearchPanel, type SearchEvent } from './ItemBankAdvancedSearchPanel.tsx'

/** Searches the bank that is being edited. */
export class BankSearchPanel extends ItemBankAdvancedSearchPanel {
  declare searchInProgress: boolean

  override init(options: object): void {
    super.init({ title: this.lang.bank.builder.search.titleLbl, searchInProgress: false, ...options })
  }

  override _moreActions(): ReactNode {
    return <Button text={this.lang.bank.clearSearch} disabled={!this.searchInProgress} action={() => this.clear()} />
  }

  private clear(): void {
    // An empty query and filter come with clearSearch, so listeners can tell this from a search
    // without words.
    const search: SearchEvent = { query: '', filter: {}, clearSearch: true }
    this.trigger(this.EVENTS.START_ITEM_BANK_ADVANCED_SEARCH, search)
    this.resetFilter()
    this.close()
  }
}
