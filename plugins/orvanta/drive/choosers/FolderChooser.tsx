/*
 * Lets the user pick a folder and gives it to a subclass's putInto. After the first render,
 * showFolders loads the sources and a list of folders; from then on showPath is the one way to
 * move, and the last entry of path is the destination. Submitting goes through work, which keeps
 * the panel busy and closes it on success. A folder being made is shared through creating, so that
 * submitting can wait for it.
 */
import type { ReactNode } from 'react'
import { SHARED_ROOT_ID } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { FolderNameInput } from '../FolderNameInput.tsx'
import { folderName } from '../list/itemLabels.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { ResourceListView } from '../list/ResourceListView.tsx'
import { BY_NAME } from '../list/SortMenu.tsx'
import type { Folder } from '../list/toListRequest.ts'
import { explainNoFolder } from '../notices.ts'
import { PanelFrame } from '../PanelFrame.tsx'
import { plain } from '../plain.ts'
import { Crumbs } from '../search/Crumbs.tsx'
import { loadSources, type Source } from '../search/sources.ts'
import type { DriveRights } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'

export type Destination = Folder & { id: string; rights?: DriveRights }

/** Walks the user's folders, makes a new one on the way, and hands the last one to `putInto`. */
export abstract class FolderChooser extends PromptablePanel {
  /** One item, or a selection with its `items`. */
  declare item: ListedItem & { items?: ListedItem[] }
  declare searchProviders: Source[]
  /**
   * From the source down to the open folder. It is empty until the sources have come.
   */
  declare path: Destination[]
  declare resourceList?: ResourceListView
  declare _creatingFolder: boolean
  /** The name of a folder that couldn't be made here, for the next try. */
  declare refusedName?: string
  /** A folder that is being made, which the item then goes into. */
  declare creating?: Promise<boolean>
  declare isBusy: boolean
  /**
   * Set when the panel is destroyed while busy; work then finishes the destroying.
   */
  declare isLeft?: boolean
  declare listDOM?: HTMLElement

  abstract get submitText(): string

  /** Does what the panel is for, and tells the user how it went. True when the panel is done. */
  abstract putInto(folder: Destination): Promise<boolean>

  override get EVENTS() {
    return { ...super.EVENTS, FOLDER_CREATED: 'folder:created' }
  }

  override init(options: object): void {
    super.init({ _creatingFolder: false, isBusy: false, ...options })
    this.searchProviders = []
    this.path = []
  }

  get items(): ListedItem[] {
    return plain(this.item.items ?? [this.item])
  }

  /** The source types that the items may go to. */
  get sourceTypes(): string[] {
    // One such item keeps the whole selection out of the shared folders.
    const isPersonal = this.items.some(
      (item) => item.hasSubscriptionContent || item.isBought || item.sourceType === 'publisher_repo',
    )
    const mayShare = AppConfig.isMicroCommunityEnabled() && !UserContext.isStudent() && !isPersonal
    return mayShare ? ['user_drive', 'shared_category'] : ['user_drive']
  }

  /** The ids of folders that aren't offered. */
  get hiddenFolders(): string[] {
    // A folder among the items is thus not offered as a place for itself.
    return this.items.map(({ id }) => id)
  }

  /**
   * Missing rights don't forbid a folder, only an edit right that is false does. The shared root
   * can be walked through but takes nothing itself.
   */
  get _validDestination(): boolean {
    const folder = this.path.at(-1)
    return !!folder && folder.id !== SHARED_ROOT_ID && folder.rights?.edit !== false
  }

  override isDirty(): boolean {
    return false
  }

  override afterRender(): void {
    super.afterRender()
    // The list is rendered into listDOM, which the template has to provide first.
    void this.showFolders()
  }

  async showFolders(): Promise<void> {
    const list = new ResourceListView({
      hideFolderInfo: true,
      forceNavigation: true,
      loadDirectoryOnSelect: true,
      contentFilters: ['CATEGORY'],
      itemFilterProperty: 'id',
      itemFilters: this.hiddenFolders,
      listLabel: this.lang.drive.tree.label,
      // Opening an item does nothing of its own here; the way down goes by the selection event
      // below.
      itemLauncher: () => {},
      _getEmptyContentTemplate: () => (
        <EmptyState wrapperCls="small p-icon-folder-open" title={this.lang.drive.list.emptyFolders} description="" />
      ),
    })
    list.sorting = BY_NAME
    list.bind(
      list.EVENTS.LIST_SELECTION_CHANGED,
      ({ item, userSelect }: { item: Destination; userSelect: boolean }) => {
        // A selection made by code must not lengthen the path.
        if (userSelect && item.id) this.showPath([...this.path, item])
      },
    )
    this.resourceList = list
    try {
      // Both must be ready before the first folder is loaded, and a failure of either ends in the
      // same notice.
      const [sources] = await Promise.all([loadSources(this.sourceTypes), list.render(this.listDOM)])
      this.searchProviders = sources
      if (!this.isDestroyed && sources[0]) this.showPath([sources[0]])
    } catch (error) {
      showRefusal(error, this.lang.drive.errors.loadFolders)
    }
  }

