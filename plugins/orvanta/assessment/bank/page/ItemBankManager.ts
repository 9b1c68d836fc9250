import { action, autorun, makeObservable, observableRef } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'
import { clearErrors, showNotice } from '#foundation/notices/showNotice.ts'
import { PartsGone } from '#foundation/rest/outliveDeletion.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { SaveLine } from '#foundation/rest/SaveLine.ts'
import { changedFields } from '#foundation/utils/changedFields.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import type { Fault } from '#question-types/rules/Fault.ts'
import type { UserSelection } from '#tenant-server/contract/itemBanks.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { Question } from '../../model/Question.ts'
import { isTempId, newTempId } from '../../model/tempIds.ts'
import { copyQuestion } from '../../questions/copyQuestion.ts'
import { hasArrived, type LeftQuestion } from '../../questions/LeftQuestion.ts'
import { AssessmentController } from '../../services/AssessmentController.ts'
import { showFailure } from '../../views/showFailure.ts'
import { validateItem } from '../answers/validateItem.ts'
import { WaitingChanges } from '../answers/WaitingChanges.ts'
import { getPendingChanges, newQuestion, openQuestion } from '../detail/editedQuestion.ts'
import { type ActivityBank, ActivityBankSchema } from '../services/ActivityBank.ts'
import { AssessmentPropertiesService } from '../services/AssessmentPropertiesService.ts'
import { ItemBankService } from '../services/ItemBankService.ts'
import { QuestionPages, type QuestionSearch } from '../services/QuestionPages.ts'
import { findBankFaults } from './findBankFaults.ts'
import { type Editors, followEditors } from './followEditors.ts'

/** What the tree offers for editing: the bank's own properties, or a question. */
export type BankItem = ActivityBank | Question

export const isQuestion = (item: BankItem): item is Question => 'activityType' in item

/** The question of a bank on the stage while it isn't saved. */
const drafts = new TabDrafts<LeftQuestion>('bank-question')

/** What a failed check rejects with: the teacher has been told. */
const TOLD = { hideToaster: true }

/**
 * One opening of a bank: its list, the entry that is being edited, and who else is at work. Operations run one after
 * another. They tell of their failures themselves, and then reject.
 */
export class ItemBankManager {
  readonly waiting = new WaitingChanges()
  status: 'loading' | 'ready' | 'denied' | 'failed'
  /** The bank as it is stored. */
  entity: ActivityBank
  editingItem: BankItem
  /** The same record as `editingItem` for as long as nothing has been changed. */
  savedItem: BankItem
  /** What has gone out last. Whether it has arrived, the page may never hear. */
  sentItem: BankItem | undefined = undefined
  /** The entry that was pressed last, until it has been read. Of several quick presses only that one counts. */
  openingId: string | undefined = undefined
  /** Counts the entries that were put on the stage. A save puts none, though it may change the id. */
  openings = 0
  /** What the last check has marked. The bank's own form only asks whether there is any. */
  invalidOptions: readonly Fault[] = []
  activityPage = new QuestionPages()
  searchInProgress = false
  userSelection: readonly UserSelection[] = []
  /** A colleague has held the entry since it was read. */
  isStale = false
  saveState: 'idle' | 'saving' | 'failed' = 'idle'
  private readonly entityId: string | undefined
  private editors: Editors | undefined
  private readonly kept = drafts.forForm()
  private readonly line = new SaveLine(() => {
    const { entity, editingItem } = this
    return { id: entity.objectId, parts: isQuestion(editingItem) && !isTempId(editingItem.id) ? [editingItem.id] : [] }
  })

  constructor({ entityId, directoryId }: { entityId?: string; directoryId?: string }) {
    const { objectType } = ActivityBankSchema({})
    const blank = { id: newTempId(), objectType, name: '', parentCategoryObjectId: directoryId }
    this.entityId = entityId
    this.status = entityId ? 'loading' : 'ready'
    this.entity = this.editingItem = this.savedItem = blank
    makeObservable<this, 'set'>(this, {
      status: observableRef,
      entity: observableRef,
      editingItem: observableRef,
      savedItem: observableRef,
      sentItem: observableRef,
      openingId: observableRef,
      openings: observableRef,
      invalidOptions: observableRef,
      activityPage: observableRef,
      searchInProgress: observableRef,
      userSelection: observableRef,
      isStale: observableRef,
      saveState: observableRef,
      set: action,
    })
  }

  get isNewItemBank(): boolean {
    return !this.entity.objectId
  }

