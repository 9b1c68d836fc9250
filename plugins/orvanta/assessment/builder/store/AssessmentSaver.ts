/*
 * Keeps what isn't stored yet in a few containers: merged fields of the assessment and of each
 * section, a set of changed questions, and marks for changed orders. The change methods edit the
 * shown state at once and note what must be sent. Operations queue up in `run`; inside one,
 * `flush` or `saveAll` sends the assessment first, then section fields, questions and orders,
 * because the later requests carry ids that the earlier ones yield. The teacher may go on editing
 * during a request, so a sender clears a note only if it is still the one that was sent.
 */
import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'
import { clearErrors, showNotice } from '#foundation/notices/showNotice.ts'
import { PartsGone } from '#foundation/rest/outliveDeletion.ts'
import { SaveLine } from '#foundation/rest/SaveLine.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { trimQuestion } from '#question-types/rules/trimQuestion.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { AssessmentProperties } from '../../model/Assessment.ts'
import { AssessmentSchema, AssessmentSectionSchema } from '../../model/AssessmentSchema.ts'
import type { SectionProperties } from '../../model/AssessmentSection.ts'
import { isSavedId, isTempId, newTempId } from '../../model/tempIds.ts'
import { copyQuestion } from '../../questions/copyQuestion.ts'
import { isBlank } from '../../questions/isBlank.ts'
import { withoutTempIds } from '../../questions/withoutTempIds.ts'
import { AssessmentController, type AssessmentToSave } from '../../services/AssessmentController.ts'
import { showFailure } from '../../views/showFailure.ts'
import type { AssessmentMapNode, AssessmentState } from './AssessmentState.ts'
import { adoptIds } from './adoptIds.ts'
import type { QuestionListEntry } from './QuestionListEntry.ts'
import type { SectionEntry } from './SectionEntry.ts'

/**
 * Thrown as a bare string, so that `run` can tell it from a real failure: it shows no failure
 * message and doesn't set `hasFailed`.
 */
export const INVALID_QUESTION = 'Question is invalid to save'

/**
 * Knows where the page is ahead of what is stored, and sends that, one request after the other. What a failure has left
 * unsent goes with the next save.
 */
export class AssessmentSaver {
  /** Operations that run or wait. */
  running = 0
  /**
   * Stays true through later operations that succeed, until a whole `flush` has got through.
   */
  hasFailed = false
  /**
   * Each change puts a new object here. A sender can thus compare by identity whether something
   * was added while its request ran.
   */
  private properties: AssessmentProperties | undefined = undefined
  private hasSectionOrder = false
  private readonly sections = observable.map<SectionEntry, SectionProperties>(undefined, { deep: false })
  /**
   * Sent in the order in which they were first changed; changing a question again doesn't move it
   * back.
   */
  private readonly questions = observable.set<QuestionListEntry>(undefined, { deep: false })
  private readonly orders = observable.set<SectionEntry>(undefined, { deep: false })
  /**
   * Read afresh from the state when the line asks. Temporary ids are left out, so `id` is
   * undefined until the assessment has been stored.
   */
  private readonly line = new SaveLine(() => {
    const { assessmentSchema, sections, questionList } = this.state
    const idsOf = (nodes: readonly AssessmentMapNode[]) => nodes.map(({ id }) => id).filter(isSavedId)
    const [id] = [assessmentSchema.id].filter(isSavedId)
    return { id, parts: [...idsOf(sections), ...idsOf(questionList)] }
  })
  private readonly state: AssessmentState
  private readonly onCreated: (id: string) => void

  constructor(state: AssessmentState, onCreated: (id: string) => void) {
    this.state = state
    this.onCreated = onCreated
    makeObservable<this, 'properties' | 'hasSectionOrder'>(this, {
      running: observableRef,
      hasFailed: observableRef,
      properties: observableRef,
      hasSectionOrder: observableRef,
      hasChanges: computed,
      run: action,
      changeAssessment: action,
      changeSection: action,
      changeQuestion: action,
    })
  }

  get hasChanges(): boolean {
    return this.questions.size > 0 || this.hasChangesBesideQuestions
  }

  /**
   * Kept apart from the questions because these changes need a stored assessment even while the
   * only changed question is unfinished.
   */
  private get hasChangesBesideQuestions(): boolean {
    const { properties, hasSectionOrder, sections, orders } = this
    return Boolean(properties || hasSectionOrder || sections.size || orders.size)
  }

  isDirty(entry: QuestionListEntry): boolean {
    return this.questions.has(entry)
  }

