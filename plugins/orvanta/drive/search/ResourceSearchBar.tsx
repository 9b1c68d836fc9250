/*
 * Draws the bar above a list and reports what the user does there as events; it neither searches
 * nor opens folders itself. After rendering it loads the sources and, if none is chosen yet, takes
 * the first and announces it. The owner answers through `setBreadcrumb`, `showResult` and `reset`,
 * which change the state that the bar draws. Whether `result` is set decides if the lower row
 * shows the outcome of a search or the crumbs.
 */
import type { ReactNode } from 'react'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { SearchInput } from '#ui-kit/elements/SearchInput.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { folderName } from '../list/itemLabels.ts'
import type { ResourceListView } from '../list/ResourceListView.tsx'
import { type Folder, OWN_SOURCES } from '../list/toListRequest.ts'
import { plain } from '../plain.ts'
import { Crumbs } from './Crumbs.tsx'
import { loadSources, type Source } from './sources.ts'

/** Above a list: the words and the source of a search, and the way to the folder or the number of results. */
export class ResourceSearchBar extends LegacyView {
  /** The source types that are offered; none stands for all. */
  declare providerFilters?: readonly string[]
  /** The first source is announced silently: the owner chooses what is shown. */
  declare initialIgnoreProviderLoad?: boolean
  /**
   * Hides only the menu: the sources are still loaded and the first one is still announced.
   */
  declare hideProviderDropdown?: boolean
  declare _showAdvancedSearch: boolean
  /** The list whose sorting the bar shows. */
  declare list?: ResourceListView
  /**
   * Here it only marks the filter button as on; `reset` turns it off.
   */
  declare isAdvancedSearch: boolean
  /**
   * Follows the typing. A search starts only when the field is submitted.
   */
  declare searchKeyword: string
  declare providers: Source[]
  /**
   * Unset until the first load ends, unless it is given or `reset` finds one sooner. Meanwhile the
   * texts name the user's own drive.
   */
  declare provider?: Source
  declare path: Folder[]
  /** While a search is on show. Its count follows when it is known. */
  declare result?: { query: string; count?: number }
  declare inputId: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      QUERY_CHANGED: 'query:changed',
      CRUMB_NAVIGATE: 'crumb:navigate',
      SEARCH_RESET: 'search:reset',
      PROVIDER_SELECTION_CHANGED: 'provider:changed',
      PROVIDER_SELECTION_CHANGED_SILENT: 'provider:changed:silent',
      SHOW_ADVANCED_SEARCH: 'advanced.search:show',
    }
  }

  override get elementCls(): string {
    return 'ov-search-bar'
  }

  override init(options: object): void {
    super.init({ _showAdvancedSearch: true, isAdvancedSearch: false, searchKeyword: '', ...options })
    this.providers = []
    this.path = []
    this.inputId = generateHouseId()
  }

  override afterRender(): void {
    super.afterRender()
    // Not awaited, so the bar is usable while the sources load; a failed load is handled inside.
    void this.loadProviders(true)
  }

  async loadProviders(isFirst = false): Promise<void> {
    try {
      this.providers = await loadSources(plain(this.providerFilters))
    } catch (error) {
      // The list stays as it was, which on the first load means empty, and the code below then
      // falls back to the user's drive.
      showRefusal(error, this.lang.drive.errors.loadFolders)
    }
    // Later loads only refresh the menu. The first one also stops here if the bar was destroyed
    // during the wait, or if a source was set by then, which must not be overwritten.
    if (!isFirst || this.isDestroyed || this.provider) return
    // Without its sources the bar still reaches the user's own drive.
    this.provider = this.providers[0] ?? {
      id: '',
      sourceType: 'user_drive',
      text: this.lang.drive.search.orvantaDriveLbl,
    }
    // Both events carry the same data. Neither has the `userSelect` mark that `choose` sends, so
    // listeners can tell this announcement from a choice of the user.
    const { PROVIDER_SELECTION_CHANGED, PROVIDER_SELECTION_CHANGED_SILENT } = this.EVENTS
    const event = this.initialIgnoreProviderLoad ? PROVIDER_SELECTION_CHANGED_SILENT : PROVIDER_SELECTION_CHANGED
    this.trigger(event, { provider: this.provider })
  }

  /** Back to browsing, in the source of this folder. */
  reset(folder?: Folder): void {
    // The search is cleared before the folder is looked at, so a call without a folder ends the
    // search and keeps the current source.
    this.searchKeyword = ''
    this.result = undefined
    this.isAdvancedSearch = false
    // The first folder of the way stands for the source; a folder without a way is its own top.
    const top = folder?.path?.[0] ?? folder
    if (!top?.sourceType) return
    const offered = this.providers.filter(({ sourceType }) => sourceType === top.sourceType)
    // Several sources can share a type, so the id decides first. With "a" and "b" offered, a top
    // of id "b" picks "b", while an unknown id "c" picks "a".
    const known = offered.find(({ id }) => id === top.id) ?? offered[0]
    // With no source of that type on offer, the top folder itself is made into one, named like the
    // folder.
    this.provider = known ?? { ...top, id: top.id ?? '', sourceType: top.sourceType, text: folderName(top) }
  }

  setBreadcrumb(path: Folder[]): void {
    // A folder reported by `navigate` carries its whole way in `path`. Dropping it from each step
    // keeps ways from nesting inside ways.
    this.path = path.map((folder) => ({ ...plain(folder), path: undefined }))
  }

  showResult(query: string, count?: number): void {
    this.result = { query, count }
  }

  override _tplContent(): ReactNode {
    const { search } = this.lang.drive
    const { providers, provider, EVENTS } = this
    const source = provider?.text ?? search.orvantaDriveLbl
    // Only asks the owner. The bar keeps its words and result until `reset` is called.
    const clear = () => this.trigger(EVENTS.SEARCH_RESET)
    // The source menu needs at least two sources, as one leaves no choice. The filter button shows
    // while no source is set, or when its type is among `OWN_SOURCES`.
    return (
      <>
        <div className="ov-search-bar__row">
          <SearchInput
            id={this.inputId}
            wrapperCls="ov-grow"
            hideLabel
            alwaysSubmittable
            label={search.label}
            placeholder={stringFormat(search.placeholderLbl, source)}
            value={this.searchKeyword}
            onChange={(text) => this.set('searchKeyword', text)}
            onSubmit={(text) => this.trigger(EVENTS.QUERY_CHANGED, { target: this, value: text.trim(), provider })}
            clearAction={() => (this.result ? clear() : this.set('searchKeyword', ''))}
          />
          {!this.hideProviderDropdown && providers.length > 1 && (
            <DropdownButton
              buttonCls="button-secondary"
              iconCls="p-icon-folder-open"
              hasCaret
              tooltip={stringFormat(search.sourceLbl, source)}
              options={providers.map((action) => ({ key: action.id, text: action.text, action }))}
              onSelect={({ action }) => this.choose(action as Source)}
            />
          )}
          {this._showAdvancedSearch && (!provider || OWN_SOURCES.includes(provider.sourceType)) && (
            <Button
              wrapperCls={this.isAdvancedSearch ? 'ov-search-bar__filter mod-on' : 'ov-search-bar__filter'}
              icon="p-icon-filter"
              text={search.filterBtn}
              action={() => this.trigger(EVENTS.SHOW_ADVANCED_SEARCH)}
            />
          )}
        </div>
        <div className={this.result ? 'ov-search-bar__row mod-place mod-result' : 'ov-search-bar__row mod-place'}>
          {this.result ? (
            <>
              <b className="ov-cut" role="status">
                {this.resultText(this.result)}
              </b>
              <Button buttonType={3} text={search.clearBtn} action={clear} />
              <span className="ov-grow" />
            </>
          ) : (
            <Crumbs path={this.path} onNavigate={this.proxy(this.navigate)} />
          )}
          {this.list?.renderSortMenu()}
        </div>
      </>
    )
  }

  private resultText({ query, count }: { query: string; count?: number }): string {
    const { search } = this.lang.drive
    // Tests for undefined, not for a falsy value: a count of 0 is known and gets the plural text.
    if (count === undefined) return query
    // No words were given, as when only a filter narrows the search, so the text tells just the
    // number.
    if (!query) return stringFormat(count === 1 ? search.filteredSingular : search.filtered, count)
    return stringFormat(count === 1 ? search.resultsDetailsSingular : search.resultsDetails, query, count)
  }

  private choose(provider: Source): void {
    // Set before the event, so that a listener who reads the bar finds the new source.
    this.provider = provider
    this.trigger(this.EVENTS.PROVIDER_SELECTION_CHANGED, { provider, userSelect: true })
  }

  private navigate(path: Folder[]): void {
    // The way ends with the folder that was clicked: from A, B, C a click on B sends the id of B,
    // with A and B as its `path`. `reset` can later find the source from the first of them.
    this.trigger(this.EVENTS.CRUMB_NAVIGATE, { item: path.at(-1)?.id, data: { ...path.at(-1), path } })
  }
}
