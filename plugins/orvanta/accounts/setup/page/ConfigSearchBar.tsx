/*
 * Draws the search field with its optional source and filter buttons, and reports to its owner by
 * events instead of searching itself. Typing changes only searchKeyword; submitting goes through
 * search, which triggers QUERY_CHANGED with the trimmed text. The clear actions reset the bar and
 * trigger the same event without a value. A second row appears once the owner has set
 * resultsDetails or isAdvancedSearch.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { SearchInput } from '#ui-kit/elements/SearchInput.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'

interface SearchType {
  text: string
}

/**
 * Shared by all bars, so that each field gets its own id: setup-search-1, then setup-search-2.
 */
let nextId = 1

/** The search field over a list of the setup. */
export class ConfigSearchBar extends LegacyView {
  /**
   * Whether the filter button is there at all; isAdvancedSearch tells whether a filter is in use.
   */
  declare _showAdvancedSearch: boolean
  declare showDropDown: boolean
  declare showSearch: boolean
  /** Names what is searched. */
  declare placeholder: string
  declare searchTypes: SearchType[]
  declare searchType?: SearchType
  declare searchKeyword: string
  declare resultsDetails: string
  declare isAdvancedSearch: boolean
  declare inputId: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      QUERY_CHANGED: 'query:changed',
      SHOW_ADVANCED_SEARCH: 'advancedSearch:show',
      PROVIDER_SELECTION_CHANGED: 'provider:selectionChanged',
    }
  }

  override get elementCls(): string {
    return 'ov-search-bar'
  }

  override init(options: object): void {
    const shown = { _showAdvancedSearch: true, showDropDown: true, showSearch: true }
    super.init({ ...shown, placeholder: '', searchTypes: [], inputId: `setup-search-${nextId++}`, ...options })
    // Comes after super.init, so a keyword, details or advanced mark given in the options does not
    // survive.
    this.reset()
  }

  /**
   * Triggers no event, so an owner can empty the bar while loading a node without starting a
   * search.
   */
  reset(): void {
    this.searchKeyword = ''
    this.resultsDetails = ''
    this.isAdvancedSearch = false
  }

  /**
   * Unlike the clear buttons, this leaves isAdvancedSearch as it is.
   */
  clearSearch(): void {
    this.search('')
  }

  setResultsDetails({ query, count }: { query: string; count: number }): void {
    const { resultsDetails, resultsDetailsSingular } = this.lang.drive.search
    // A count of 1 takes the singular text; 0, 2 and above share the other.
    this.resultsDetails = stringFormat(count === 1 ? resultsDetailsSingular : resultsDetails, query, count)
  }

  override _tplContent(): ReactNode {
    const { search } = this.lang.drive
    const { EVENTS, searchTypes } = this
    // The chosen source comes before the fixed placeholder. If the result is empty, the field
    // shows the general search text.
    const place = this.searchType?.text ?? this.placeholder
    // The bar is emptied before the event, so whatever a listener then sets on it is not wiped.
    const clear = () => {
      this.reset()
      this.trigger(EVENTS.QUERY_CHANGED, { target: this })
    }
    return (
      <>
        <div className="ov-search-bar__row">
          {this.showSearch && (
            <SearchInput
              id={this.inputId}
              wrapperCls="ov-grow"
              hideLabel
              alwaysSubmittable
              label={search.label}
              placeholder={
                place ? stringFormat(search.placeholderLbl, place) : this.lang.core.searchList.searchPlaceholder
              }
              value={this.searchKeyword}
              onChange={(text) => this.set('searchKeyword', text)}
              onSubmit={(text) => this.search(text)}
              clearAction={clear}
            />
          )}
          {this.showDropDown && searchTypes.length > 1 && (
            <DropdownButton
              buttonCls="button-secondary"
              hasCaret
              tooltip={stringFormat(search.sourceLbl, place)}
              options={searchTypes.map((type) => ({ text: type.text, action: type }))}
              onSelect={({ action }) => this.chooseType(action as SearchType)}
            />
          )}
          {this._showAdvancedSearch && (
            <Button
              wrapperCls={clsx('ov-search-bar__filter', this.isAdvancedSearch && 'mod-on')}
              icon="p-icon-filter"
              text={search.filterBtn}
              action={() => this.trigger(EVENTS.SHOW_ADVANCED_SEARCH, { target: this, value: this.searchKeyword })}
            />
          )}
        </div>
        {(this.resultsDetails || this.isAdvancedSearch) && (
          <div className="ov-search-bar__row mod-place">
            <b className="ov-cut" role="status">
              {this.resultsDetails}
            </b>
            <Button buttonType={3} text={search.clearBtn} action={clear} />
          </div>
        )}
      </>
    )
  }

  private search(text: string): void {
    // ' ada ' is searched as 'ada', and the details go because they describe the previous query.
    this.searchKeyword = text.trim()
    this.resultsDetails = ''
    this.trigger(this.EVENTS.QUERY_CHANGED, { target: this, value: this.searchKeyword })
  }

  /**
   * Only records and announces the source; the current keyword is not searched again here.
   */
  private chooseType(type: SearchType): void {
    this.searchType = type
    this.trigger(this.EVENTS.PROVIDER_SELECTION_CHANGED, { type })
  }
}