  changeAssessment(fields: AssessmentProperties): void {
    Object.assign(this.state.assessmentSchema, fields)
    // Merged, so several changes share one request and the last value wins: title A, then title B,
    // sends B alone.
    this.properties = { ...this.properties, ...fields }
  }

  changeSection(section: SectionEntry, fields: SectionProperties): void {
    Object.assign(section.record, fields)
    this.sections.set(section, { ...this.sections.get(section), ...fields })
  }

  /** A new question from which everything has been taken back is untouched again. */
  changeQuestion(entry: QuestionListEntry): void {
    // Once a request has gone out, the question may be stored although its answer was lost. It
    // then no longer counts as new, even under a temporary id.
    const isNew = isTempId(entry.id) && entry.sentChanges === 0
    // What was written under an earlier type counts too, since changing the type back would bring
    // it up again.
    const isUntouched = isNew && [entry.questionData, ...entry.formerly.values()].every(isBlank)
    if (isUntouched) Object.assign(entry, { isEdited: false, showFaults: false })
    if (entry.isUntouched !== isUntouched) {
      entry.isUntouched = isUntouched
      entry.section.setQuestions(entry.section.questions)
    }
    // Never goes down, even when a change is taken back. `sendQuestion` compares it to learn
    // whether the question changed under way.
    entry.changes++
    this.questions[isUntouched ? 'delete' : 'add'](entry)
  }

  /** Of its questions; without a section, of the sections. */
  changeOrder(section?: SectionEntry): void {
    if (section) this.orders.add(section)
    else this.hasSectionOrder = true
  }

  /** It has been deleted. */
  forget(node: SectionEntry | QuestionListEntry): void {
    if (node.nodeType === 'QUESTION') return void this.questions.delete(node)
    this.sections.delete(node)
    this.orders.delete(node)
    // A question left in the set would still be sent, and would have its deleted section stored
    // again through `provideSection`.
    for (const entry of node.questions) this.questions.delete(entry)
  }

  /**
   * Runs an operation when the earlier ones have ended. The teacher hears of its failure, whoever waits for it: in the words
   * of `failed` if it is no save.
   */
  run<Result>(operation: () => Promise<Result>, failed?: string): Promise<Result> {
    // Counted before its turn comes, so a waiting operation already shows as unsaved.
    this.running++
    const end = action((hasFailed: boolean) => {
      this.running--
      this.hasFailed ||= hasFailed
    })
    return this.line.run(async () => {
      try {
        const result = await operation()
        end(false)
        return result
      } catch (reason) {
        if (reason !== INVALID_QUESTION) showFailure('AssessmentSaver -> run', reason, failed)
        // A deletion that was refused for somebody else's words leaves nothing unsaved.
        end(!failed && reason !== INVALID_QUESTION && !hasError(reason, MESSAGE_KEYS.changedSince))
        throw reason
      }
    })
  }

  /** Sends all changes but those of an open question that is unfinished. */
  async flush(): Promise<void> {
    try {
      await this.outliveDeletion(() => this.sendAll())
    } catch (reason) {
      // Only a refusal for deleted parts gets past this call; any other is thrown again. What
      // remains after the deletions is then sent once more, and a second failure goes to the
      // caller.
      this.followDeletions(reason)
      await this.sendAll()
    }
    if (this.hasFailed) clearErrors()
    runInAction(() => {
      this.hasFailed = false
    })
  }

  /** Stores a change, though another window may have deleted the whole assessment. */
  outliveDeletion<Answer>(store: () => Promise<Answer>): Promise<Answer> {
    return this.line.store(store)
  }

  /**
   * What was deleted in another window, and so refuses every change, goes here too. A question that is being worked on
   * becomes a new one. Throws the refusal if it had another reason.
   */
  followDeletions(refusal: unknown): void {
    if (!(refusal instanceof PartsGone)) throw refusal
    const { state } = this
    const isGone = ({ id }: AssessmentMapNode) => refusal.ids.has(id)
    // Both lists are made before anything changes, because `renew` gives a question another id, by
    // which `isGone` wouldn't find it.
    const questions = state.questionList.filter(isGone)
    const sections = state.sections.filter(isGone)
    runInAction(() => {
      for (const entry of questions) {
        // A renewed question stays in the set of changes, so the sending that follows stores it as
        // a new one.
        if (this.questions.has(entry)) this.renew(entry)
        else entry.section.remove(entry)
      }
      if (questions.some((entry) => this.questions.has(entry))) showNotice({ text: lang.assessmentBuilder.restored })
      // A deleted section goes only if no question is left in it. One that still holds questions
      // stays as their place.
      const isEmpty = (section: SectionEntry) => section.questionCount === 0 && sections.includes(section)
      const left = state.sections.filter((section) => !isEmpty(section))
      // At least one section stays, even if all were deleted and are empty.
      state.setSections(left.length > 0 ? left : state.sections.slice(0, 1))
      // A deleted section that stays gets a temporary id, which makes `requestSection` send it
      // whole, as a new one.
      for (const { record } of state.sections)
        if (sections.some((one) => one.record === record)) record.id = newTempId()
      for (const section of sections) if (!state.sections.includes(section)) this.forget(section)
      if (!state.questionList.some(({ isCurrent }) => isCurrent)) state.setCurrentQuestion()
    })
  }

