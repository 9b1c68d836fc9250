import { showError } from '#foundation/notices/showNotice.ts'
import './note-editor.css'
import { autorun } from 'mobx'
import type { ReactNode } from 'react'
import { showSuccess } from '#drive/notices.ts'
import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Combobox } from '#ui-kit/elements/choices/Combobox.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import type { NoteEditorOptions } from '../../learner/learnerViews.ts'
import { NotebookService, type SavedPage } from '../model/NotebookService.ts'
import { type Note, NoteModel } from '../model/NoteModel.ts'
import { LearnerStorage } from './LearnerStorage.ts'

interface Listed {
  id: string
  name: string
}

/** What is kept of the form while the panel is out of sight. */
type Draft = Pick<NotebookNoteEditor, 'activeNotebook' | 'cleanNote' | 'notebookName' | 'pageName' | 'noteContent'>

/** The form in which a student writes a page of a notebook during a lesson. */
export class NotebookNoteEditor extends ActionPanel {
  declare sectionId: string | null
  declare studentEnrolled?: boolean | null
  declare onHide?: () => void
  declare notebooks: Listed[]
  /** Those of the loaded notebook. */
  declare pages: Note[]
  /** The one that was last loaded or saved into. */
  declare activeNotebook?: Listed
  /** The page that is edited, as it is stored. */
  declare cleanNote: Note
  declare notebookName: string
  declare pageName: string
  declare noteContent: string
  /** The page's name is only a proposal, which the first focus clears. */
  declare isNameProposed: boolean
  declare showsFaults: boolean
  declare isSaving: boolean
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
    Object.assign(this, { notebooks: [], isSaving: false, round: 0, reads: new NewestRead(), item: {} })
    this.actionSet = this.listActions()
    if (!this.studentEnrolled) this.sectionId = null
    this._clearForm()
  }

  override afterRender(): void {
    super.afterRender()
    this.restoreDraft()
    void this.loadNotebooksList(this.sectionId)
    this.untilDestroyed(() => this.reads.drop())
    this.untilDestroyed(autorun(() => this.keepDraft()))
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
    return this.hasUnsavedText || isRenamed
  }

  toggleFormButton(isDisabled: boolean): void {
    const save = this.formAction?.shown.find(({ id }) => id === 'SAVE')
    if (save) save.enabled = !isDisabled
  }

  getGreatestOrdinal(): number {
    return Math.max(0, ...this.pages.map(({ ordinal = 0 }) => ordinal))
  }

  async _onNotebookSelect({ id }: Listed): Promise<void> {
    if (id === this.activeNotebook?.id) this.notebookName = this.activeNotebook.name
    else if (await this.mayDropText()) await this.loadFullNotebook(id)
  }

  async _onNoteSelect(page: Note): Promise<void> {
    if (page.id === this.cleanNote.id) this.pageName = page.name ?? ''
    else if (await this.mayDropText()) this.showPage(page)
  }

  async _onSaveClick(): Promise<void> {
    const [notebookName, name] = [this.notebookName.trim(), this.pageName.trim()]
    const { noteContent, round } = this
    this.showsFaults = true
    if (!notebookName || !name || this.isSaving) return
    const notebookId = this.isInActiveNotebook ? this.activeNotebook?.id : undefined
    const page = NoteModel({
      ...(notebookId && this.cleanNote),
      name,
      noteContent,
      ordinal: this.getGreatestOrdinal() + 1,
    })
    const { success, updateSuccess, error } = this.lang.notebook.builder.saveItem
    this.isSaving = true
    try {
      const saved = await NotebookService.quickCreateNotebook(notebookName, this.sectionId, page.toSchema(), notebookId)
      const notebook = { id: saved.noteBookId, name: saved.noteBookName }
      this.notebooks = [notebook, ...this.notebooks.filter(({ id }) => id !== notebook.id)]
      if (round === this.round) this.showSaved(saved, noteContent)
      // The panel may have been closed meanwhile.
      if (this.isDestroyed) this.keepDraft()
      showSuccess(stringFormat(notebookId ? updateSuccess : success, notebook.name))
    } catch {
      showError(error)
    } finally {
      this.isSaving = false
    }
  }

  async _onCancelClick(): Promise<void> {
    if (!(await this.mayDropText())) return
    this._clearForm()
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
            <Combobox
              {...box}
              {...control}
              placeholder={builder.menu.noteBookPlaceHolder}
              data={this.notebooks}
              value={typed(this.notebookName, this.activeNotebook)}
              onSelect={(entry) => this._onNotebookSelect(entry as Listed)}
              onTextChange={(text) => this.set('notebookName', text)}
            />
          )}
        </Field>
        <Field label={formLabels.pageName} error={faultOf(this.pageName)}>
          {(control) => (
            <div
              onFocusCapture={() => this.isNameProposed && Object.assign(this, { pageName: '', isNameProposed: false })}
            >
              <Combobox
                {...box}
                {...control}
                placeholder={builder.menu.noteBookPageNamePlaceHolder}
                data={this.isInActiveNotebook ? this.pages : []}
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

  private get hasUnsavedText(): boolean {
    return this.noteContent !== (this.cleanNote.noteContent ?? '')
  }

  /** Another name than that of the loaded notebook begins a new one. */
  private get isInActiveNotebook(): boolean {
    return this.notebookName.trim() === this.activeNotebook?.name
  }

  private get draftKey(): string {
    return `note ${UserStore.user?.userId} ${this.sectionId}`
  }

  private listActions(): ActionSet {
    const { buttons, builder } = this.lang.notebook
    const unlessKept = (begin: () => void) => async () => (await this.mayDropText()) && begin()
    return {
      SAVE: { actionText: buttons.save, actionIcon: 'save button-primary', handler: () => this._onSaveClick() },
      CANCEL: { actionText: buttons.close, isAlwaysShown: true, handler: () => this._onCancelClick() },
      ADD_NEW_NOTE: { actionText: builder.menu.newNoteBook, handler: unlessKept(() => this._clearForm()) },
      ADD_NEW_PAGE: { actionText: builder.menu.addNewPage, handler: unlessKept(() => this._clearPageName()) },
    }
  }

  private async mayDropText(): Promise<boolean> {
    return !this.hasUnsavedText || askToDiscard()
  }

  /** Resolves with the notebook's name, unless it has failed or the form has gone on to another. */
  private async loadPages(id: string): Promise<string | undefined> {
    try {
      const read = await this.reads.run(() => NotebookService.fetchNotebookDetail(id))
      if (!read) return undefined
      this.pages = read.answer.notes.filter(({ type }) => type !== OBJECT_TYPES.NOTE_SECTION).map(NoteModel.fromSchema)
      return read.answer.name
    } catch (error) {
      this.showLoadFailure(error)
      return undefined
    }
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
  private showSaved({ noteBookId: id, noteBookName: name, ...saved }: SavedPage, noteContent: string): void {
    const page = { ...NoteModel.fromSchema(saved), noteContent }
    const known = id === this.activeNotebook?.id ? this.pages : []
    const place = known.findIndex((one) => one.id === page.id)
    this.pages = place < 0 ? [...known, page] : known.with(place, page)
    Object.assign(this, { activeNotebook: { id, name }, notebookName: name, cleanNote: page, pageName: page.name })
    this.isNameProposed = false
  }

  /** The panel also goes without a question: when it is folded away, or when an assessment begins. */
  private keepDraft(): void {
    const { activeNotebook, cleanNote, notebookName, pageName, noteContent } = this
    const draft: Draft = { activeNotebook, cleanNote, notebookName, pageName, noteContent }
    if (this.hasUnsavedText) LearnerStorage.getStorage().set(this.draftKey, draft)
    else LearnerStorage.getStorage().remove(this.draftKey)
  }

  private restoreDraft(): void {
    const draft = LearnerStorage.getStorage().get<Draft>(this.draftKey)
    if (!draft) return
    Object.assign(this, draft, { round: this.round + 1 })
    if (draft.activeNotebook) void this.loadPages(draft.activeNotebook.id)
  }
}

/** Draws the editor into the notes panel. The answer destroys it. */
export function mountNoteEditor(holder: HTMLElement, options: NoteEditorOptions): () => void {
  const editor = new NotebookNoteEditor(options)
  void editor.render(holder)
  return () => editor.destroy()
}
