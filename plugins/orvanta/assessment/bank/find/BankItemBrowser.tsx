/*
 * Lets the teacher walk through folders and banks or search them, tick questions, and have those
 * copied into a bank or an assessment section. The base dialog shows the folders; once a bank is
 * open or a search runs, questions holds a QuestionPages and its list takes the folders' place.
 * Each new path or search replaces that object, while pickedIds lives on beside it, so ticks from
 * several banks are copied together. Choosing sends the ids to ItemBankService, triggers SELECTED
 * with the copies and closes the dialog.
 */
import type { ReactNode } from 'react'
import { ResourceBrowseDialog } from '#drive/choosers/ResourceBrowseDialog.tsx'
import type { Folder } from '#drive/list/toListRequest.ts'
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { showFailure } from '../../views/showFailure.ts'
import type { FoundQuestion } from '../services/ActivityBank.ts'
import { ItemBankService } from '../services/ItemBankService.ts'
import { QuestionPages, type QuestionSearch } from '../services/QuestionPages.ts'
import { QuestionLine, QuestionList } from './QuestionList.tsx'
import { QuestionPreviewPanel } from './QuestionPreviewPanel.tsx'

export const QUESTION_SOURCES = [SOURCE_TYPES.USER_DRIVE, SOURCE_TYPES.USER_COMMUNITY, SOURCE_TYPES.MICRO_COMMUNITY]

/** Browses folders and banks, and copies the questions that are ticked into a bank or a section. */
export class BankItemBrowser extends ResourceBrowseDialog {
  declare activityBankId: string
  /** Takes the copies in the bank's place. */
  declare assessmentSectionId?: string
  /** Of the open bank or of a search. Without them, a folder is on show. */
  declare questions?: QuestionPages
  /** They stay ticked on the way to another bank. */
  declare pickedIds: readonly string[]

  override get EVENTS() {
    return {
      ...super.EVENTS,
      SELECTED: 'items:selected',
      SHOW_DETAIL: 'detail:show',
      SHOW_ADVANCED_SEARCH: 'advanced.search:show',
    }
  }

  override init(options: object = {}): void {
    // A declared field has no initial value, so canChoose and getSelectedIds rely on this empty
    // array.
    this.pickedIds = []
    const settings = {
      title: this.lang.bank.actions.addFromBank,
      providerFilters: QUESTION_SOURCES,
      contentFilters: ['ACTIVITYBANK', 'CATEGORY'],
      useContentFilters: true,
      accessibleFolderTypes: [...DRIVE_CONSTANTS.FOLDER_OBJECT_TYPES, 'ACTIVITYBANK'],
      _showAdvancedSearch: true,
    }
    // The caller's options are spread last and can replace the settings above, the title and the
    // filters among them.
    super.init({ ...settings, ...options } as object)
  }

  override get canChoose(): boolean {
    return this.pickedIds.length > 0
  }

  /**
   * Hands out a copy, in the order in which the questions were ticked, so a caller can't change
   * the ticks through it.
   */
  override getSelectedIds(): string[] {
    return [...this.pickedIds]
  }

  search(search: QuestionSearch): void {
    const { query = '' } = search
    // Puts the words into the dialog's own search state too, so that it agrees with the hits that
    // are about to be shown.
    Object.assign(this.resourceSearch, { searchKeyword: query, isAdvancedSearch: true })
    void this.showHits(search)
  }

  /** Words are looked for in the open bank, or else in all banks of the source. */
  override _onQueryChanged({ value }: { value: string }): void {
    const itemBanks = this.openBankId ? [this.openBankId] : []
    // With the words cleared, the path is shown again, which brings back the open bank's questions
    // or the folder and drops the hits.
    if (!value) this.showPath(this.path)
    else
      void this.showHits({ query: value, sourceType: this.resourceSearch.provider?.sourceType, filter: { itemBanks } })
  }

  override _onResourceSelected(): Promise<void> {
    return this._onSelectClick()
  }

  async _onSelectClick(): Promise<void> {
    const { assessmentSectionId, activityBankId } = this
    // A second click while the copying is under way would insert the questions twice, so
    // isChoosing turns it away.
    if (this.isChoosing || !this.canChoose) return
    this.isChoosing = true
    try {
      // The section wins when both ids are set, and the bank's id is then not sent at all.
      const target = assessmentSectionId ? { assessmentSectionId } : { activityBankId }
      const copy = { ...target, activityIds: this.getSelectedIds() }
      const { data } = await ItemBankService.insertActivityToAssessment(copy)
      this.trigger(this.EVENTS.SELECTED, { items: data?.activities ?? [] })
      // Closing comes after a successful copy only. On a failure the dialog stays open with its
      // ticks, and isChoosing is reset so that the teacher can try again.
      this.close()
    } catch (error) {
      showFailure('BankItemBrowser -> select', error, this.lang.assessmentImport.modal.failed)
    } finally {
      this.isChoosing = false
    }
  }

