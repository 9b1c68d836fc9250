import { action, makeObservable, observableRef } from 'mobx'
import { askToSave } from '#assignments/frame/askToSave.ts'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { savedInTime } from '#foundation/routing/savedInTime.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import type { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import type { Question } from '../../model/Question.ts'
import { succeeds } from '../../views/succeeds.ts'
import type { SearchChoices } from '../find/ItemBankAdvancedSearchPanel.tsx'
import { type BankItem, ItemBankManager } from './ItemBankManager.ts'

type ItemAction = keyof typeof ASSESSMENT_CONSTANTS.ITEM_ACTIONS

/** One opening of the page: its manager, and what only the screen needs to know. */
export class BankPage {
  readonly manager: ItemBankManager
  readonly params: readonly string[]
  /** The column that a small screen shows: the list, the stage or the preview. */
  column: 'primary' | 'secondary' | 'tertiary'
  /** The preview stands beside the stage. */
  showCollapsible = false
  showActivityTypeSelection = false
  /** The flyouts over the page, the topmost last. */
  promptables: readonly LegacyView[] = []
  /** The search form as it was last sent. */
  searchChoices: SearchChoices | undefined
  /** The teacher has chosen to leave without saving. */
  isGivenUp = false

  constructor(params: readonly string[]) {
    const [first, second] = params
    const isNew = !first || first === 'directory'
    this.params = params
    this.manager = new ItemBankManager(isNew ? { directoryId: second } : { entityId: first })
    this.column = isNew ? 'secondary' : 'primary'
    makeObservable(this, {
      column: observableRef,
      showCollapsible: observableRef,
      showActivityTypeSelection: observableRef,
      promptables: observableRef,
      set: action,
    })
  }

  set(fields: Partial<BankPage>): void {
    Object.assign(this, fields)
  }

  readonly prompt = (panel: LegacyView): void => this.set({ promptables: [...this.promptables, panel] })

  /** With those that it has opened. */
  closePromptable(panel: LegacyView): void {
    const place = this.promptables.indexOf(panel)
    if (place >= 0) this.set({ promptables: this.promptables.slice(0, place) })
  }

  readonly select = (item: BankItem) => this.onStage(this.manager.fetchItem(item))

  readonly handleActivityAdded = (questions: readonly Question[]) =>
    this.onStage(this.manager.handleActivityAdded(questions))

  readonly addQuestion = (typeId: string) => {
    this.set({ showActivityTypeSelection: false })
    return this.onStage(this.manager.addQuestion(typeId))
  }

  /** Whether all is stored now. Where it isn't, the stage shows why. */
  async savePendingChanges(): Promise<boolean> {
    const isSaved = await succeeds(this.manager.savePendingChanges())
    if (!isSaved) this.set({ column: 'secondary' })
    return isSaved
  }

  async handleToolbarActionDidClick(action: ItemAction): Promise<void> {
    const { manager } = this
    const { id } = manager.editingItem
    if (action === 'PREVIEW') {
      manager.waiting.flush()
      this.set({ showCollapsible: !this.showCollapsible, column: this.showCollapsible ? 'secondary' : 'tertiary' })
    } else if (action === 'SAVE') await succeeds(manager.save())
    else if (action === 'COPY') await succeeds(manager.copyQuestion())
    else if (await confirmRemoval(lang.bank.deleteQuestion.title, lang.bank.deleteQuestion.body))
      await succeeds(manager.deleteQuestion(id))
  }

  /** Whether everything is saved, or the teacher gives it up. */
  async mayLeave(): Promise<boolean> {
    if (await savedInTime(this.savePendingChanges())) return true
    const answer = await askToSave()
    this.isGivenUp = answer === 'discard'
    return this.isGivenUp || (answer === 'save' && savedInTime(this.savePendingChanges()))
  }

  /** Whether it has worked or not, the stage has something to show. */
  private async onStage(operation: Promise<unknown>): Promise<void> {
    await succeeds(operation)
    this.set({ column: 'secondary' })
    if (isSmall()) AppRouter.addStep(this.uncover)
  }

  /** The preview lies over the stage, and the stage over the list. */
  private readonly uncover = (): boolean => {
    if (!isSmall() || this.column === 'primary') return false
    if (this.showCollapsible) {
      this.set({ showCollapsible: false, column: 'secondary' })
      AppRouter.addStep(this.uncover)
    } else this.set({ column: 'primary' })
    return true
  }
}

const isSmall = () => BaseComponent.pageResolution === BaseComponent.RESOLUTION.SMALL
