/*
 * Joins a notebook's tree, its two toolbars and the form of the selected item, and stores what the
 * user does with them. The toolbars report wishes as events; each wish that alters the tree runs
 * through `change`, which lets one run at a time, and the stored notebook comes back through
 * `show`. Form edits take another path, through `createEntity` and `updateEntity`. Both paths rely
 * on the `lastUpdatedOn` that a page had when it was read, so that writing from another window is
 * noticed.
 */
import { BuilderModule } from '#assignments/frame/BuilderModule.tsx'
import type { BuilderPropertyForm } from '#assignments/frame/BuilderPropertyForm.tsx'
import { type BuilderNode, BuilderTree } from '#assignments/frame/BuilderTree.tsx'
import { inBold, showSuccess } from '#drive/notices.ts'
import { plain } from '#drive/plain.ts'
import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { type Notebook, NotebookModel } from '../model/NotebookModel.ts'
import { type NotebookChange, type NotebookProperties, NotebookService } from '../model/NotebookService.ts'
import { type Note, NoteModel } from '../model/NoteModel.ts'
import { NotebookDetailsToolbar } from './NotebookDetailsToolbar.tsx'
import { type AddEntry, NotebookTreeToolbar } from './NotebookTreeToolbar.tsx'
import { nextName, placeOf, toNodes, versionOf } from './notebookNodes.ts'

const { NOTEBOOK, NOTE_SECTION, NOTE } = OBJECT_TYPES

const LONGEST_NAME = 255

/** The tree of a notebook, and the form of its selected item. Adding, moving and deleting are stored at once. */
export class NotebookBuilderModule extends BuilderModule<Notebook> {
  declare leftPanel: BuilderTree<Notebook>
  declare isChanging?: boolean
  /** On a small screen the tree stays in front while its items are moved. */
  declare keepsColumn?: boolean

  override _constructLeftPanel(): BuilderTree<Notebook> {
    return new BuilderTree<Notebook>({ _toNodes: toNodes, _versionOf: versionOf })
  }

  override _constructLeftPanelToolbar(): NotebookTreeToolbar {
    const toolbar = new NotebookTreeToolbar({
      placeOf: this.proxy(this.placeOf),
      listActions: () => this.listActions(),
    })
    const { ACTION_SELECTED, MOVE_UP, MOVE_DOWN } = toolbar.EVENTS
    type Wish = { treeItem: BuilderNode; menuItem: AddEntry }
    // The chosen entry brings its own action, built in `listActions`, so a new kind of entry needs
    // no change here.
    toolbar.bind(ACTION_SELECTED, ({ treeItem, menuItem }: Wish) => menuItem.action(treeItem))
    toolbar.bind(MOVE_UP, ({ treeItem }: Wish) => this.move(treeItem, 'UP'))
    toolbar.bind(MOVE_DOWN, ({ treeItem }: Wish) => this.move(treeItem, 'DOWN'))
    return toolbar
  }

  override _constructRightPanelToolbar(): NotebookDetailsToolbar {
    const toolbar = new NotebookDetailsToolbar({ placeOf: this.proxy(this.placeOf) })
    toolbar.bind(toolbar.EVENTS.RESET, () => this.askToReset())
    toolbar.bind(toolbar.EVENTS.DELETE, ({ item }: { item: BuilderNode }) => this.remove(item))
    return toolbar
  }

  override _constructPropertyPanel(node: BuilderNode, objectType = ''): BuilderPropertyForm {
    const { notebookTitle, sectionTitle, tree } = this.lang.notebook.builder
    const titles: Record<string, string> = { [NOTEBOOK]: notebookTitle, [NOTE_SECTION]: sectionTitle }
    const form = super._constructPropertyPanel(node, objectType)
    // Pages have no title of their own in the table and get the general one, as does a missing
    // type.
    form._fixedTitle = titles[objectType] ?? tree.properties
    return form
  }

