/*
 * Joins a search bar and a resource list into one dialog in which the user walks through folders,
 * searches and confirms a choice. Navigation runs through `showPath`, which stores the path,
 * resets the bar, loads the list and withdraws the present choice. Selections run through `offer`,
 * which judges them and refreshes the actions. Confirming waits for the list, completes the items
 * and triggers `RESOURCE_SELECT`. `init` has to set the path and the action set before
 * `afterRender` builds the list and the bar, on which the navigation methods rely.
 */
import type { KeyboardEvent, ReactNode } from 'react'
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { takeFocus } from '#ui-kit/focus/takeFocus.ts'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ObservableRecord } from '#ui-kit/legacy/core/ObservableRecord.ts'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { folderName } from '../list/itemLabels.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { ResourceListView, type Row } from '../list/ResourceListView.tsx'
import { type Folder, inSource, type ListSettings } from '../list/toListRequest.ts'
import { plain } from '../plain.ts'
import { ResourceSearchBar } from '../search/ResourceSearchBar.tsx'
import type { Source } from '../search/sources.ts'
import { isBuiltInFolder } from '../services/browse.ts'
import { flattenTypes } from '../services/componentTypes.ts'
import type { DriveFilter, RawResource } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { choices } from '../uploads/arrivals.ts'
import { upload } from '../uploads/upload.ts'

type Types = readonly string[]

/** The settings that go to the dialog's list as they are. */
const LIST_SETTINGS =
  'autoSelectFirstItem excludeExternal contentFilters defaultContentFilters useContentFilters selectableFilters ' +
  'disableUnsupportedTypes itemFilters includeLBA includeNonLbaLesson browserPanelContext selectable dragDrop ' +
  'hideFolderInfo showSelectedCheckBox'

/**
 * What the list announces when its selection changes. An `item` without an id stands for an empty
 * selection, and `userSelect` tells a press by the user from a selection made by code.
 */
interface Selection {
  item: ListedItem
  items: ListedItem[]
  userSelect?: boolean
}

/** Browses and searches the drive for something to choose. Owners hear `RESOURCE_SELECT` and `DISPOSE`. */
export class ResourceBrowseDialog extends ActionPanel implements ListSettings {
  declare originalTitle?: string
  declare uploadBtnTxt: string
  /** "multiple" gives a list as `item`; otherwise one is chosen. */
  declare selectable?: string
  /**
   * Besides going to the list, these types cap what an advanced search may ask for.
   */
  declare contentFilters?: Types
  /** The object types that can be chosen; none stands for all. */
  declare selectableFilters?: Types
  /**
   * When unset, the drive's standard folder types apply. An empty list isn't replaced by them,
   * unlike `selectableFilters`, where empty lets all types through.
   */
  declare accessibleFolderTypes?: Types
  /** The source types that are offered, and for each the folder in which it begins. */
  declare providerFilters?: Types
  declare providerRootFolders?: Record<string, Folder>
  /** Only what the list marks as a folder opens. */
  declare isResourceOnlySelection?: boolean
  declare itemFilterProperty?: string
  declare allowUpload?: boolean
  declare hideProviderDropdown?: boolean
  declare _showAdvancedSearch: boolean
  /** False: the dialog stays after a choice. */
  declare autoCloseOnSelect?: boolean
  /** The owner's own rule of what can be chosen. */
  declare _canSelect?: (item: ListedItem) => boolean
  declare actionSet: ActionSet
  /**
   * Written by `offer` alone after `init`. Read it through `canChoose`, which also heeds the
   * item's own `disabledFlag`.
   */
  declare canSelect: boolean
  declare item?: ListedItem
  declare folderName: string
  /**
   * Runs from the root of a source down to the folder on show. The first entry supplies the source
   * for loading and uploading, and the last one is also kept as `currentDirectory`; `showPath`
   * sets both together.
   */
  declare path: Folder[]
  declare currentDirectory?: Folder
  declare resourceList: ResourceListView
  declare resourceSearch: ResourceSearchBar
  /** A panel over the dialog, such as the advanced search. */
  declare detailPanel?: LegacyView
  /**
   * True while a confirmed choice is being completed, so that a second press can't announce it
   * twice.
   */
  declare isChoosing?: boolean
  declare searchDOM?: HTMLElement
  declare listDOM?: HTMLElement
  declare overlayDOM?: HTMLElement

