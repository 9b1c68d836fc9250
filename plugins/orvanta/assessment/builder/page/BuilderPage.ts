import { action, autorun, makeObservable, observableRef, reaction, runInAction } from 'mobx'
import { oneRun } from '#foundation/events/oneRun.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { savedInTime } from '#foundation/routing/savedInTime.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { prepareQuestions } from '#question-types/registry/QuestionTypeRegistry.tsx'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { Passage } from '../../model/Question.ts'
import { MultipleChoice } from '../../model/QuestionTypes.ts'
import { isSavedId } from '../../model/tempIds.ts'
import { hasArrived, type LeftQuestion } from '../../questions/LeftQuestion.ts'
import { shellService } from '../../services/sendRequest.ts'
import { PassageStore } from '../../views/passages/PassageStore.ts'
import { succeeds } from '../../views/succeeds.ts'
import { AssessmentBuilderStore } from '../store/AssessmentBuilderStore.ts'
import type { AssessmentMapNode } from '../store/AssessmentState.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'
import type { SectionEntry } from '../store/SectionEntry.ts'
import type { PrintOption } from './guests.ts'
import { Multiselection } from './Multiselection.ts'

export type Dialog =
  | { kind: 'properties'; tab?: 'deliverySettings' }
  | { kind: 'questionProperties'; entry: QuestionListEntry }
  | { kind: 'sectionProperties' | 'import'; section: SectionEntry }
  | { kind: 'delete'; nodes: AssessmentMapNode[] }
  | { kind: 'printProperties' | 'preview' | 'editOrDeliver' }
  /** Something can't go on before changes are saved or given up. */
  | { kind: 'exit'; proceed: () => unknown; stay: () => unknown }

/** The open question of an assessment while it isn't saved. */
const drafts = new TabDrafts<LeftQuestion>('question')
/** The passage that is being written there, and for which question. */
const passageDrafts = new TabDrafts<{ passage: Partial<Passage>; questionId?: string }>('passage', {
  staysOnDevice: true,
})

/** One opening of the builder: its stores, and what only the screen needs to know. */
export class BuilderPage {
  readonly store = new AssessmentBuilderStore()
  readonly passages = new PassageStore()
  readonly selection = new Multiselection(this.store)
  readonly params: readonly string[]
  /** It edits a file of the desktop shell. */
  readonly isLocalApp: boolean
  loading = true
  /** Why it can't be shown. */
  failure: string | undefined = undefined
  dialog: Dialog | undefined = undefined
  showsPassages = false
  printOption: PrintOption | undefined = undefined
  /** The file lacks changes that the working copy has. */
  isFileBehind = false
  /** What it is busy with beside saving, in words. */
  activity: string | undefined = undefined
  /** The teacher has chosen to leave without saving. */
  isGivenUp = false
  private opening: Promise<void> | undefined
  /** The question for which a new passage was begun; another may be open when it is stored. */
  private passageFor: QuestionListEntry | undefined
  private readonly draftId = generateHouseId()
  private readonly kept = drafts.forForm()
  private readonly keptPassage = passageDrafts.forForm()

  constructor(params: readonly string[], isLocalApp: boolean) {
    this.params = params
    this.isLocalApp = isLocalApp
    makeObservable(this, {
      loading: observableRef,
      failure: observableRef,
      dialog: observableRef,
      showsPassages: observableRef,
      printOption: observableRef,
      isFileBehind: observableRef,
      activity: observableRef,
      set: action,
    })
  }

  get disableExit(): boolean {
    return this.params.includes('google-drive-referrer')
  }

  get hasUnsavedWork(): boolean {
    const { hasChanges, running } = this.store.saver
    return hasChanges || running > 0 || this.passages.currentPassageDirty
  }

  /**
   * What is in none of the assessment's fields yet: the passage that is being written. It is one of its own, as questions
   * hold the earlier text of another.
   */
  get draft(): { passages: Partial<Passage>[] } | undefined {
    const { currentPassage, currentPassageDirty } = this.passages
    if (!currentPassageDirty) return undefined
    const title = currentPassage?.title?.trim() || lang.assessmentPassage.passagePanel.untitled
    const { passages = [] } = this.store.assessmentSchema
    return { passages: [...passages, { ...currentPassage, id: this.draftId, title }] }
  }