  override _onNodeSelectionChange(selection: { item: BuilderNode }): void {
    // The column is read before the base handles the selection, which may move the focus. The flag
    // is cleared each time, so it holds for one selection.
    const column = this.focusedColumn
    super._onNodeSelectionChange(selection)
    if (this.keepsColumn) this.focusColumn(column)
    this.keepsColumn = false
  }

  override async createEntity(
    record: NotebookProperties,
    folderId?: string,
  ): Promise<{ id?: string; objectId?: string }> {
    const { objectId } = await NotebookService.createNotebook(record, folderId)
    return { id: objectId, objectId }
  }

  /** A page's text is sent only if it was changed here: it may have been written on in class meanwhile. */
  override async updateEntity(
    record: Note & NotebookProperties & { objectType?: string; schemaData?: object },
    changes: NotebookProperties,
  ) {
    // The old `schemaData` is taken out, or every save would nest the previous one inside the new.
    const { schemaData: _, ...edited } = record
    if (edited.objectType === NOTEBOOK) {
      await NotebookService.updateNotebook(this.notebookId, changes)
      return { schemaData: edited }
    }
    // The tree's node still holds the text as it was loaded, which makes it the measure of whether
    // the user has changed anything. A missing text counts as an empty one on both sides.
    const shown = plain<Note | undefined>(this.selectedNode?.schemaData)?.noteContent ?? ''
    const isRewritten = (edited.noteContent ?? '') !== shown
    const { components, ...note } = NoteModel(edited).toSchema()
    // What keeps its text undoes nobody's.
    const kept = { ...note, lastUpdatedOn: undefined }
    // A renamed page goes out without `components` and without a time; a rewritten one takes its
    // text along.
    let saved = await NotebookService.saveNote(this.notebookId, isRewritten ? { ...note, components } : kept)
    if (saved.noteId !== edited.id) {
      // It was deleted elsewhere, and is now stored anew.
      const whole = { ...kept, id: saved.noteId, components }
      // The first request of a mere rename carried no text, so the page stored anew needs a second
      // one under its new id. A rewritten text has already gone with the first.
      if (!isRewritten) saved = await NotebookService.saveNote(this.notebookId, whole)
      this.show(saved)
    }
    const { lastUpdatedOn, components: [first] = [] } = saved.notebook.notes.find(({ id }) => id === saved.noteId) ?? {}
    const noteContent = first?.blob?.content ?? ''
    // What another window has written meanwhile isn't on this page, whose next text must not pass for a later one.
    const seen = (isRewritten || noteContent === shown) && { lastUpdatedOn, noteContent }
    // When `seen` is false, the spread adds nothing and the page keeps its old time and text. Say
    // the form shows 'A', the user renames the page and the answer holds 'B': the old time stays,
    // and a later text is sent with that one.
    return { ...seen, schemaData: { ...edited, ...seen } }
  }

  private get notebookId(): string {
    return this.entity?.objectId ?? ''
  }

  private placeOf(node: BuilderNode) {
    return placeOf(node, (child) => this.leftPanel.source.parentOf(child))
  }

  private listActions(): AddEntry[] {
    const { menu, section, page } = this.lang.notebook.builder
    // Read when called, not when the menu is built: `change` may first have to deal with the form,
    // and the new name should count the sections there are after that.
    const sections = () => this.leftPanel.firstItem()?.items as BuilderNode[]
    const addSection = () =>
      this.change((id) =>
        NotebookService.saveNote(id, { type: NOTE_SECTION, name: nextName(section.untitled, sections()) }),
      )
    const addPage = (item: BuilderNode) => {
      // The path runs from the notebook down, so its second entry is the section, whether a
      // section or one of its pages is selected. With the notebook itself selected there is no
      // second entry, and the last section takes the page. This needs at least one section, which
      // `canDelete` preserves.
      const holder = this.leftPanel.findItemPath(item)[1] ?? sections().at(-1)!
      const name = () => nextName(page.untitled, holder.items as BuilderNode[])
      return this.change((id) => NotebookService.saveNote(id, { type: NOTE, name: name(), segment: { id: holder.id } }))
    }
    const copyPage = (item: BuilderNode) =>
      this.change((id) =>
        NotebookService.copyNote(id, item.id, stringFormat(page.copy, item.name).slice(0, LONGEST_NAME)),
      )
    return [
      { text: menu.newSection, icon: 'p-icon-folder', action: addSection },
      { text: menu.newPage, icon: 'p-icon-file-text', action: addPage },
      {
        text: menu.copyNote,
        icon: 'p-icon-duplicate',
        action: copyPage,
        capable: (item: BuilderNode) => item.objectType === NOTE,
      },
    ]
  }