  /** A double click on a bank only opens it. */
  protected override launch(): void {}

  protected override showPath(path: Folder[]): void {
    super.showPath(path)
    // This has to follow the base class's call, because openBankId reads currentDirectory. A plain
    // folder passes undefined, which clears questions and gives the list back to the folders.
    this.showQuestions(this.openBankId ? { filter: { itemBanks: [this.openBankId] } } : undefined)
  }

  protected override async showAdvancedSearch(): Promise<void> {
    const { searchKeyword: value, provider } = this.resourceSearch
    this.trigger(this.EVENTS.SHOW_ADVANCED_SEARCH, { value, sourceType: provider?.sourceType })
  }

  protected override _inPlaceOfList(): ReactNode {
    const { questions, pickedIds } = this
    const { bank, search } = this.lang.bank.empty
    // A search without hits gets the texts for searches; an empty bank gets a title alone, without
    // a description.
    const empty = this.resourceSearch?.result ? search : { title: bank.title, description: '' }
    return (
      questions && (
        <>
          <QuestionList
            pages={questions}
            empty={<EmptyState wrapperCls="p-icon-search" {...empty} />}
            renderRow={(question) => this.renderQuestion(question, pickedIds.includes(question.id))}
          />
          <p className="ov-bank-picked ov-muted" role="status">
            {stringFormat(this.lang.bank.picked, pickedIds.length)}
          </p>
        </>
      )
    )
  }

  private get openBankId(): string | undefined {
    // Object() turns an undefined or null directory into an empty object, so reading from it gives
    // undefined instead of throwing.
    const { objectType, objectId } = Object(this.currentDirectory)
    return objectType === 'ACTIVITYBANK' ? objectId : undefined
  }

  private showQuestions(search?: QuestionSearch): void {
    // A new object is made even for the same search, and showHits relies on that to tell one run
    // from another.
    this.questions = search && new QuestionPages(search)
    // Questions come the newest first, whatever the folders are sorted by.
    this.resourceSearch.list = search ? undefined : this.resourceList
  }

  private async showHits(search: QuestionSearch): Promise<void> {
    const { query = '' } = search
    this.showQuestions(search)
    const { questions, resourceSearch } = this
    // The result is shown at once without a total, which follows when the first page has arrived.
    resourceSearch.showResult(query)
    await questions?.loadMore()
    // A slow answer must not overwrite a newer search. If the teacher looks for "map" and then
    // "maple", this.questions already holds the pages for "maple" when those for "map" arrive, so
    // the old total is dropped.
    if (questions === this.questions && !questions?.hasFailed)
      resourceSearch.showResult(query, questions?.totalElements)
  }

  private renderQuestion(question: FoundQuestion, isPicked: boolean): ReactNode {
    const { id, activityBankId, activityBankName, lastUpdatedOn } = question
    // Questions of the bank that is being filled can't be ticked, though their preview still
    // opens.
    const isOwn = activityBankId === this.activityBankId
    const toggle = () => {
      // The array is replaced, not changed in place. As canChoose depends on the number of ticks,
      // the item actions are loaded again after each change.
      this.pickedIds = isPicked ? this.pickedIds.filter((other) => other !== id) : [...this.pickedIds, id]
      void this.loadItemActions(this.item, this.actionSet)
    }
    const preview = () =>
      this.trigger(this.EVENTS.SHOW_DETAIL, {
        panel: new QuestionPreviewPanel({ id, activityBankName, lastUpdatedOn }),
      })
    // The preview button stands outside the label, so a click on it doesn't tick the question. The
    // bank's name is given only when no bank is open, as it would be the same on each line
    // otherwise.
    return (
      <div className="ov-bank-pick">
        <label className={isOwn ? 'ov-check list-item is-disabled' : 'ov-check list-item'}>
          <input type="checkbox" checked={isPicked} disabled={isOwn} onChange={toggle} />
          <i />
          <QuestionLine question={question} place={this.openBankId ? undefined : activityBankName} />
        </label>
        <Button
          buttonType={3}
          icon="p-icon-eye"
          tooltip={stringFormat(this.lang.bank.previewOf, onOneLine(question.instructions))}
          action={preview}
        />
      </div>
    )
  }
}