  /**
   * The path needs at least one entry. A refused name lasts only until the next move, which comes
   * without one and clears it.
   */
  showPath(path: Destination[], refusedName?: string): void {
    Object.assign(this, { path, refusedName })
    this.resourceList?.loadDirectory(path.at(-1)!)
  }

  _onNavigateBack(): void {
    // The first entry is the source, so there is nothing above it.
    if (this.path.length > 1) this.showPath(this.path.slice(0, -1))
  }

  /**
   * Pressing the button while a name is being typed takes the focus from the field, which starts
   * the new folder. The submission waits for it: from "Drive / Maths" with "Term 1" typed, the
   * items go into "Term 1". If the folder can't be made, nothing is put anywhere and the panel
   * stays.
   */
  _onImportClick(): Promise<void> {
    return this.work(async () => {
      const hasFolder = (await this.creating) ?? true
      this.creating = undefined
      // The path is read only now, since a new folder has changed it during the wait.
      return hasFolder && this._validDestination && this.putInto(this.path.at(-1)!)
    })
  }

  /** Closes the panel if the work is done. */
  protected async work(doIt: () => Promise<boolean>): Promise<void> {
    this.isBusy = true
    // The work has to handle its own failures: after a throw the lines below wouldn't run, and the
    // panel would stay busy.
    const isDone = await doIt()
    // This must come before destroy, which would otherwise put itself off again.
    this.isBusy = false
    if (this.isLeft) this.destroy()
    else if (isDone) this.close()
  }

  /** Left at its work, it goes from the page at once, and for good when its owner has heard what came of it. */
  override destroy(): void {
    // The first call during work only removes the element; the second, from work, finds isBusy
    // false and cleans up.
    this.isLeft = this.isBusy
    if (this.isLeft) this.element?.remove()
    else {
      this._destroyProperty(this.resourceList)
      super.destroy()
    }
  }

  override _tplContent(): ReactNode {
    const { details, search, defaultFolderName } = this.lang.drive
    const { path, searchProviders } = this
    const [top, folder] = [path[0], path.at(-1)]
    // A folder whose rights aren't known gets no button for a new one. In the shared root a
    // permission decides instead.
    const mayCreate =
      folder?.id === SHARED_ROOT_ID ? this.hasPermission('MICRO_COMMUNITY_MANAGE') : folder?.rights?.edit
    return (
      <PanelFrame
        title={folder ? labelledText(details.share.panelChooseLbl, folderName(folder)) : details.share.panelChooseLbl}
        submitText={this.submitText}
        canSubmit={this._validDestination}
        isBusy={this.isBusy}
        onSubmit={() => this._onImportClick()}
        onCancel={() => this.close()}
      >
        <div className="ov-search-bar__row">
          <Button
            buttonType={3}
            icon="p-icon-angle-left"
            tooltip={search.backBtn}
            disabled={path.length < 2}
            action={() => this._onNavigateBack()}
          />
          <Crumbs path={path} onNavigate={(way) => this.showPath(way as Destination[])} />
          {searchProviders.length > 1 && (
            <DropdownButton
              buttonCls="button-secondary"
              iconCls="p-icon-folder-open"
              hasCaret
              tooltip={stringFormat(search.sourceLbl, top?.text)}
              options={searchProviders.map((action) => ({ key: action.id, text: action.text, action }))}
              onSelect={({ action }) => this.showPath([action as Source])}
            />
          )}
        </div>
        <div {...bind(this, { element: 'listDOM' }, { className: 'ov-folder-chooser__list thin' })} />
        {this._creatingFolder ? (
          <FolderNameInput
            value={this.refusedName}
            placeholder={defaultFolderName}
            onFinish={this.proxy(this.handleName)}
          />
        ) : (
          mayCreate && (
            <Button icon="p-icon-plus" text={defaultFolderName} action={() => this.set('_creatingFolder', true)} />
          )
        )}
      </PanelFrame>
    )
  }

  private handleName(name?: string): void {
    this._creatingFolder = false
    // An empty name closes the field just as Escape does, and no folder is made.
    if (name) this.creating = this.createFolder(name).finally(() => (this.creating = undefined))
  }

  private async createFolder(name: string): Promise<boolean> {
    // The path is kept from the start, so the new folder is added to the one it was made in, even
    // if the user has moved on meanwhile.
    const { path } = this
    try {
      // The parent is the last entry, but the source type is taken from the first, the source
      // itself.
      const item = await ResourceProviderService.createCommunityFolder(name, path.at(-1)!.id, path[0]!.sourceType)
      this.trigger(this.EVENTS.FOLDER_CREATED, { item })
      // The new folder is opened before the promise is fulfilled, so a waiting submission finds it
      // at the end of the path.
      if (!this.isDestroyed) this.showPath([...path, item])
      return true
    } catch (error) {
      showError(explainNoFolder(error, name, this.lang.drive.errors.createFolder), 4000)
      // One of that name, from another window, is to be seen.
      if (!this.isDestroyed) this.showPath(this.path, name)
      // This tells a waiting submission to stop, so the items don't land in the parent folder.
      return false
    }
  }
}
