import './note-editor.css'
import { autorun } from 'mobx'
import type { ReactNode } from 'react'
import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Combobox } from '#ui-kit/elements/choices/Combobox.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import type { NoteEditorOptions } from '../../learner/learnerViews.ts'
import { isSameName } from '../model/isSameName.ts'
import { NotebookService, type SavedPage } from '../model/NotebookService.ts'
import { type Note, NoteModel } from '../model/NoteModel.ts'
import { hasUnsavedText, isForOwnPage, isReplaced, type LessonNote, type Listed, storeNote } from './LessonNote.ts'
import { leftNotes } from './leftNotes.ts'
import { tellStored } from './waitingNotes.ts'

/** How often a text is stored while it is being written. */
const SAVING_PAUSE = 3000

/**
 * The form in which a student writes a page of a notebook during a lesson. The text is stored by itself once it has a
 * place, unless it would take that of another text.
 */
export class NotebookNoteEditor extends ActionPanel implements LessonNote {
  declare sectionId: string | null
  declare studentEnrolled?: boolean | null
  declare onHide?: () => void
  declare notebooks: Listed[]
  /** Those of the loaded notebook. */
  declare pages: Note[]
  /** By their ids, the sections of the loaded notebook, if it has several: each can have its "Page 1". */
  declare sectionNames: Map<string | undefined, string | undefined>
  /** The one that was last loaded or saved into. */
  declare activeNotebook?: Listed
  declare cleanNote: Note
  declare notebookName: string
  declare pageName: string
  declare noteContent: string
  /** The page's name is only a proposal, which the first focus clears. */
  declare isNameProposed: boolean
  /** A name is being typed, and may not be whole yet. */
  declare isNaming: boolean
  declare showsFaults: boolean
  declare isSaving: boolean
  /** The last of the saves, which wait for each other. */
  declare saving: Promise<boolean>
  /** Counts the pages that were put into the form, each of which gets a fresh field. */
  declare round: number
  declare reads: NewestRead

  override get elementCls(): string {
    return 'panel-container ov-note-editor'
  }

  override init(options: object): void {
    const { buttons } = this.lang.notebook
    const optionsButton = { text: buttons.add, icon: 'p-icon-plus', cls: 'add2' }
    super.init({ sectionId: null, actionMenuZIndex: 3000, disableSpreadMenu: true, optionsButton, ...options })
    Object.assign(this, { notebooks: [], isNaming: false, isSaving: false, round: 0, item: {} })
    Object.assign(this, { saving: Promise.resolve(true), reads: new NewestRead(), sectionNames: new Map() })
    this.actionSet = this.listActions()
    if (!this.studentEnrolled) this.sectionId = null
    this._clearForm()
  }

  override afterRender(): void {
    super.afterRender()
    void this.restoreDraft()
    void this.loadNotebooksList(this.sectionId)
    this.untilDestroyed(() => this.reads.drop())
    this.untilDestroyed(autorun(() => this.keepDraft()))
    this.untilDestroyed(autorun(() => this.saveByItself(), { delay: SAVING_PAUSE }))
    this.untilDestroyed(autorun(() => this.toggleFormButton(this.isSaving || !this.isDirty())))
  }

  async loadNotebooksList(sectionId: string | null): Promise<void> {
    try {
      this.notebooks = await NotebookService.findNotebooks(sectionId)
    } catch (error) {
      this.showLoadFailure(error)
    }
  }

  async loadFullNotebook(id: string): Promise<void> {
    this._clearForm()
    const name = await this.loadPages(id)
    if (name === undefined) return
    Object.assign(this, { activeNotebook: { id, name }, notebookName: name })
    if (this.pages.length === 0 && !this.pageName) this.proposePageName()
  }

  /** Whether there is anything to save. */
  isDirty(): boolean {
    const isRenamed =
      this.pageName !== (this.cleanNote.name ?? '') || this.notebookName !== (this.activeNotebook?.name ?? '')
    return hasUnsavedText(this) || isRenamed
  }