  override get EVENTS() {
    return { ...super.EVENTS, RESOURCE_SELECT: 'resource:select' }
  }

  override get elementCls(): string {
    return 'panel-container ov-resource-dialog'
  }

  override init(options: { actionSet?: ActionSet } = {}): void {
    const { details, search } = this.lang.drive
    const defaults = { title: details.select.title, uploadBtnTxt: search.uploadNewResource, _showAdvancedSearch: false }
    // Options that are undefined are dropped, or they would overwrite the defaults: `{ title:
    // undefined }` still gives the standard title.
    const given = Object.entries(options).filter(([, value]) => value !== undefined)
    super.init({ ...defaults, canSelect: false, folderName: '', ...Object.fromEntries(given) })
    this.originalTitle = this.title
    this.path = []
    // A subclass may have its own table, as a member or as an option.
    this.actionSet = options.actionSet ?? this.actionSet ?? this.createActionSet()
  }

  createActionSet(): ActionSet {
    const { actions, form } = this.lang.drive.details
    return {
      SELECT: {
        actionText: actions.select,
        actionIcon: 'button-primary',
        visibility: 'enabled',
        // Read through the dialog at the time of asking, because the table is built once while the
        // selection keeps changing.
        capable: () => this.canChoose,
        handler: () => this._onResourceSelected(),
      },
      CANCEL: { actionText: form.cancelBtn, handler: () => this.close() },
    }
  }

  get canChoose(): boolean {
    return this.canSelect && !this.item?.disabledFlag
  }

  override afterRender(): void {
    // The list comes first because the search bar is constructed with it. Both are stored before
    // their events are bound, since the handlers reach them through the fields.
    const list = this.createList()
    const search = new ResourceSearchBar({
      list,
      providerFilters: this.providerFilters,
      hideProviderDropdown: this.hideProviderDropdown,
      _showAdvancedSearch: this._showAdvancedSearch,
    })
    this.resourceList = list
    this.resourceSearch = search
    search.bind(search.EVENTS.QUERY_CHANGED, this.proxy(this._onQueryChanged))
    search.bind(search.EVENTS.PROVIDER_SELECTION_CHANGED, this.proxy(this._onProviderChanged))
    // A crumb without a path gives an empty one, which `showPath` ignores, so the present folder
    // stays.
    search.bind(search.EVENTS.CRUMB_NAVIGATE, ({ data }: { data: Folder }) => this.showPath(data.path ?? []))
    search.bind(search.EVENTS.SEARCH_RESET, () => this.showPath(this.path))
    search.bind(search.EVENTS.SHOW_ADVANCED_SEARCH, () => this.showAdvancedSearch())
    list.bind(list.EVENTS.CLEAR_SEARCH, () => this.showPath(this.path))
    list.bind(list.EVENTS.SEARCH_COMPLETE, ({ query, count }: { query: string; count: number }) =>
      search.showResult(query, count),
    )
    // Withdraws the choice while an item loads, so that the select action can't confirm the item
    // chosen before it.
    list.bind(list.EVENTS.ITEM_LOADING, () => this.offer())
    list.bind(list.EVENTS.LIST_SELECTION_CHANGED, this.proxy(this._onItemSelected))
    list.bind(list.EVENTS.LIST_ITEM_DRAG_START, ({ item }: { item: Row }) => this.prepareDragged(item))
    // The search bar renders after the list has finished, so its first events find a rendered
    // list.
    void list.render(this.listDOM).then(() => search.render(this.searchDOM))
    this.untilDestroyed(takeFocus(this.element!.querySelector<HTMLElement>('.ov-drive-panel')!))
    super.afterRender()
  }

