/*
 * Shows the list for the chosen tree node beside a panel with the selected item, and keeps the two
 * in step. Search, sorting and additions raise round, which is part of the list's key and makes it
 * start over. Edits and removals are applied to the list in its place and raise changes, which
 * concerns just the warning about alike names. The panel reports what happened through events
 * bound in init, and pages are read through EntityAdminService with the current query and sorting.
 */
import { createRef, type ReactNode, type RefObject } from 'react'
import { BY_NAME, type Sorting, SortMenu } from '#drive/list/SortMenu.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserAvatar } from '#ui-kit/elements/avatars/UserAvatar.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { MenuItemFilter } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import type { ListPage } from '#ui-kit/elements/lists/DataList.tsx'
import { SelectableListItem } from '#ui-kit/elements/lists/SelectableListItem.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ConfigSearchBar } from '../page/ConfigSearchBar.tsx'
import { RowText } from '../page/parts.tsx'
import { type RetryingList, SetupList } from '../page/SetupList.tsx'
import { SetupListView } from '../page/SetupListView.tsx'
import { listActions, type TreeAction } from '../page/setupNodes.ts'
import { NEW_ID, type SetupNode } from '../SETUP_CONSTANTS.ts'
import { ConfigurationItemPanel } from './ConfigurationItemPanel.tsx'
import { type ConfigItem, ITEM_KINDS, joinNames, titleOf } from './configItems.ts'
import { EntityAdminService } from './EntityAdminService.ts'

/** The lists of staff, students, roles and performance bands. */
export class ConfigurationBrowser extends SetupListView<ConfigItem> {
  declare searchBar: ConfigSearchBar
  declare itemPanel: ConfigurationItemPanel
  /**
   * Empty while no list is mounted, hence the optional calls on it.
   */
  declare list: RefObject<RetryingList<ConfigItem> | null>
  /** Does what an entry of the tree's menu does. */
  declare runAction: (action: TreeAction) => void
  declare query: string
  declare sorting: Sorting
  /** Grows whenever the list is to be read again. */
  declare round: number
  /** Grows with every account that is changed in its place. */
  declare changes: number
  /** What has just been made stands first, wherever it belongs. */
  declare newest?: ConfigItem

  override init(options: object): void {
    super.init({ query: '', round: 0, changes: 0, ...options })
    this.sorting = BY_NAME
    this.list = createRef()
    this.searchBar = new ConfigSearchBar({ _showAdvancedSearch: false, showDropDown: false })
    // A cleared search may come without a value and then counts as the empty query, which lists
    // everything.
    this.searchBar.bind(this.searchBar.EVENTS.QUERY_CHANGED, ({ value = '' }: { value?: string }) => {
      this.query = value
      this.refresh()
    })
    this.itemPanel = new ConfigurationItemPanel()
    const { ITEM_ADDED, ITEM_UPDATED, ITEM_DELETED } = this.itemPanel.EVENTS
    // The list isn't read again, so the reader keeps the place in it; only the alike names are,
    // since a name may have changed.
    this.itemPanel.bind(ITEM_UPDATED, ({ item }: { item: ConfigItem }) => {
      this.list.current?.updateItem(item)
      this.changes++
    })
    // The search is dropped because the new item may not match it. The refresh with the item comes
    // last: a refresh without one, as the query's handler does, would forget what is newest.
    this.itemPanel.bind(ITEM_ADDED, ({ item }: { item: ConfigItem }) => {
      this.query = ''
      this.searchBar.reset()
      this.refresh(item)
    })
    this.itemPanel.bind(ITEM_DELETED, ({ item }: { item: ConfigItem }) => {
      // The panel also sends this event when the form of a new item is given up. Such an item was
      // never in the list, and the detail panel should stay open.
      if (item.id === NEW_ID) return
      // Otherwise an item just made and then deleted would be put back on top when page 1 is next
      // read.
      this.newest = undefined
      this.list.current?.takeOut(item)
      this.changes++
      this.closeDetailPanel()
    })
  }

  /**
   * Query, newest item and selection belong to the node that is left, so they are cleared before
   * the next one is loaded.
   */
  override load(node: SetupNode): void {
    this.query = ''
    this.newest = undefined
    this.searchBar.placeholder = node.name
    this.select()
    super.load(node)
  }

  /**
   * Without an item the panel is emptied.
   */
  override select(item?: ConfigItem): void {
    this.itemPanel.loadItem(item)
  }

  /**
   * Called without an item, as after a search or a new sorting, it lets the newest one fall back
   * to its regular place.
   */
  refresh(newest?: ConfigItem): void {
    this.newest = newest
    this.round++
  }