  get isModified(): boolean {
    return this.editingItem !== this.savedItem || this.waiting.size > 0
  }

  /** The colleague who was first at an entry. */
  holderOf(id: string): string | undefined {
    return this.userSelection.find(({ itemId }) => itemId === id)?.name
  }

  async open(): Promise<void> {
    const { entityId } = this
    if (!entityId || this.status === 'ready') return
    const activityPage = new QuestionPages({ filter: { itemBanks: [entityId] } })
    this.set({ status: 'loading', activityPage })
    try {
      const [entity] = await Promise.all([ItemBankService.getActivityBank(entityId), activityPage.loadMore()])
      this.show(entity)
      const draft = entity.editAccess ? await this.findLeft() : undefined
      if (draft) {
        this.show(draft)
        this.edit((question: Question) => ({ ...question }))
      }
      this.set({ status: entity.editAccess ? 'ready' : 'denied' })
    } catch (error) {
      ErrorLog.warn('ItemBankManager -> open', error)
      this.set({ status: isDenied(error) ? 'denied' : 'failed' })
    }
  }

  /** Until it is ended, what is written in a question outlasts the page: tablets throw it away in the background. */
  keepQuestion(): () => void {
    const stopKeeping = autorun(() => {
      const { editingItem } = this
      if (!isQuestion(editingItem) || !this.isModified) return this.kept.end()
      this.kept.keep(this.draftKey, { ...editingItem, isSent: editingItem === this.sentItem })
    })
    return () => {
      stopKeeping()
      this.kept.end()
    }
  }

  /** The function that it gives back leaves the channel, once what is being saved has arrived. */
  joinEditors(bankId: string): () => void {
    const editors = followEditors(bankId, () => this.editingItem.id, this.handleUserSelection, this.catchUp)
    this.editors = editors
    return () => void this.line.ended().then(editors.leave)
  }

  readonly handleUserSelection = (userSelection: readonly UserSelection[]): void => {
    this.set({ userSelection })
    if (this.holderOf(this.editingItem.id)) this.set({ isStale: true })
    else if (this.isStale) this.inTurn(() => this.readAfresh(), lang.bank.failures.open).catch(() => {})
  }

  /** The bank was out of sight or reach for a while, and may have been changed unseen. */
  readonly catchUp = (): Promise<void> => {
    const readQuestion = async () => {
      const known = this.savedItem
      if (!isQuestion(known) || isTempId(known.id) || this.isModified) return
      const fresh = await this.read(known)
      if (this.isModified || (fresh && isQuestion(fresh) && fresh.lastUpdatedOn === known.lastUpdatedOn)) return
      this.show(fresh ?? this.entity)
    }
    // What is on show stays, and nobody has asked for this: a failure needs no word.
    const log = (error: unknown) => ErrorLog.warn('ItemBankManager -> catchUp', error)
    return this.inTurn(() => readQuestion().then(this.activityPage.refresh).catch(log))
  }

  /** Changes the entry on the stage. What was typed a moment ago goes in first, while its row is still in its place. */
  readonly edit = <Item extends BankItem>(change: (item: Item) => Item): void => {
    this.waiting.flush()
    // Only the form of the entry on the stage calls this.
    this.set({ editingItem: change(this.editingItem as Item), invalidOptions: [] })
  }

  /** Resolves with the saved record, or with nothing where nothing was changed. */
  savePendingChanges(): Promise<BankItem | undefined> {
    return this.inTurn(() => this.saveAll())
  }

  /** Also stores a new entry that has not been touched. */
  save(): Promise<BankItem | undefined> {
    return this.inTurn(() => (isTempId(this.editingItem.id) ? this.saveProperty() : this.saveAll()))
  }

  /** Puts the bank's properties or a question on the stage, as the school has it now. */
  fetchItem(item: BankItem): Promise<void> {
    this.set({ openingId: item.id })
    const isWanted = () => this.openingId === item.id
    return this.inTurn(async () => {
      if (!isWanted()) return
      if (item.id === this.editingItem.id) return this.isStale ? this.readAfresh() : undefined
      await this.saveAll()
      const wasHeld = Boolean(this.holderOf(item.id))
      const fresh = await this.read(item)
      // The teacher may have written on meanwhile.
      await this.saveAll()
      if (fresh) this.show(fresh, wasHeld)
    }, lang.bank.failures.open).finally(() => isWanted() && this.set({ openingId: undefined }))
  }