  toggleFormButton(isDisabled: boolean): void {
    const save = this.formAction?.shown.find(({ id }) => id === 'SAVE')
    if (save) save.enabled = !isDisabled
  }

  getGreatestOrdinal(): number {
    return Math.max(0, ...this.pages.map(({ ordinal = 0 }) => ordinal))
  }

  /** A text without a place comes along. */
  async _onNotebookSelect(notebook: Listed): Promise<void> {
    const { id, name } = notebook
    if (id === this.activeNotebook?.id) this.notebookName = name
    else if (this.isWithoutPlace) {
      const cleanNote = NoteModel.fromSchema({})
      Object.assign(this, { activeNotebook: notebook, notebookName: name, cleanNote, pages: [] })
      await this.loadPages(id)
    } else if (await this.storeOwnPage()) await this.loadFullNotebook(id)
  }

  /** A text without a place follows on that of the page. */
  async _onNoteSelect(page: Note): Promise<void> {
    const { noteContent } = this
    if (page.id === this.cleanNote.id) this.pageName = page.name ?? ''
    else if (this.isWithoutPlace) {
      this.showPage(page)
      this.noteContent += noteContent
    } else if (await this.storeOwnPage()) this.showPage(page)
  }

  async _onSaveClick(): Promise<void> {
    this.showsFaults = true
    await this.save(true)
  }

  /** What has no place yet is there again when the form is opened, and gets one at the end of the lesson. */
  async _onCancelClick(): Promise<void> {
    this.saveByItself()
    this.onHide?.()
  }

  _clearForm(): void {
    this.reads.drop()
    Object.assign(this, { activeNotebook: undefined, notebookName: '', pages: [] })
    this._clearPageName()
  }

  /** Begins a new page in the same notebook. */
  _clearPageName(): void {
    this.showPage(NoteModel.fromSchema({}))
  }

  override _panelContent(): ReactNode {
    const { formLabels, builder } = this.lang.notebook
    const faultOf = (name: string) => (this.showsFaults && !name.trim() ? builder.validatorErrorMsg : undefined)
    const box = { textField: 'name', valueField: 'id', hidesEmptyList: true }
    const typed = (name: string, chosen: Partial<Listed> | undefined) =>
      chosen?.id && chosen.name === name ? chosen : { name }
    return (
      <>
        <Field label={formLabels.notebookName} error={faultOf(this.notebookName)}>
          {(control) => (
            <div onFocusCapture={() => this.set('isNaming', true)} onBlurCapture={() => this.endNaming()}>
              <Combobox
                {...box}
                {...control}
                placeholder={builder.menu.noteBookPlaceHolder}
                data={this.notebooks}
                value={typed(this.notebookName, this.activeNotebook)}
                onSelect={(entry) => this._onNotebookSelect(entry as Listed)}
                onTextChange={(text) => this.set('notebookName', text)}
              />
            </div>
          )}
        </Field>
        <Field label={formLabels.pageName} error={faultOf(this.pageName)}>
          {(control) => (
            <div onFocusCapture={() => this.beginPageName()} onBlurCapture={() => this.endNaming()}>
              <Combobox
                {...box}
                {...control}
                placeholder={builder.menu.noteBookPageNamePlaceHolder}
                itemComponent={PageOption}
                data={this.isInActiveNotebook ? this.pages.map((page) => this.withSection(page)) : []}
                value={typed(this.pageName, this.cleanNote)}
                onSelect={(page) => this._onNoteSelect(page as Note)}
                onTextChange={(text) => this.set('pageName', text)}
              />
            </div>
          )}
        </Field>
        <Field label={formLabels.notes}>
          {() => (
            <RichTextField
              key={this.round}
              editor="learnerNotes"
              aria-label={formLabels.notes}
              value={this.noteContent}
              onChange={(event) => this.set('noteContent', event.getData())}
            />
          )}
        </Field>
      </>
    )
  }

  private get isNamed(): boolean {
    return Boolean(this.notebookName.trim() && this.pageName.trim())
  }