  /** The open question, when only that keeps everything from being saved. */
  get unfinished(): QuestionListEntry | undefined {
    const { currentQuestion, saver } = this.store
    return currentQuestion?.isValid || saver.hasFailed ? undefined : currentQuestion
  }

  /** That of the current question. */
  get currentPassageId(): string | undefined {
    return passageIdOf(this.store.currentQuestion)
  }

  set(fields: Partial<BuilderPage>): void {
    Object.assign(this, fields)
  }

  readonly show = (dialog: Dialog): void => this.set({ dialog })
  readonly closeDialog = (): void => this.set({ dialog: undefined })

  /** Loads once; after a failure it tries again. */
  open(): Promise<void> {
    this.opening ??= this.load().catch((error) => {
      ErrorLog.warn('BuilderPage -> open', error)
      const { denied, failed } = lang.assessmentBuilder.loadFailure
      const isDenied = [MESSAGE_KEYS.accessDenied, 'error.lesson.invalidLessonId'].some((key) => hasError(error, key))
      this.opening = undefined
      this.set({ loading: false, failure: isDenied ? denied : failed })
    })
    return this.opening
  }

  /** Until it is ended, what is being written outlasts the page: tablets throw it away in the background. */
  keepUnsaved(): () => void {
    const stopKeepingPassage = autorun(() => {
      const { currentPassage: passage, currentPassageDirty } = this.passages
      if (!passage || !currentPassageDirty) return this.keptPassage.end()
      this.keptPassage.keep(this.draftKey, { passage, questionId: this.passageFor?.id })
    })
    const stopKeeping = autorun(() => {
      const { currentQuestion: open, saver } = this.store
      // An untouched one is kept for the passage that was begun for it.
      const isAwaiting = this.passages.currentPassageDirty && open === this.passageFor && open?.isUntouched
      if (!open || !(isAwaiting || saver.isDirty(open))) return this.kept.end()
      this.kept.keep(this.draftKey, { ...open.questionData, isSent: open.sentChanges === open.changes })
    })
    return () => {
      stopKeeping()
      stopKeepingPassage()
      this.kept.end()
      this.keptPassage.end()
    }
  }

  /**
   * While the browser asks, the school may already get the question. Of a new assessment, whose parts go out one after the
   * other, it would get no more than the name. A passage waits on the device.
   */
  readonly handleUnload = (): void => {
    if (isSavedId(this.store.assessmentSchema.id)) void succeeds(this.store.saveActivity())
  }

  /** The teacher has come back from another window. */
  readonly catchUp = async (): Promise<void> => {
    if (this.isLocalApp || this.loading || this.dialog || this.selection.isOn || this.hasUnsavedWork) return
    await this.store.catchUp().catch((error) => ErrorLog.warn('BuilderPage -> catchUp', error))
  }

  /** Whether everything is stored now. Where it isn't, the teacher has been told. */
  async save(): Promise<boolean> {
    // A save may know nothing of the latest words.
    while (this.passages.currentPassageDirty) if (!(await this.savePassage())) return false
    return succeeds(this.store.saveActivity())
  }

  /** Whether everything is stored now, or the teacher goes on without that. Whoever asks meanwhile gets the same answer. */
  readonly mayGoOn = oneRun(() => this.saveOrAsk())

  private async saveOrAsk(): Promise<boolean> {
    if (await savedInTime(this.save())) return true
    const { promise, resolve } = withResolvers<boolean>()
    this.show({ kind: 'exit', proceed: () => resolve(true), stay: () => resolve(false) })
    return promise
  }

  /** For what needs a question: the teacher is told where none has been stored. */
  requireQuestions(): boolean {
    const hasSome = this.store.questionList.some(({ id }) => isSavedId(id))
    if (!hasSome) showNotice({ text: lang.assessmentBuilder.noQuestions })
    return hasSome
  }

  /** A second wish while the first is on its way would store a new passage twice. */
  readonly savePassage = oneRun(() => this.storePassage())