  addQuestion(typeId: string): Promise<void> {
    return this.inTurn(async () => {
      await this.saveAll()
      await this.endSearch()
      this.show(newQuestion(typeId, this.entity.id))
    })
  }

  /** Takes in questions that have been stored in the bank, and shows the first. */
  handleActivityAdded(questions: readonly Question[]): Promise<void> {
    return this.inTurn(() => this.takeIn(questions))
  }

  copyQuestion(): Promise<void> {
    const { id } = this.editingItem
    return this.inTurn(async () => {
      await (isTempId(this.editingItem.id) ? this.saveProperty() : this.saveAll())
      const { data } = await this.line.store(() => AssessmentController.cloneQuestion({ id: this.storedIdOf(id) }))
      await this.takeIn([data])
    }, lang.bank.failures.copy)
  }

  /** The one on the stage, unless told otherwise: another may be on its way there. Then its neighbour is chosen. */
  deleteQuestion(wishedId = this.editingItem.id): Promise<void> {
    return this.inTurn(async () => {
      const id = this.storedIdOf(wishedId)
      const seen = [this.savedItem, ...this.activityPage.data].find((item) => item.id === id)
      const lastUpdatedOn = seen && isQuestion(seen) ? seen.lastUpdatedOn : undefined
      if (!isTempId(id))
        await this.line
          .store(() => AssessmentController.deleteQuestion({ id, lastUpdatedOn }))
          .catch(async (reason) => {
            if (reason instanceof PartsGone) return
            if (hasError(reason, MESSAGE_KEYS.changedSince)) await this.showStored(id)
            throw reason
          })
      if (id === this.editingItem.id) await this.showNeighbourOf(id)
      else this.activityPage.remove(id)
    }, lang.bank.failures.delete)
  }

  /** Without a search the list is the whole bank again. */
  search(search?: QuestionSearch): Promise<void> {
    const filter = { ...search?.filter, itemBanks: [this.entity.id], includedAssessments: false }
    const activityPage = new QuestionPages({ query: search?.query, filter })
    this.set({ activityPage, searchInProgress: Boolean(search) })
    return activityPage.loadMore()
  }

  /** As somebody else has left it. */
  private async showStored(id: string): Promise<void> {
    const stored = await AssessmentPropertiesService.getQuestionProperties({ id })
    if (id === this.editingItem.id) this.show(stored)
    else this.activityPage.replace(stored)
  }

  private async findLeft(): Promise<Question | undefined> {
    const draft = drafts.get(this.draftKey)
    if (!draft) return undefined
    const { isSent, ...left } = draft
    const findStored = () => (isTempId(left.id) ? this.findMade(left.id) : this.read(left))
    if (!isSent || !hasArrived(left, await findStored())) return left
    drafts.delete(this.draftKey)
    return undefined
  }

  private get draftKey(): string {
    return `${PageUser.id} ${this.entity.objectId}`
  }

  /** By the id that it had before it was stored. */
  private findMade(id: string): Question | undefined {
    return this.activityPage.data.find(({ draftId }) => draftId === id)
  }

  private storedIdOf(id: string): string {
    return this.findMade(id)?.id ?? id
  }

  private async endSearch(): Promise<void> {
    if (this.searchInProgress) await this.search()
  }

  private async takeIn(questions: readonly Question[]): Promise<void> {
    const [first] = questions
    if (!first) return
    await this.endSearch()
    this.activityPage.add(questions)
    await this.saveAll()
    this.show(first)
  }

  private async showNeighbourOf(id: string): Promise<void> {
    const { data } = this.activityPage
    const place = data.findIndex((question) => question.id === id)
    const neighbour = data[place + 1] ?? data[place - 1]
    this.activityPage.remove(id)
    const fresh = neighbour && (await this.read(neighbour).catch(() => undefined))
    this.show(fresh ?? this.entity)
  }

  /** Nothing for a question that has been deleted. */
  private async read(item: BankItem): Promise<BankItem | undefined> {
    if (!isQuestion(item)) return ItemBankService.getActivityBank(item.id)
    try {
      return await AssessmentPropertiesService.getQuestionProperties(item)
    } catch (error) {
      if (!isDenied(error)) throw error
      showNotice({ text: lang.bank.failures.gone })
      this.activityPage.remove(item.id)
      return undefined
    }
  }