  private renew(entry: QuestionListEntry): void {
    // The time stamp belonged to the deleted question, so the copy starts without one.
    entry.replace({ ...copyQuestion(entry.questionData, newTempId), lastUpdatedOn: undefined })
    entry.sentChanges = 0
  }

  private async sendAll(): Promise<void> {
    // Looked up anew after each request. A question that was changed while it was being sent is
    // still in the set and is found again, and the open one is passed over if it has become
    // invalid meanwhile.
    const findNext = () => [...this.questions].find((entry) => !entry.isCurrent || entry.isValid)
    // For an unfinished question alone no assessment is made: its teacher may yet give it up.
    if (this.hasChangesBesideQuestions || findNext()) await this.provideAssessment()
    await this.sendProperties()
    // The keys are copied first, because `sendSection` takes entries out of the map during the
    // loop.
    for (const section of [...this.sections.keys()]) await this.sendSection(section)
    for (let entry = findNext(); entry; entry = findNext()) await this.sendQuestion(entry)
    await this.sendOrders()
  }

  /** The same, and an unfinished question is refused: it comes into view with its messages. */
  async saveAll(): Promise<void> {
    // Comes before the check, so an unfinished question holds back nothing but itself.
    await this.flush()
    const entry = this.state.currentQuestion
    if (!entry || entry.isValid) return
    runInAction(() => {
      entry.showFaults = true
      this.state.reveal(entry)
    })
    throw INVALID_QUESTION
  }

  /** The first save of a new assessment, with its first section. */
  async provideAssessment(): Promise<void> {
    const { assessmentSchema: assessment, sections } = this.state
    if (!isSavedId(assessment.id)) await this.createAssessment(assessment.id, assessment.categoryObjectId)
    // A section with `cardData` isn't stored here. It waits until its own changes or one of its
    // questions are sent.
    const [first] = sections
    if (first && !first.cardData && !isSavedId(first.id)) await this.outliveDeletion(() => this.sendSection(first))
  }

  private async createAssessment(draftId: string, parentCategoryObjectId?: string): Promise<void> {
    const { assessmentSchema: assessment } = this.state
    const sent = this.properties
    const { id: _, ...fields } = AssessmentSchema.optimize({ ...assessment, assessmentSections: [] })
    const request = { ...fields, draftId, parentCategoryObjectId }
    const { data } = await AssessmentController.saveAssessmentProperties(request as AssessmentToSave)
    runInAction(() => {
      if (this.properties === sent) this.properties = undefined
      // Later changes are laid over the answer. If title A was sent and the teacher has typed B
      // since, the answer brings A, B stays on show, and `sendProperties` sends it next.
      Object.assign(assessment, data, this.properties)
    })
    this.onCreated(data.id)
  }

  async provideSection(section: SectionEntry): Promise<void> {
    await this.provideAssessment()
    // Checked after the assessment is provided, as that may just have stored this very section.
    if (!isSavedId(section.id)) await this.sendSection(section)
  }

  /** Whether the school has the question. One whose first save has failed is sent again to learn its id. */
  async isKept(entry: QuestionListEntry): Promise<boolean> {
    if (entry.sentChanges > 0 && !isStored(entry)) await this.sendQuestion(entry)
    return isStored(entry)
  }

  private async sendProperties(): Promise<void> {
    const { properties: sent } = this
    if (!sent) return
    const { id, title } = this.state.assessmentSchema
    const single = onlyField(sent)
    if (single) await AssessmentController.saveAssessmentProperty({ id, title, ...single })
    else await AssessmentController.saveAssessmentProperties({ ...sent, id })
    runInAction(() => {
      if (this.properties === sent) this.properties = undefined
    })
  }