  /** Opens the form for one more of what is listed. */
  addItem(): void {
    // A node whose type has no entry in ITEM_KINDS has no form, so nothing happens. The kind
    // supplies the types by which the form is chosen.
    const kind = this.node && ITEM_KINDS[this.node.type]
    if (kind) this.itemPanel.editItem({ ...kind, id: NEW_ID })
  }

  /**
   * One panel serves all nodes; a fresh one would lack the bindings made in init.
   */
  protected override _createDetail(): ConfigurationItemPanel {
    return this.itemPanel
  }

  protected override _listContent(node: SetupNode): ReactNode {
    const sort = (sorting: Sorting) => {
      this.sorting = sorting
      this.refresh()
    }
    // Names are compared for accounts only. The warning's key also holds changes, which the list's
    // key leaves out: an edit reads the names again without starting the list over.
    const isOfAccounts = ITEM_KINDS[node.type]?.objectType === 'USER'
    return (
      <>
        {isOfAccounts && <AlikeNames listKey={`${node.key} ${this.round} ${this.changes}`} />}
        <SetupList<ConfigItem>
          {...this.listEvents}
          ref={this.list}
          listKey={`${node.key} ${this.round}`}
          heading={(total) => stringFormat(lang.config.list.heading, node.name, total)}
          controls={<SortMenu sorting={this.sorting} onChange={sort} />}
          itemClass={ConfigurationListItem}
          empty={this.query ? undefined : this.nothingYet(node)}
          dataService={(pageNumber, pageSize) => this.readPage(node, pageNumber + 1, pageSize)}
        />
      </>
    )
  }

  /** Nobody has to find the menu for the first account. */
  private nothingYet(node: SetupNode): ReactNode {
    // The entries are those of the tree's menu, filtered for this node. An empty search result
    // doesn't get these buttons.
    const { header, description } = lang.core.empty.container
    return (
      <EmptyState title={header} description={description}>
        {MenuItemFilter.filter(listActions(), node).map((action) => (
          <Button key={action.type} icon={action.icon} text={action.text} action={() => this.runAction(action)} />
        ))}
      </EmptyState>
    )
  }

  /**
   * Here pages count from 1: the list counts from 0, and the caller adds one.
   */
  private async readPage({ type }: SetupNode, page: number, pageSize: number): Promise<ListPage<ConfigItem>> {
    // Taken before the request, so an answer is completed with the newest item that belonged to
    // its question.
    const { query, newest } = this
    const { field: sortField, dir: sortDirection } = this.sorting
    // Node types without a kind of their own are sent as they are.
    const entityType = ITEM_KINDS[type]?.apiType ?? type
    const answer = await (query
      ? EntityAdminService.searchEntities<ConfigItem>(
          entityType,
          query,
          { pageNumber: page, pageSize },
          sortField,
          sortDirection,
        )
      : EntityAdminService.getAllEntities<ConfigItem>({ entityType, page, pageSize, sortField, sortDirection }))
    // Only page 1 gets the extra item, so it can be one longer than pageSize: 20 rows become 21.
    // If the answer has no data, the new item stands alone.
    return newest && page === 1 ? { ...answer, data: [newest, ...(answer.data ?? [])] } : answer
  }
}

/** Only an administrator knows whose account is whose. */
function AlikeNames({ listKey }: { listKey: string }) {
  const { value: names = [] } = useLoaded(listKey, EntityAdminService.getAlikeNames)
  // Also the case while the names are still being loaded, so no empty warning flashes up.
  if (names.length === 0) return null
  return <p className="alert alert-warning">{stringFormat(lang.config.list.alikeNames, listNames(names))}</p>
}

class ConfigurationListItem extends SelectableListItem<{ item: ConfigItem }> {
  override renderContent(): ReactNode {
    const item: ConfigItem = this.props.item
    const { list, bands } = lang.config
    const title = titleOf(item)
    // Roles and then bands are dealt with first; what is left below is an account, with the fields
    // of one.
    if (item.objectType === 'ROLE')
      return <RowText title={title} meta={[stringFormat(list.userCount, item.userCount)]} />
    // No grade levels join to an empty string, which means that the bands hold for all grades.
    if (item.objectType !== 'USER')
      return <RowText title={title} meta={[joinNames(item.gradeLevels) || bands.allGrades]} />
    // The avatar is hidden from screen readers, as the title next to it already names the person.
    // A guest's user name isn't shown.
    return (
      <>
        <span aria-hidden>
          <UserAvatar
            id={item.id}
            firstName={item.firstName || item.userName}
            lastName={item.lastName}
            dimensionBase={40}
          />
        </span>
        <RowText
          title={title}
          meta={[item.isGuest ? lang.config.details.asGuest : item.userName, joinNames(item.userRoles)]}
        />
        {!item.userStatus && <span className="ov-tag warning">{list.inactive}</span>}
      </>
    )
  }
}