  /** What the teacher had written before the colleague came stays as it is. */
  private async readAfresh(): Promise<void> {
    if (!this.isStale || this.holderOf(this.editingItem.id)) return
    if (this.isModified) this.set({ isStale: false })
    else this.show((await this.read(this.editingItem)) ?? this.entity)
  }

  private show(stored: BankItem, isStale = false): void {
    const item = isQuestion(stored) ? openQuestion(stored) : stored
    this.waiting.drop()
    if (isQuestion(stored)) this.activityPage.replace(stored)
    else this.set({ entity: stored })
    const openings = this.openings + 1
    this.set({ editingItem: item, savedItem: item, openings, isStale, invalidOptions: [], saveState: 'idle' })
    this.editors?.announce()
    this.handleUserSelection(this.userSelection)
  }

  /** Goes on until nothing has been typed since the last save began. */
  private async saveAll(): Promise<BankItem | undefined> {
    let saved: BankItem | undefined
    for (this.waiting.flush(); this.isModified; this.waiting.flush()) saved = await this.saveProperty()
    return saved
  }

  private async saveProperty(): Promise<BankItem> {
    this.waiting.flush()
    const sent = this.editingItem
    this.check(sent)
    this.set({ saveState: 'saving', sentItem: sent })
    try {
      const saved = isQuestion(sent)
        ? await this.line.store(() => this.saveQuestion(sent)).catch((reason) => this.restoreQuestion(sent, reason))
        : await this.line.store(() => this.saveBank(sent))
      this.waiting.flush()
      const { editingItem: now } = this
      const kept = isQuestion(saved) ? placeOf(saved, sent as Question, now as Question) : { id: saved.id }
      this.set({
        savedItem: saved,
        editingItem: now === sent ? saved : { ...now, ...kept },
        saveState: 'idle',
      })
      this.editors?.announce()
      clearErrors()
      return saved
    } catch (error) {
      this.set({ saveState: 'failed' })
      showFailure('ItemBankManager -> saveProperty', error)
      throw { ...TOLD, cause: error }
    }
  }

  private check(item: BankItem): void {
    const complaint = isQuestion(item) ? validateItem(item) : validateBank(item)
    if (!complaint) return
    this.set({ invalidOptions: complaint.marks })
    if (complaint.notice) showNotice(complaint.notice)
    throw TOLD
  }

  private async saveQuestion(question: Question): Promise<Question> {
    const saved = await AssessmentPropertiesService.saveProperties(getPendingChanges(question))
    if (isTempId(question.id)) this.activityPage.add([saved])
    else this.activityPage.replace(saved)
    return openQuestion(saved)
  }

  /** A colleague, or another window, has deleted what is being written: it becomes a new question. */
  private async restoreQuestion(sent: Question, refusal: unknown): Promise<Question> {
    if (!(refusal instanceof PartsGone)) throw refusal
    const saved = await this.saveQuestion({ ...copyQuestion(sent, newTempId), lastUpdatedOn: undefined })
    this.activityPage.remove(sent.id)
    showNotice({ text: lang.assessmentBuilder.restored })
    return saved
  }

  private async saveBank({ id, ...bank }: ActivityBank): Promise<ActivityBank> {
    const sent = isTempId(id) ? { ...bank, draftId: id } : { ...changedFields(bank, this.entity), id }
    const entity = await ItemBankService.saveActivityBank(sent, bank.parentCategoryObjectId)
    this.set({ entity })
    return entity
  }

  private inTurn<Result>(operation: () => Promise<Result>, failure?: string): Promise<Result> {
    return this.line.run(operation).catch((error) => {
      if (!Object(error).hideToaster) showFailure('ItemBankManager', error, failure)
      throw error
    })
  }

  private set(fields: Partial<ItemBankManager>): void {
    Object.assign(this, fields)
  }
}

const isDenied = (error: unknown) => hasError(error, MESSAGE_KEYS.accessDenied)

/** What a save has settled about a question that was written on meanwhile. */
function placeOf(saved: Question, sent: Question, now: Question): Partial<Question> & { id: string } {
  const { id, lastUpdatedOn, activityBankId, passage, passageId } = saved
  return { id, lastUpdatedOn, activityBankId, ...(now.passageId === sent.passageId && { passage, passageId }) }
}

function validateBank(bank: ActivityBank): ReturnType<typeof validateItem> {
  if (!Object.values(findBankFaults(bank)).some(Boolean)) return undefined
  const text = lang.assessment.builder.toasters.saving.questions.fail
  return { marks: [{ code: 'noText' }], notice: { type: 'error', text, timeout: 5000 } }
}
