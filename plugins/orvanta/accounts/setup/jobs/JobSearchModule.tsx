/*
 * Joins the search bar, the job list and the job detail into one module. The query and filter live
 * on the instance: search replaces both, and _listContent passes them to JobList. Simple and
 * advanced searches both end in search. Records polled by JobDetail come back through follow,
 * which refreshes the row and the selection.
 */
import { createRef, type ReactNode, type RefObject } from 'react'
import type { JobFilter, JobRecord } from '#tenant-server/contract/setup.ts'
import { ConfigSearchBar } from '../page/ConfigSearchBar.tsx'
import type { RetryingList } from '../page/SetupList.tsx'
import { SetupListView } from '../page/SetupListView.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import { AdvancedJobSearch, type JobSearch } from './AdvancedJobSearch.tsx'
import { JobDetail } from './JobDetail.tsx'
import { JobList } from './JobList.tsx'

/** Finds imports by word, status, kind, day and person, and shows how each has ended. */
export class JobSearchModule extends SetupListView<JobRecord> {
  declare searchBar: ConfigSearchBar
  declare list: RefObject<RetryingList<JobRecord> | null>
  declare query: string
  declare filter: JobFilter

  override init(options: object): void {
    super.init({ query: '', ...options })
    this.filter = {}
    this.list = createRef()
    this.searchBar = new ConfigSearchBar({ showDropDown: false })
    const { QUERY_CHANGED, SHOW_ADVANCED_SEARCH } = this.searchBar.EVENTS
    // Clearing the bar triggers this event without a value, so the default turns it into a search
    // for an empty query.
    this.searchBar.bind(QUERY_CHANGED, ({ value = '' }: { value?: string }) => this.search({ query: value }))
    this.searchBar.bind(SHOW_ADVANCED_SEARCH, this.proxy(this.showAdvancedSearch))
  }

  override load(node: SetupNode): void {
    // Drops the query and filter of the last visit before the base names the new node and resets
    // the bar.
    this.search({ query: '' })
    super.load(node)
  }

  /** A search with a filter keeps the chosen status; one by a word alone drops it. */
  search({ query, filter }: JobSearch): void {
    this.focusColumn(this.COLUMNS.MIDDLE!)
    // Only a missing filter means a search by word alone; an empty filter object still counts as
    // advanced.
    this.searchBar.isAdvancedSearch = filter !== undefined
    // The current status is written last, so a statusId inside the incoming filter has no effect.
    this.filter = filter ? { ...filter, statusId: this.filter.statusId } : {}
    this.query = query
  }

  protected override _listContent(node: SetupNode): ReactNode {
    return (
      <JobList
        {...this.listEvents}
        ref={this.list}
        jobDetail={node}
        query={this.query}
        filter={this.filter}
        onFilterDidChange={(filter) => (this.filter = filter)}
      />
    )
  }

  protected override _detailContent(job: JobRecord): ReactNode {
    // An answer may arrive after another job has been picked. The row is updated either way, but
    // the selection only if it is still the same job; otherwise a late answer would pull the user
    // back.
    const follow = (present: JobRecord) => {
      this.list.current?.updateItem(present)
      if (this.selected?.id === present.id) this.select(present)
    }
    return <JobDetail key={job.id} jobItem={job} onJobDidChange={follow} />
  }

  private showAdvancedSearch({ value }: { value: string }): void {
    const panel = new AdvancedJobSearch({ query: value, clearPreviousFilter: !this.searchBar.isAdvancedSearch })
    panel.bind(panel.EVENTS.START_ADVANCED_SEARCH, (search: JobSearch) => {
      this.search(search)
      // Assigned directly because the bar's own search would trigger QUERY_CHANGED, and that
      // search by word alone would drop the filter just set.
      this.searchBar.searchKeyword = search.query
    })
    void this.prompt(panel)
  }
}
