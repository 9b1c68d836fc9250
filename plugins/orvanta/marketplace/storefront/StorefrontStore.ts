/*
 * Holds the storefront's search as observable state and turns it into requests. Clicks on filters,
 * searches and submitted standards run through `choose`, which puts a new `criteria` in place; the
 * getters derive from it, and `fetchStoreData` reads it on each call. The options come from
 * `initFilters` and stay undefined until they are loaded. Standards take a second path: the
 * criteria hold their ids alone, and `updateStandardsFilterText` fetches the texts and merges them
 * into the options.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'
import type { StandardItem, StandardItemDetail } from '#foundation/records/Standard.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { FilterList, FilterLists, FilterOption } from './createFilterLists.ts'
import { FILTER_TYPE, type FilterType } from './FILTER_TYPE.ts'
import { type Criteria, type OptionId, readFilterRecord, toFilterRecord } from './filterRecord.ts'
import { StorefrontService, type StoreList } from './StorefrontService.ts'

export interface FilterGroup {
  title: string
  wrapperCls?: string
  visible: boolean
  collapsible: boolean
  controlType?: 'checkbox' | 'radio'
  selectedFilters: readonly OptionId[]
  allPossibleFilters: FilterList
}

/** What the user looks for in the storefront. The grid and the search of standards stand on the same one. */
export class StorefrontStore {
  /** What the list shows; the text in the search box counts from the next search or choice on. */
  criteria: Criteria
  searchString: string
  allFilterNames: FilterLists | undefined = undefined
  hasFailed = false
  standardsSearchIsVisible = false
  readonly isKestrionBrowser: boolean
  /**
   * Keeps standards that are no longer chosen, so choosing one again needs no request.
   */
  private standardItems: StandardItemDetail[] = []

  constructor(filter: unknown, isKestrionBrowser: boolean) {
    this.criteria = readFilterRecord(filter)
    this.searchString = this.criteria.searchString
    this.isKestrionBrowser = isKestrionBrowser
    // Tracked by reference: a new object or array has to be assigned, since a change inside the
    // old one would go unnoticed.
    const records = { criteria: observableRef, allFilterNames: observableRef, standardItems: observableRef }
    // The type argument lets a private field be named, and `autoBind` lets methods be handed over
    // as bare callbacks.
    makeAutoObservable<this, 'standardItems'>(this, records, { autoBind: true })
  }

  /**
   * Follows `criteria` and not `searchString`, so typing alone leaves it unchanged.
   */
  get filterRecord(): object | null {
    return toFilterRecord(this.criteria)
  }

  /** A presentation can hold more than the featured lessons. */
  get hasSearchCriteria(): boolean {
    return this.filterRecord !== null || this.isKestrionBrowser
  }

  /**
   * Leaves out chosen ids whose text hasn't been fetched, and keeps the order of fetching, not of
   * choosing.
   */
  get chosenStandards(): StandardItem[] {
    return this.standardItems.filter(({ id }) => this.criteria.choices.standards.includes(id))
  }

  get filterData(): FilterGroup[] {
    const { allFilterNames, criteria } = this
    if (!allFilterNames) return []
    const texts = lang.storefront.searchFilters
    // `more` is spread last, so it overrides the defaults above it.
    const group = (type: FilterType, title: string, wrapperCls: string, more?: Partial<FilterGroup>): FilterGroup => ({
      ...{ title, wrapperCls, visible: true, collapsible: true },
      selectedFilters: criteria.choices[type],
      allPossibleFilters: allFilterNames[type],
      ...more,
    })
    const canPay = AppConfig.canPurchasePaidProducts()
    // Hidden groups stay in the list with `visible: false`: prices where nothing paid can be
    // bought, and standards, which have their own search.
    return [
      group(FILTER_TYPE.SUBJECT, texts.subjectFilterTitle, 'subject-filters'),
      group(FILTER_TYPE.GRADE, texts.gradeLevelFilterTitle, 'grade-filters'),
      group(FILTER_TYPE.RESOURCE, texts.resourceTypeFilterTitle, 'resourceType-filters'),
      group(FILTER_TYPE.PRICE, texts.priceHeader, 'price-filters', { visible: canPay, collapsible: false }),
      group(FILTER_TYPE.PUBLISHER, texts.publisherTypeHeader, 'publisher-filters', { collapsible: false }),
      group(FILTER_TYPE.RATING, texts.ratingFilterTitle, 'rating-filters', { controlType: 'radio' }),
      group(FILTER_TYPE.LANGUAGE, texts.languageFilterTitle, 'language-filters'),
      group(FILTER_TYPE.STANDARDS, texts.attachStandardsTitle, '', { visible: false, collapsible: false }),
    ]
  }

