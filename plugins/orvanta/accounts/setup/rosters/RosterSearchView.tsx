import { createRef, type ReactNode, type RefObject } from 'react'
import type { RosterClass } from '#tenant-server/contract/setup.ts'
import { ConfigSearchBar } from '../page/ConfigSearchBar.tsx'
import type { RetryingList } from '../page/SetupList.tsx'
import { SetupListView } from '../page/SetupListView.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import { RosterDetail } from './RosterDetail.tsx'
import { RosterList } from './RosterList.tsx'

/** Finds any class of the school, and shows who is in it. */
export class RosterSearchView extends SetupListView<RosterClass> {
  declare query: string
  declare list: RefObject<RetryingList<RosterClass> | null>

  override init(options: object): void {
    super.init({ query: '', ...options })
    this.list = createRef()
    this.searchBar = new ConfigSearchBar({ _showAdvancedSearch: false, showDropDown: false })
    this.searchBar.bind(this.searchBar.EVENTS.QUERY_CHANGED, ({ value = '' }: { value?: string }) => {
      this.query = value
    })
  }

  /** The bar is emptied, so the list must not stay narrowed. */
  override load(node: SetupNode): void {
    this.query = ''
    super.load(node)
  }

  search({ query }: { query?: string }): void {
    this.focusColumn(this.COLUMNS.MIDDLE!)
    if (query) this.query = query
  }

  protected override _listContent(node: SetupNode): ReactNode {
    return <RosterList {...this.listEvents} ref={this.list} classDetail={node} query={this.query} />
  }

  protected override _detailContent(section: RosterClass): ReactNode {
    const keep = (present: RosterClass) => {
      this.list.current?.updateItem(present)
      if (this.selected?.id === present.id) this.select(present)
    }
    return <RosterDetail classData={section} onChange={keep} />
  }
}