  private move({ id: noteId }: BuilderNode, direction: 'UP' | 'DOWN'): Promise<boolean> {
    return this.change(async (id) => {
      const moved = await NotebookService.moveNote(id, noteId, direction)
      // Set after the move is stored and before `change` shows the result, so that the selection
      // made by the reloaded tree finds it. A refused move leaves it alone.
      this.keepsColumn = true
      return { ...moved, noteId }
    })
  }

  private async remove(item: BuilderNode): Promise<void> {
    const { title, msg, yesText, noText, fail, deleted } = this.lang.notebook.builder.deleteItem
    const { name = '' } = item
    const question = { title: stringFormat(title, name), msg: stringFormat(msg, inBold(name)), yesText, noText }
    if (!(await this._showConfirm({ ...question, defaultAction: 'no', isFinal: true }))) return
    // Looked up while the item is still in the tree; the parent is what gets selected after the
    // deletion.
    const noteId = this.leftPanel.source.parentOf(item)?.id
    // The server is told which state of each item the user has seen. For a section with two pages
    // that makes three entries: the section and both pages.
    const seen = [item, ...((item.items ?? []) as BuilderNode[])].map(({ id, schemaData }) => {
      return { id, lastUpdatedOn: plain<Note | undefined>(schemaData)?.lastUpdatedOn }
    })
    // Edits in the form are dropped before `change` asks `mayLeave`, as they would go with the
    // item anyway.
    this.resetEntityItemForm()
    const isDeleted = await this.change(
      async (id) => ({ ...(await NotebookService.deleteNote(id, item.id, seen)), noteId }),
      fail,
    )
    if (isDeleted) showSuccess(stringFormat(deleted, name))
  }

  /** Stores one change of the tree, once the form is dealt with, and tells whether it has. */
  private async change(store: (notebookId: string) => Promise<NotebookChange>, failedText?: string): Promise<boolean> {
    if (this.isChanging) return false
    // Set before the first `await`, so a second click meanwhile is turned away and not queued.
    // `finally` clears it on every way out, also when the user stays in the form.
    this.isChanging = true
    try {
      if (!(await this.mayLeave())) return false
      this.show(await outliveDeletion(this.notebookId, () => store(this.notebookId)))
      return true
    } catch (error) {
      showRefusal(error, failedText ?? this.lang.notebook.builder.saveError)
      // What another window has written is there to be read before it is deleted.
      const isUnread = hasError(error, MESSAGE_KEYS.changedSince)
      // If this read fails too, the tree stays as it was; the refusal has already been shown.
      const notebook = isUnread && (await NotebookService.fetchNotebookDetail(this.notebookId).catch(() => undefined))
      if (notebook) this.show({ notebook })
      return false
    } finally {
      this.isChanging = false
    }
  }

  /** What is being written in the open form stays there, unless its page has gone. */
  private show({ notebook, noteId }: NotebookChange): void {
    const isListed = [notebook.objectId, ...notebook.notes.map(({ id }) => id)].includes(this.selectedNode?.id)
    const entity = NotebookModel.fromSchema(notebook)
    // With a selected page still listed and its form unsaved, the tree isn't loaded anew here and
    // `noteId` goes unused. Otherwise the tree is loaded with `noteId` as the item to select.
    if (this.isUnsaved && isListed) this.settle(entity)
    else {
      this.entity = entity
      void this.leftPanel.load(entity, noteId)
    }
  }
}