  private async sendSection(section: SectionEntry): Promise<void> {
    // Undefined for a new section without noted changes; it is sent all the same, from its record.
    const sent = this.sections.get(section)
    const { data } = await this.requestSection(section, sent)
    runInAction(() => {
      if (this.sections.get(section) === sent) this.sections.delete(section)
      Object.assign(section.record, { id: data.id, assessmentId: this.state.assessmentSchema.id })
      section.setQuestions(section.questions)
    })
  }

  private requestSection({ id, record }: SectionEntry, changes: SectionProperties = {}) {
    const assessmentId = this.state.assessmentSchema.id
    if (!isSavedId(id)) {
      // A new section sends all its fields, not just the changed ones. Its questions are left out,
      // since they have requests of their own.
      const { id: draftId, ...fields } = AssessmentSectionSchema.optimize({ ...record, activities: [] })
      return AssessmentController.saveSectionProperties({ ...(fields as SectionProperties), assessmentId, draftId })
    }
    const single = onlyField(changes)
    if (single) return AssessmentController.saveSectionProperty({ id, ...single })
    // The current title goes along with several changes; a changed title among them overrides it.
    return AssessmentController.saveSectionProperties({ title: record.title, ...changes, id, assessmentId })
  }

  private async sendQuestion(entry: QuestionListEntry): Promise<void> {
    await this.provideSection(entry.section)
    // Read after the wait for the section, so that what was typed during it is included.
    const { changes, section } = entry
    const sent = runInAction(() => {
      // Noted before the request, so that `isKept` can recognise an attempt whose answer never
      // came.
      entry.sentChanges = changes
      return trimQuestion(entry.questionData)
    })
    // Counts only stored questions before it. Behind one stored and one new question it gets 1,
    // not 2.
    const sortSeq = section.questions.slice(0, section.questions.indexOf(entry)).filter(isStored).length
    const draftId = isStored(entry) ? undefined : entry.id
    const { data: saved } = await AssessmentController.saveActivity({ ...withoutTempIds(sent), sortSeq, draftId })
    if (!saved?.id) throw new Error(`The question ${sent.id} was not stored`)
    runInAction(() => {
      // Newer content mustn't be overwritten by the answer, so only ids are taken over. The
      // question stays in the set and is sent again.
      if (entry.changes !== changes) return entry.replace(adoptIds(entry.questionData, sent, saved))
      entry.replace(saved)
      Object.assign(entry, { isEdited: false, showFaults: false })
      this.questions.delete(entry)
    })
  }

  /** The teacher may go on moving while they are sent. */
  private async sendOrders(): Promise<void> {
    const hasStored = ({ questions }: SectionEntry) => questions.some(isStored)
    // A stored question may have been moved into a new section, which needs an id before the order
    // can name it.
    for (const section of [...this.orders].filter(hasStored)) await this.provideSection(section)
    const { hasSectionOrder } = this
    // Left out is a section that has no id yet but holds a stored question; its mark stays for the
    // next save. One without stored questions has no order to send, and its mark is just removed.
    const orders = [...this.orders].filter((section) => isSavedId(section.id) || !hasStored(section))
    const order = orders.flatMap(({ id: assessmentSectionId, questions }) =>
      questions
        .filter(isStored)
        .map(({ id, record }, sortSeq) => ({ id, sortSeq, assessmentSectionId, levelId: record.level?.id })),
    )
    const sectionOrder = this.state.sections.map(({ id }, sortSeq) => ({ id, sortSeq }))
    // Cleared before the requests, so that a move made while they run sets a fresh mark that
    // nothing here removes. A failure puts the old marks back.
    runInAction(() => {
      for (const section of orders) this.orders.delete(section)
      this.hasSectionOrder = false
    })
    try {
      if (order.length > 0) await AssessmentController.updateActivityOrdering(order)
      if (hasSectionOrder) await AssessmentController.updateSectionOrdering(sectionOrder)
    } catch (error) {
      runInAction(() => {
        for (const section of orders) this.orders.add(section)
        this.hasSectionOrder ||= hasSectionOrder
      })
      throw error
    }
  }
}

const isStored = ({ id }: QuestionListEntry) => isSavedId(id)

/**
 * Gives `{ property: 'title', value: 'A' }` for `{ title: 'A' }`, and undefined for no field or
 * for several, which sends the caller to the request for many.
 */
function onlyField(fields: object): { property: string; value: unknown } | undefined {
  const [first, second] = Object.entries(fields)
  return first && !second ? { property: first[0], value: first[1] } : undefined
}