  /**
   * Can be called again after a failure, as the flag is cleared first. Errors end up in
   * `hasFailed`, so the promise doesn't reject for them.
   */
  async initFilters(): Promise<void> {
    this.hasFailed = false
    try {
      const lists = await StorefrontService.initFilters(this.isKestrionBrowser)
      runInAction(() => (this.allFilterNames = lists))
      // Has to follow the assignment: without lists there is nothing to merge the standards into,
      // and fresh lists arrive with an empty one.
      await this.updateStandardsFilterText()
    } catch (error) {
      ErrorLog.warn('StorefrontStore -> initFilters', error)
      runInAction(() => (this.hasFailed = true))
    }
  }

  fetchStoreData(pageNumber: number, pageSize: number): Promise<StoreList> {
    if (!this.hasSearchCriteria) return StorefrontService.getFeaturedLessons(pageNumber, pageSize)
    const { searchString, choices } = this.criteria
    const ids = (type: FilterType) => choices[type].map(String)
    return StorefrontService.searchStorefront(
      ids('resourceTypes'),
      pageNumber,
      pageSize,
      searchString,
      ids('gradeLevels'),
      ids('subjects'),
      ids('priceTypes'),
      ids('languages'),
      ids('publisherTypes'),
      choices.ratings.map(Number),
      ids('standards'),
    )
  }

  handleSearchDidChange(text: string): void {
    this.searchString = text
  }

  handleSearchButtonClicked(text: string): void {
    this.searchString = text
    // Even an empty change takes the text of the search box into the criteria.
    this.choose({})
  }

  /**
   * Ratings replace each other: with [3] chosen, checking 4 gives [4]. Elsewhere the id is taken
   * out first, so checking it twice can't list it twice.
   */
  handleFilterDidClick({ id, filterType }: Pick<FilterOption, 'id' | 'filterType'>, isChecked: boolean): void {
    const others =
      filterType === FILTER_TYPE.RATING ? [] : this.criteria.choices[filterType].filter((one) => one !== id)
    this.choose({ [filterType]: isChecked ? [...others, id] : others })
  }

  handleFilterReset(): void {
    this.searchString = ''
    this.criteria = readFilterRecord(undefined)
  }

  toggleStandardsSearch(): void {
    this.standardsSearchIsVisible = !this.standardsSearchIsVisible
  }

  /**
   * Applies the ids and closes the search at once; the promise settles later, when the texts have
   * been asked for.
   */
  handleStandardsSearchDidSubmit(standards: readonly { id: string }[]): Promise<void> {
    this.choose({ standards: standards.map(({ id }) => id) })
    this.standardsSearchIsVisible = false
    return this.updateStandardsFilterText()
  }

  private choose(changes: Partial<Criteria['choices']>): void {
    this.criteria = { searchString: this.searchString.trim(), choices: { ...this.criteria.choices, ...changes } }
  }

  /** An address knows only the ids of standards. One whose text can't be had still filters. */
  private async updateStandardsFilterText(): Promise<void> {
    const unknown = this.criteria.choices.standards.filter((id) => !this.standardItems.some((item) => item.id === id))
    const log = (error: unknown) => void ErrorLog.warn('StorefrontStore -> standards', error)
    // A failed request is logged and yields undefined, so one missing standard doesn't reject the
    // whole batch or set `hasFailed`.
    const found = await Promise.all(unknown.map((id) => StandardsService.getStandard(String(id)).catch(log)))
    runInAction(() => {
      this.standardItems = [...this.standardItems, ...found.filter((item) => !!item)]
      const filterType = FILTER_TYPE.STANDARDS
      const data = this.standardItems.map(({ id, code, sectionName }) => ({
        id,
        title: code,
        section: sectionName,
        filterType,
      }))
      // Does nothing before the lists are loaded; `initFilters` runs this method again once they
      // are.
      this.allFilterNames &&= { ...this.allFilterNames, standards: { type: filterType, data } }
    })
  }
}