  private get isInActiveNotebook(): boolean {
    return isSameName(this.notebookName, this.activeNotebook?.name)
  }

  /** The text is new, and not the change of a stored page. */
  private get isWithoutPlace(): boolean {
    return hasUnsavedText(this) && (!this.cleanNote.id || isReplaced(this))
  }

  private listActions(): ActionSet {
    const { buttons, builder } = this.lang.notebook
    const unlessKept = (begin: () => void) => async () => (await this.mayLeaveText()) && begin()
    return {
      SAVE: { actionText: buttons.save, actionIcon: 'save button-primary', handler: () => this._onSaveClick() },
      CANCEL: { actionText: buttons.close, isAlwaysShown: true, handler: () => this._onCancelClick() },
      ADD_NEW_NOTE: { actionText: builder.menu.newNoteBook, handler: unlessKept(() => this._clearForm()) },
      ADD_NEW_PAGE: { actionText: builder.menu.addNewPage, handler: unlessKept(() => this._clearPageName()) },
    }
  }

  private beginPageName(): void {
    this.isNaming = true
    if (this.isNameProposed) Object.assign(this, { pageName: '', isNameProposed: false })
  }

  /** A typed name of something that is there means just that. Of several with the name, the chosen one stays. */
  private endNaming(): void {
    this.isNaming = false
    const { isInActiveNotebook: isInside } = this
    const notebook = !isInside && this.notebooks.find(({ name }) => isSameName(name, this.notebookName))
    const page = isInside && !isForOwnPage(this) && this.pages.find(({ name = '' }) => isSameName(name, this.pageName))
    if (notebook) void this._onNotebookSelect(notebook)
    else if (page) void this._onNoteSelect(page)
  }

  private saveByItself(): void {
    const isInTheWay = isForOwnPage(this) && isReplaced(this)
    if (hasUnsavedText(this) && this.isNamed && !this.isNaming && !this.isSaving && !isInTheWay) void this.save()
  }

  /** Whether another page may take the form. What is typed while the text is on its way is stored after it. */
  private async mayLeaveText(): Promise<boolean> {
    while (hasUnsavedText(this)) {
      if (!this.isNamed || isReplaced(this)) return askToDiscard()
      if (!(await this.save())) return false
    }
    return true
  }

  /** The change of a stored page goes there, whatever is being typed to find the next one. */
  private async storeOwnPage(): Promise<boolean> {
    while (hasUnsavedText(this)) {
      Object.assign(this, { notebookName: this.activeNotebook?.name, pageName: this.cleanNote.name })
      if (!(await this.save())) return false
    }
    return true
  }

  /** Resolves with whether the text is stored. */
  private save(isAsked = false): Promise<boolean> {
    this.saving = this.saving.then(() => this.store(isAsked))
    return this.saving
  }

  private async store(isAsked: boolean): Promise<boolean> {
    if (!this.isNamed) return false
    const { round, notebookName, pageName, noteContent } = this
    this.isSaving = true
    try {
      const saved = await storeNote(this, this.getGreatestOrdinal() + 1)
      const notebook = { id: saved.noteBookId, name: saved.noteBookName }
      this.notebooks = [notebook, ...this.notebooks.filter(({ id }) => id !== notebook.id)]
      if (round === this.round) this.showSaved(saved, { notebookName, pageName, noteContent }, isAsked)
      // The panel may have been closed meanwhile.
      if (this.isDestroyed && leftNotes.read(this.sectionId)) this.keepDraft()
      if (isAsked || saved.isNewNotebook) tellStored(saved)
      return true
    } catch (error) {
      ErrorLog.warn('NotebookNoteEditor -> store', error)
      showRefusal(error, this.lang.notebook.builder.saveItem.error)
      return false
    } finally {
      this.isSaving = false
    }
  }