  override async renderFormAction(): Promise<void> {
    await super.renderFormAction()
    // Catches up on an `offer` that came before the action bar existed. The dialog may have been
    // destroyed while the base class was rendering.
    if (!this.isDestroyed) await this.loadItemActions(this.item, this.actionSet)
  }

  /** An action that the item isn't capable of stays in its place, disabled. */
  override loadItemActions(item: unknown, actionSet: object, grouping?: string[]): Promise<void> {
    // Without an action bar there is nothing to fill. The choice isn't lost, since
    // `renderFormAction` loads the actions again from `item`.
    if (!this.formAction?.element) return Promise.resolve()
    const actions = Object.entries(actionSet as ActionSet).map(([id, { capable, ...action }]) => [
      id,
      { enabled: capable && ((shown: never) => capable(shown)), ...action },
    ])
    return this.formAction.populateActions(item ?? {}, Object.fromEntries(actions), grouping).then(() => {})
  }

  /** For subclasses: each listed item passes here. */
  _processResourceNode(node: ListedItem): ListedItem {
    return node
  }

  _onItemSelected({ item, items, userSelect }: Selection): void {
    // A single folder pressed by the user opens; a selection of several, or one made by code, is
    // just offered.
    if (userSelect && items.length === 1 && this.opens(item)) {
      // `showPath` ends by withdrawing the choice, so the folder has to be offered after it. It
      // counts as a candidate when `selectableFilters` names types; without them, opening a folder
      // is plain navigation.
      this.showPath([...this.path, item])
      // A folder that was just opened can be the choice itself.
      this.offer(item, [item], flattenTypes(this.selectableFilters).length > 0)
    } else if (item.id) this.offer(item, items)
    else if (this.item?.id !== this.currentDirectory?.id) this.offer()
  }

  _onQueryChanged({ value }: { value: string; target?: unknown }, filter?: DriveFilter): void {
    // Empty text without a filter ends the search and returns to the folder. Empty text with a
    // filter is still a search, as the advanced search may send just types.
    if (!value && !filter) {
      this.showPath(this.path)
      return
    }
    this.offer()
    this.resourceSearch.showResult(value)
    // A filter that names its own source is searched there; otherwise the source picked in the
    // search bar counts.
    this.resourceList.search(value, filter?.drive?.sourceType ? filter.drive : this.resourceSearch.provider, filter)
  }

  _onProviderChanged({ provider }: { provider: Source }): void {
    // Read before `showPath` resets the search bar, so that a running search can be repeated in
    // the new source.
    const { searchKeyword } = this.resourceSearch
    const root = plain(this.providerRootFolders?.[provider.sourceType])
    this.resourceList.provider = provider
    // The spreads go from general to specific: the source itself, then the configured root folder
    // over it. Clearing `text` first keeps the source's label from naming that folder when it
    // brings no text of its own.
    this.showPath([{ ...provider, objectType: 'CATEGORY', ...(root && { text: undefined, ...root }) }])
    // Has to be set before the query is repeated, because `_onQueryChanged` falls back on this
    // provider.
    this.resourceSearch.provider = provider
    if (!searchKeyword) return
    this.resourceSearch.searchKeyword = searchKeyword
    this._onQueryChanged({ value: searchKeyword })
  }

  /** Shows a folder of the present source, below the folders that lead to it. */
  loadDirectory(folder: Folder): void {
    // A folder already on the path cuts it there instead of appearing twice. With the path A, B,
    // C, loading B gives A, B, while loading D, which isn't found, gives A, B, C, D.
    const place = this.path.findIndex(({ id }) => id === folder.id)
    this.showPath([...(place < 0 ? this.path : this.path.slice(0, place)), plain(folder)])
  }

  getSelectedIds(): string[] {
    return this.resourceList.getAllSelected().map(({ id }) => id)
  }