  private async storePassage(): Promise<boolean> {
    if (!(await succeeds(this.store.saveAssessment()))) return false
    const { id: assessmentId } = this.store.assessmentSchema
    const { currentPassage: written } = this.passages
    const isReader = (entry: QuestionListEntry) =>
      written?.id ? passageIdOf(entry) === written.id : entry === this.passageFor
    const readers = this.store.questionList.filter(isReader)
    const passage = await this.passages.savePassage({ ...written, assessmentId })
    if (!passage) return false
    this.store.replacePassage(passage.id, passage)
    // One that had been deleted elsewhere has a new id, too.
    if (passage.id !== written?.id) {
      for (const entry of readers) this.attachPassage(passage, entry)
    }
    if (this.currentPassageId !== passage.id) this.passages.getPassage(this.currentPassageId)
    return true
  }

  readonly beginPassage = (): void => {
    this.passageFor = this.store.currentQuestion
    this.passages.begin()
  }

  /** Without a passage, the question has none. */
  readonly attachPassage = (passage?: Passage, entry = this.store.currentQuestion): void => {
    if (!entry || !this.store.questionList.includes(entry) || entry.record.isProtected) return
    if ((entry.record.passage?.id || undefined) === passage?.id) return
    this.store.changeQuestion(entry, { passage, passageId: passage?.id })
  }

  /** What a press on a row of either tree does. */
  readonly handleTreeNodeDidSelect = async (node: AssessmentMapNode): Promise<boolean> => {
    if (this.selection.isOn) this.selection.toggle(node)
    else if (node.nodeType === 'QUESTION') return node.isCurrent || succeeds(this.store.selectQuestion(node))
    return false
  }

  /** The dialog opens only where the import can follow. */
  async openImport(section: SectionEntry): Promise<void> {
    if (await succeeds(this.store.saveActivity())) this.show({ kind: 'import', section })
  }

  private async load(): Promise<void> {
    const { store, isLocalApp } = this
    const [first = '', second = ''] = this.params
    this.set({ loading: true, failure: undefined })
    store.setLocalAppStatus(isLocalApp)
    if (first === 'directory' || !first) {
      // Otherwise all could be written, and nothing saved.
      if (!isLocalApp && !UserStore.hasPermission('ASSESSMENT_ACCESS')) throw MESSAGE_KEYS.accessDenied
      // The school may have it, although the answer to its first save was lost with the page.
      store.createAssessment(second || undefined, drafts.get(this.draftKey)?.assessmentId)
    } else await (first === 'lesson' ? store.getLBA(second) : store.loadAssessment(first))
    if (store.assessmentSchema.editAccess === false) throw MESSAGE_KEYS.accessDenied
    const draft = isLocalApp ? undefined : drafts.get(this.draftKey)
    if (draft) this.goOn(draft)
    if (!isLocalApp) this.goOnWithPassage()
    if (this.hasUnsavedWork && store.currentQuestion) store.reveal(store.currentQuestion)
    if (isLocalApp) this.handOverToShell()
    await prepareQuestions([MultipleChoice.id, ...store.questionList.map(({ questionType }) => questionType)])
    this.set({ loading: false })
  }

  private goOn({ isSent, ...left }: LeftQuestion): void {
    if (isSent && hasArrived(left, this.store.questionFromList(left.id)?.record)) drafts.delete(this.draftKey)
    else this.store.goOn(left)
  }

  private goOnWithPassage(): void {
    const left = passageDrafts.get(this.draftKey)
    if (!left) return
    this.passageFor = this.store.questionFromList(left.questionId)
    if (this.passageFor && !this.store.saver.hasChanges) void this.store.selectQuestion(this.passageFor)
    this.passages.edit(left.passage)
    this.passages.change({})
    this.set({ showsPassages: true })
  }

  private get draftKey(): string {
    const { id } = this.store.assessmentSchema
    return `${UserStore.userId()} ${isSavedId(id) ? id : this.params.join('/')}`
  }

  private handOverToShell(): void {
    const shell = shellService()
    shell.setStore(this.store, { reaction, runInAction }, () => this.draft)
    const lookAtFile = () => this.set({ isFileBehind: shell.isDirty() === true })
    reaction(() => [this.hasUnsavedWork, this.activity, this.passages.loading], lookAtFile, { fireImmediately: true })
    if (this.store.assessmentSchema.canUpload) this.show({ kind: 'editOrDeliver' })
  }
}

const passageIdOf = (entry?: QuestionListEntry) => entry?.record.passage?.id || entry?.record.passageId