  /** Resolves with the notebook's name, unless it has failed or the form has gone on to another. */
  private async loadPages(id: string): Promise<string | undefined> {
    try {
      const read = await this.reads.run(() => NotebookService.fetchNotebookDetail(id))
      if (!read) return undefined
      const { name, notes } = read.answer
      const sections = notes.filter(({ type }) => type === OBJECT_TYPES.NOTE_SECTION)
      this.sectionNames = new Map(sections.length > 1 ? sections.map(({ id, name }) => [id, name]) : [])
      this.pages = notes.filter((note) => !sections.includes(note)).map(NoteModel.fromSchema)
      return name
    } catch (error) {
      this.showLoadFailure(error)
      return undefined
    }
  }

  private withSection(page: Note): ListedPage {
    return { ...page, sectionName: this.sectionNames.get(page.segment?.id) }
  }

  private showLoadFailure(error: unknown): void {
    ErrorLog.warn('NotebookNoteEditor -> load', error)
    showError(this.lang.security.errorCodes.default)
  }

  private proposePageName(): void {
    Object.assign(this, { pageName: stringFormat(this.lang.notebook.builder.page.untitled, 1), isNameProposed: true })
  }

  private showPage(page: Note): void {
    const { name: pageName = '', noteContent = '' } = page
    Object.assign(this, { cleanNote: page, pageName, noteContent, isNameProposed: false, showsFaults: false })
    this.round += 1
  }

  /** The field keeps its own spelling of the text, and what was typed meanwhile is still unsaved. */
  private showSaved(
    saved: SavedPage,
    sent: Pick<LessonNote, 'notebookName' | 'pageName' | 'noteContent'>,
    isAsked: boolean,
  ): void {
    const { noteBookId: id, noteBookName: name, isNewNotebook, isJoined } = saved
    const stored = NoteModel.fromSchema(saved)
    const own = { ...stored, noteContent: sent.noteContent }
    const isOther = id !== this.activeNotebook?.id
    const page = isJoined ? stored : own
    const place = isOther ? -1 : this.pages.findIndex((one) => one.id === page.id)
    if (isOther) this.pages = [page]
    else this.pages = place < 0 ? [...this.pages, page] : this.pages.with(place, page)
    Object.assign(this, { activeNotebook: { id, name }, cleanNote: own, isNameProposed: false })
    if (this.notebookName === sent.notebookName) this.notebookName = name
    if (this.pageName === sent.pageName) this.pageName = stored.name ?? ''
    // Whoever goes on writing isn't disturbed by what the page has got from elsewhere.
    if (isJoined && isAsked && !hasUnsavedText(this)) this.showPage(stored)
    if (isOther && !isNewNotebook) void this.loadPages(id)
  }

  /** The panel also goes without a question: when it is folded away, or when an assessment begins. */
  private keepDraft(): void {
    const { sectionId, activeNotebook, cleanNote, notebookName, pageName, noteContent } = this
    const isBegun = notebookName || pageName || hasUnsavedText(this)
    if (isBegun) leftNotes.keep({ sectionId, activeNotebook, cleanNote, notebookName, pageName, noteContent })
    else leftNotes.remove(sectionId)
  }

  /** A page without unsaved changes is shown as it is now: the student may have gone on with it elsewhere. */
  private async restoreDraft(): Promise<void> {
    const draft = leftNotes.read(this.sectionId)
    if (!draft) return
    const round = this.round + 1
    Object.assign(this, draft, { round })
    if (!draft.activeNotebook) return
    await this.loadPages(draft.activeNotebook.id)
    const page = this.pages.find(({ id }) => id === this.cleanNote.id)
    if (page && round === this.round && isForOwnPage(this) && !hasUnsavedText(this)) this.showPage(page)
  }
}

type ListedPage = Note & { sectionName?: string }

function PageOption({ item }: { item: unknown }) {
  const { name, sectionName } = item as ListedPage
  return (
    <>
      {name} {sectionName && <small className="ov-muted">{sectionName}</small>}
    </>
  )
}

/** Draws the editor into the notes panel. The answer destroys it. */
export function mountNoteEditor(holder: HTMLElement, options: NoteEditorOptions): () => void {
  const editor = new NotebookNoteEditor(options)
  void editor.render(holder)
  return () => editor.destroy()
}