  /** Hands the choice to the owner, once its details are there. */
  async _onResourceSelected(): Promise<void> {
    if (this.isChoosing) return
    this.isChoosing = true
    try {
      // The list may still be announcing the latest selection. Judging before that is done would
      // test `canChoose` against the previous one.
      await this.resourceList.announcing
      if (!this.canChoose || this.isDestroyed) return
      const selected = this.resourceList.getAllSelected() as Row[]
      // An opened folder can be the choice without being a selected row, so `item` steps in when
      // the list has no selection.
      const items = await Promise.all(
        (selected.length || !this.item ? selected : [this.item]).map((item) => this.complete(item)),
      )
      // Comes after the completion of the whole choice: if one item fails, `Promise.all` rejects,
      // nothing is announced and the dialog stays open with a refusal.
      choices.publish()
      this.announce(this.selectable === 'multiple' ? items : items.at(-1))
    } catch (error) {
      showRefusal(error, this.lang.drive.details.addtomyresources.importError)
    } finally {
      // Released after a failure too, so that the user can try again.
      this.isChoosing = false
    }
  }

  announce(item?: Row | Row[], more?: object): void {
    // `more` is spread last, so a caller can add fields to the event or replace `item`.
    this.trigger(this.EVENTS.RESOURCE_SELECT, { item, ...more })
    if (this.autoCloseOnSelect !== false) this.close()
  }

  /** Shows or hides the dialog. */
  toggle(isShown = Boolean(this.element?.hidden)): void {
    // Without an argument the state flips: a hidden element makes `isShown` true. Before rendering
    // there is no element, and nothing happens.
    if (this.element) this.element.hidden = !isShown
  }

  closeDetailPanel(): void {
    this.detailPanel?.destroy()
    this.detailPanel = undefined
  }

  /** A click beside a prompted dialog. */
  onBlur(): void {
    // One click or Escape takes away one layer: first the panel on top, and the dialog itself the
    // next time.
    if (this.detailPanel) this.closeDetailPanel()
    else this.close()
  }

  get allowContainers(): string {
    return '.ov-popover-menu, .react-aria-Popover, .uploads-window'
  }

  override destroy(): void {
    // These are views of their own, so they go along with the dialog, before the base class is
    // torn down.
    this._destroyProperty(this.resourceList, this.resourceSearch, this.detailPanel)
    super.destroy()
  }

  override _tplContent(): ReactNode {
    // While a panel lies on top, the main section is inert, which keeps focus and clicks out of
    // it.
    const isCovered = Boolean(this.detailPanel)
    // A subclass's replacement merely hides the list's element. It has to stay in place because
    // the list was rendered into it once, in `afterRender`.
    const otherList = this._inPlaceOfList()
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: hears Escape from all that is inside
      <div className="ov-resource-dialog__frame" onKeyDown={this.proxy(this.handleKey)}>
        <section className="ov-drive-panel" aria-label={this.title} tabIndex={-1} inert={isCovered}>
          <h2 className="ov-drive-panel__title ov-cut">{this.title}</h2>
          <div {...bind(this, { element: 'searchDOM' }, { className: 'ov-resource-dialog__search' })} />
          <div
            {...bind(this, { element: 'listDOM' }, { className: 'ov-resource-dialog__list' })}
            hidden={Boolean(otherList)}
          />
          {otherList}
          <footer className="ov-drive-panel__footer">
            {this.allowUpload && <Button icon="p-icon-upload" text={this.uploadBtnTxt} action={() => this.upload()} />}
            <div {...bind(this, { element: 'panelHeaderDOM' }, { className: 'ov-resource-dialog__actions' })} />
          </footer>
        </section>
        <div {...bind(this, { element: 'overlayDOM' }, { className: 'ov-resource-dialog__overlay' })} />
      </div>
    )
  }

  /** For subclasses that list something other than the drive's entries. */
  protected _inPlaceOfList(): ReactNode {
    return null
  }

  /** A row was opened by a double click or by Enter. */
  protected launch(): void {
    void this._onResourceSelected()
  }

  protected showPath(path: Folder[]): void {
    const folder = path.at(-1)
    // An empty path is no place to go. That is the state after `init`, so a search reset before
    // the first navigation does nothing.
    if (!folder) return
    this.path = path
    this.currentDirectory = folder
    this.folderName = folderName(folder)
    this.resourceSearch.reset({ path })
    this.resourceSearch.setBreadcrumb(path)
    // The folder is asked for in the source of the path's first entry, since deeper folders
    // needn't name theirs.
    this.resourceList.loadDirectory(inSource(path[0]!, folder))
    this.offer()
  }

  private createList(): ResourceListView {
    // Settings left undefined are omitted, so that the list can tell them from given ones.
    const given = LIST_SETTINGS.split(' ').flatMap((name) =>
      this.get(name) === undefined ? [] : [[name, this.get(name)]],
    )
    const list: ResourceListView = new ResourceListView({
      ...Object.fromEntries(given),
      itemFilterProperty: this.itemFilterProperty ?? 'id',
      showControl: false,
      forceNavigation: true,
      restoreSelectedItems: true,
      canTick: (item: ListedItem) => this.admits(item),
      // The first of two quick presses opens a folder, which isn't chosen by that.
      itemLauncher: async ({ data }: { data: Row }) => {
        // Once the announcement is through, `_onItemSelected` has made an opened folder the
        // current directory. The comparison of ids below then holds back the launch.
        await list.announcing
        if (data.id !== this.currentDirectory?.id) this.launch()
      },
      _processNode: (node: ListedItem) => {
        // The list's own preparation still runs, called on the prototype because this function is
        // handed in under the same name.
        const prepared = ResourceListView.prototype._processNode.call(list, node)
        // Types that can't be opened here lose their folder mark, on which `opens` relies when
        // `isResourceOnlySelection` is set.
        if (!this.opensType(prepared.objectType)) prepared.isFolder = ''
        // The two flags are switched off before the subclass hook runs, so a subclass has the last
        // word on them.
        return this._processResourceNode(Object.assign(prepared, { hasDetail: false, activityCountDisplay: false }))
      },
    })
    return list
  }

  private opensType(objectType: string): boolean {
    return flattenTypes(this.accessibleFolderTypes ?? DRIVE_CONSTANTS.FOLDER_OBJECT_TYPES).includes(objectType)
  }

  private opens(item: ListedItem): boolean {
    if (this.isResourceOnlySelection && !item.isFolder) return false
    // Shared folders are folders to everybody who names those.
    return this.opensType(item.objectType) || (item.objectType === 'MICRO_COMMUNITY' && this.opensType('CATEGORY'))
  }

  /** Judges the selection and shows the actions for it. */
  private offer(item?: ListedItem, items = item ? [item] : [], isCandidate = true): void {
    this.item = item
    // The length is tested as well because `every` is true for an empty list. One item that isn't
    // admitted blocks the whole selection.
    this.canSelect = isCandidate && items.length > 0 && items.every((one) => this.admits(one))
    if (item?.driveEntry?.error) showError(this.lang.drive.details.errors.loadTitle)
    void this.loadItemActions(item, this.actionSet)
  }

  private admits(item: ListedItem): boolean {
    const allowed = flattenTypes(this.selectableFilters)
    // The owner's rule replaces the comparison of types, but an item that failed to load or a
    // built-in folder is refused even if that rule accepts it.
    const isOfType = this._canSelect?.(item) ?? (!allowed.length || allowed.includes(item.objectType))
    return isOfType && !item.driveEntry?.error && !isBuiltInFolder(item.id)
  }

  /** The item with its details. What lies on another server comes as a copy, which a class can load from this one. */
  private async complete(item: ListedItem): Promise<Row> {
    const list = this.resourceList
    const [copy] = item.relativeExternal ? await ResourceProviderService.copyResources([item]) : []
    // A copy is raw, so it is prepared like a listed row. Items that aren't external, or for which
    // no copy came back, go on as they are.
    const own = copy ? list._processNode(copy) : item
    const isStored = (
      [SOURCE_TYPES.USER_DRIVE, SOURCE_TYPES.USER_COMMUNITY, SOURCE_TYPES.MICRO_COMMUNITY] as Types
    ).includes(own.sourceType)
    // A copy has its details fetched in any case, an item of one's own just when it has none yet.
    // Other source types are handed over without this request.
    if (isStored && (copy || !own.driveEntry)) await list._fetchItemDetail(own)
    return (own instanceof ObservableRecord ? own : new ObservableRecord(own)) as Row
  }

  /** Whoever takes a dropped document needs its pages. */
  private prepareDragged(item: Row): void {
    if (item.componentType === 'DOCUMENT' && !item.driveEntry) this.resourceList.selectItem(item)
  }

  protected async showAdvancedSearch(): Promise<void> {
    // Few dialogs have it, and it brings all pickers along.
    const { AdvancedSearchPanel } = await import('../search/AdvancedSearchPanel.tsx')
    // Tested after the import because the dialog may have gone meanwhile, or a second press may
    // have opened the panel already.
    if (this.isDestroyed || this.detailPanel) return
    const { searchKeyword: query, provider, isAdvancedSearch } = this.resourceSearch
    const panel = new AdvancedSearchPanel({ query, provider, clearPreviousFilter: !isAdvancedSearch })
    panel.bind(panel.EVENTS.DISPOSE, () => this.closeDetailPanel())
    panel.bind(
      panel.EVENTS.START_ADVANCED_SEARCH,
      ({ filter, query: value }: { filter: DriveFilter; query: string }) => {
        // The dialog's own types stay the limit.
        const listed = flattenTypes(this.contentFilters)
        // With LESSON and URL as the dialog's types, a request for URL and JPG leaves URL. A
        // request for JPG alone leaves nothing, and the search then falls back on both LESSON and
        // URL.
        const asked = filter.objectTypes?.filter((type) => !listed.length || listed.includes(type)) ?? []
        Object.assign(this.resourceSearch, { searchKeyword: value, isAdvancedSearch: true })
        this._onQueryChanged({ value }, { ...filter, objectTypes: asked.length ? asked : listed })
      },
    )
    this.detailPanel = panel
    void panel.render(this.overlayDOM)
  }

  /** Uploads into the folder on show, or into the user's root where that one takes nothing. */
  private async upload(): Promise<void> {
    const root = ResourceProviderService.getUserDriveFolder()
    const shown = this.currentDirectory as Partial<ListedItem> | undefined
    // The folder on show takes uploads if the user may edit it and it isn't in the community
    // source. If no folder is on show yet, the root is used as well.
    const isHere = shown?.rights?.edit && shown.sourceType !== SOURCE_TYPES.USER_COMMUNITY
    const path = isHere ? this.path : [{ ...root, objectType: 'CATEGORY' }]
    const folderId = path.at(-1)?.id ?? ''
    const onArrived = (raw: RawResource) => {
      if (this.isDestroyed) return
      const list = this.resourceList
      // Judged on arrival and not at the start, because the user may have moved on or begun a
      // search during the upload.
      const isShown = !list.isSearching && this.currentDirectory?.id === folderId
      const item = list._processNode(ResourceProviderService.sanitizeResource(raw, undefined, path[0]?.sourceType))
      // A document comes a second time, with its pages.
      if (list.findItemById(item.id)) {
        // The selection is refreshed after the update, so that the choice rests on the new data
        // and not on the earlier row.
        list.updateItem(item)
        list.refreshSelection()
      } else if (isShown) {
        list.addItem(item)
        this.handleUploaded()
      } else this.showPath(path)
    }
    const objectTypes = flattenTypes(this.selectableFilters)
    const isSingle = this.selectable !== 'multiple'
    await upload({ type: 'UPLOAD', folderId, objectTypes, isSingle, onArrived })
  }

  /** For subclasses: an upload stands in the list, and is selected. */
  protected handleUploaded(): void {}

  private handleKey(event: KeyboardEvent): void {
    // React also passes on keys from portals, whose nodes lie outside this element; those are left
    // alone, as are keys that something inside has already handled.
    if (event.key !== 'Escape' || event.defaultPrevented || !this.element?.contains(event.target as Node)) return
    event.preventDefault()
    this.onBlur()
  }
}
