import { action, makeObservable, observableRef, runInAction } from 'mobx'
import { DEFAULT_ASSESSMENT_TYPE_ID } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import type { PageHistory } from '#foundation/routing/withHistory.tsx'
import { cardsLeft } from '#lesson/model/cardsLeft.ts'
import { decodeComponentType } from '#lesson/model/decodeCard.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import type { Assessment, AssessmentProperties } from '../../model/Assessment.ts'
import type { AssessmentSection, SectionProperties } from '../../model/AssessmentSection.ts'
import type { Passage, Question, RefCode } from '../../model/Question.ts'
import { isSavedId, newTempId } from '../../model/tempIds.ts'
import { beforeConversion } from '../../questions/beforeConversion.ts'
import { convertQuestionToType } from '../../questions/convertQuestionToType.ts'
import { copyQuestion } from '../../questions/copyQuestion.ts'
import { ActivityController, type RandomDraw } from '../../services/ActivityController.ts'
import { AssessmentController } from '../../services/AssessmentController.ts'
import { config } from '../../services/sendRequest.ts'
import { AssessmentSaver } from './AssessmentSaver.ts'
import { type AssessmentMapNode, AssessmentState } from './AssessmentState.ts'
import { processLBA } from './processLBA.ts'
import { QuestionListEntry } from './QuestionListEntry.ts'
import type { SectionEntry } from './SectionEntry.ts'
import * as edits from './structureEdits.ts'

const assessmentType = { id: DEFAULT_ASSESSMENT_TYPE_ID }

/**
 * Makes every change to the assessment that is being built. An operation that fails has told the teacher itself, and
 * rejects for those who go on after it.
 */
export class AssessmentBuilderStore extends AssessmentState {
  readonly saver = new AssessmentSaver(this, (id) => this.showAddress(id))
  /** The lesson that the assessment belongs to. */
  lesson: Lesson | undefined
  /** The question whose properties were copied. */
  clipboard: QuestionListEntry | null = null
  private history: PageHistory | undefined

  constructor() {
    super()
    makeObservable(this, {
      clipboard: observableRef,
      copyQuestionProperties: action,
      updateQuestion: action,
      goOn: action,
      changeQuestionType: action,
      changeQuestion: action,
      replacePassage: action,
    })
  }

  get isLBA(): boolean {
    return this.lesson !== undefined
  }

  get isNewAssessment(): boolean {
    return !isSavedId(this.assessmentSchema.id)
  }

  /** False while a save runs and after one has failed; unset while changes wait for theirs. */
  get isSaved(): boolean | undefined {
    const { running, hasFailed, hasChanges } = this.saver
    if (running > 0 || hasFailed) return false
    return hasChanges ? undefined : true
  }

  setHistoryContext(history: PageHistory | undefined): void {
    this.history = history
  }

  setLocalAppStatus(isLocalApp: boolean): void {
    config.isLocalApp = isLocalApp
  }

  /** Nothing is stored before its first change. One that was begun before goes on under its `id`. */
  createAssessment(folderId?: string, id = newTempId()): void {
    const { assessmentTitle: title } = lang.assessmentBuilder.defaultContent.createAssessment
    const assessmentSections = [firstSection()]
    this.show({ id, title, assessmentType, scored: true, categoryObjectId: folderId, assessmentSections })
  }

  async loadAssessment(id: string): Promise<void> {
    const { data } = await AssessmentController.fullyLoadedAssessment(id)
    if (data.lessonId) return this.getLBA(data.lessonId)
    this.show(withSection(data))
  }

  /** Another window may have changed the assessment. It is shown afresh, unless something is being written here. */
  async catchUp(): Promise<void> {
    const { assessmentSchema: shown, saver } = this
    const isAtRest = () => {
      const isWriting = saver.hasChanges || saver.running > 0
      return this.assessmentSchema === shown && !this.isNewAssessment && !isWriting
    }
    if (!isAtRest()) return
    const lesson = this.lesson && (await readLesson(this.lesson.id))
    const { data } = await AssessmentController.fullyLoadedAssessment(shown.id)
    const found = lesson ? processLBA(lesson, data, shown) : withSection(data)
    const isSame = versionOf(found) === versionOf(shown) && lesson?.revision === this.lesson?.revision
    if (!isAtRest() || isSame) return
    this.lesson = lesson
    this.follow(found, lesson?.cards)
  }

  /** Opens the assessment of a lesson, which is made if there is none. */
  async getLBA(lessonId: string): Promise<void> {
    const lesson = await readLesson(lessonId)
    const fields = { lessonId, title: lesson.name, assessmentType }
    const { id } = lesson.assessment?.id
      ? lesson.assessment
      : (await AssessmentController.saveAssessmentProperties(fields)).data
    const { data } = await AssessmentController.fullyLoadedAssessment(id)
    this.lesson = lesson
    this.show(processLBA(lesson, data), lesson.cards)
    const cardId = cardsLeft.get(lessonId)
    const [first] = this.sections.find(({ record }) => record.cardId === cardId)?.questions ?? []
    if (!first) return
    this.open(first)
    this.reveal(first)
  }

  /** Stores a new assessment, even one without a change. */
  saveAssessment(): Promise<void> {
    return this.saver.run(() => this.saver.provideAssessment())
  }

  /** Saves the current question, and all that an earlier failure has left unsaved. */
  saveActivity(): Promise<void> {
    return this.saver.run(() => this.saver.saveAll())
  }

  saveAssessmentProperties(properties: AssessmentProperties): Promise<void> {
    this.saver.changeAssessment(properties)
    return this.flush()
  }

  saveSectionProperties(section: SectionEntry, properties: SectionProperties): Promise<void> {
    this.saver.changeSection(section, properties)
    return this.flush(() => edits.checkLevels(this, section))
  }

  /** Opens another question once the current one is saved. */
  selectQuestion(entry: QuestionListEntry): Promise<void> {
    const select = action(() => {
      if (this.questionList.includes(entry)) this.open(entry)
    })
    if (this.saver.running === 0 && !this.saver.hasChanges) return Promise.resolve(select())
    return this.saver.run(() => this.saver.saveAll().then(select))
  }

  /** Takes what a question's editor reports. */
  updateQuestion(entry: QuestionListEntry, reported: Question): void {
    const question = { ...reported, id: entry.id }
    if (JSON.stringify(question) === JSON.stringify(entry.questionData) || !this.questionList.includes(entry)) return
    entry.replace(question)
    entry.isEdited = true
    this.saver.changeQuestion(entry)
  }

  /** Opens a question as it was left unsaved. One that isn't stored, or no longer, is a new one in its place. */
  goOn(left: Question): void {
    const known = this.questionFromList(left.id)
    if (known) {
      this.open(known)
      this.updateQuestion(known, { ...left, lastUpdatedOn: left.lastUpdatedOn ?? known.record.lastUpdatedOn })
      return
    }
    const question = isSavedId(left.id) ? { ...copyQuestion(left, newTempId), lastUpdatedOn: undefined } : left
    const section = this.sections.find(({ id }) => id === left.assessmentSectionId) ?? this.sections[0]!
    const entry = new QuestionListEntry(question, section, true)
    this.open(entry, () => section.insertAfter(section.questions[(left.sortSeq ?? 0) - 1], [entry]))
    entry.isEdited = true
    this.saver.changeQuestion(entry)
  }

  changeQuestionType(entry: QuestionListEntry, typeId: string): void {
    const { questionData, questionType, formerly, conversion } = entry
    if (typeId === questionType) return
    if (questionType) formerly.set(questionType, questionData)
    const from = conversion ? beforeConversion(questionData, conversion) : questionData
    const isBack = from.activityType?.id === typeId
    this.updateQuestion(entry, isBack ? from : convertQuestionToType(from, typeId, formerly.get(typeId)))
    entry.conversion = { from, to: entry.questionData }
  }

  /** Changes what lies beside a question's content, such as its passage, and saves. */
  changeQuestion(entry: QuestionListEntry, fields: Partial<Question>): Promise<void> {
    Object.assign(entry.record, fields)
    if (entry.isCurrent || !entry.isUntouched) this.saver.changeQuestion(entry)
    return this.flush(() => edits.checkLevels(this, entry.section))
  }

  setLevel(entry: QuestionListEntry, { id, name }: RefCode): Promise<void> {
    return this.changeQuestion(entry, { level: { id, name } })
  }

  /** A passage has been stored anew, or deleted: every question that has it follows. */
  replacePassage(id: string, passage?: Passage): void {
    for (const { record } of this.questionList)
      if ((record.passage?.id ?? record.passageId) === id) Object.assign(record, { passage, passageId: passage?.id })
  }

  addActivity(section?: SectionEntry): Promise<void> {
    return this.saver.run(() => edits.addActivity(this, section))
  }

  addSection(): Promise<void> {
    return this.saver.run(() => edits.addSection(this))
  }

  deleteAssessmentItem(node: AssessmentMapNode): Promise<void> {
    return this.saver.run(async () => {
      await (node.nodeType === 'SECTION' ? edits.deleteSection(this, node) : edits.deleteQuestion(this, node))
      runInAction(() => {
        if (this.clipboard && !this.questionList.includes(this.clipboard)) this.clipboard = null
      })
      await this.saver.flush()
    })
  }

  duplicateNode(node: AssessmentMapNode): Promise<void> {
    return this.saver.run(() => edits.duplicateNode(this, node))
  }

  /** Without a target, a section goes to the front. */
  insertNodeAfter(moved: AssessmentMapNode, target?: AssessmentMapNode): Promise<void> {
    return this.move(() => edits.insertNodeAfter(this, moved, target))
  }

  canMove(entry: QuestionListEntry, step: -1 | 1): boolean {
    return edits.findStep(this, entry, step) !== undefined
  }

  /** One place up or down. */
  moveNode(entry: QuestionListEntry, step: -1 | 1): Promise<void> {
    return this.move(() => {
      edits.insertNodeAfter(this, entry, edits.findStep(this, entry, step))
      this.reveal(entry)
    })
  }

  /** Gives the number of questions that were copied. */
  importActivities(section: SectionEntry, chosen: readonly { id: string }[]): Promise<number> {
    const activityIds = chosen.map(({ id }) => id)
    return this.importInto(section, (target) => ActivityController.cloneAndSave({ ...target, activityIds }))
  }

  importActivitiesRandomly(section: SectionEntry, { count, sourceId, sourceType }: RandomDraw): Promise<number> {
    const draw = { count, sourceId, sourceType }
    return this.importInto(section, (target) => ActivityController.importRandomByCriteria({ ...target, ...draw }))
  }

  copyQuestionProperties(entry: QuestionListEntry): void {
    this.clipboard = entry
  }

  pasteQuestionProperties(entries: readonly QuestionListEntry[]): Promise<void> {
    const original = this.clipboard
    return this.saver.run(async () => {
      if (!original) return
      await this.saver.saveAll()
      const [untouched, stored] = [true, false].map((is) => entries.filter((entry) => entry.isUntouched === is))
      const paste = { originalId: original.id, updateIds: stored!.map(({ id }) => id) }
      const changes = new Map(stored!.map((entry) => [entry, entry.changes]))
      const { data } = await AssessmentController.pasteQuestionProperties(paste)
      runInAction(() => {
        for (const [entry, before] of changes) {
          const question = data.find(({ id }) => id === entry.id)
          if (!question) continue
          // What has been typed meanwhile stays.
          if (entry.changes === before) entry.replace(question)
          else Object.assign(entry.record, propertiesOf(question), { lastUpdatedOn: question.lastUpdatedOn })
        }
        for (const entry of untouched!) {
          Object.assign(entry.record, propertiesOf(original.record))
          this.saver.changeQuestion(entry)
        }
      })
    })
  }

  private flush(change?: () => void): Promise<void> {
    return this.saver.run(() => {
      if (change) runInAction(change)
      return this.saver.flush()
    })
  }

  /** It shows at once, so that the next of several quick steps starts from where this one has led. */
  private move(change: () => void): Promise<void> {
    if (this.currentQuestion?.isValid !== false) runInAction(change)
    return this.saveActivity()
  }

  /** Once the copies are stored the import has succeeded, whatever becomes of their order. */
  private importInto(section: SectionEntry, copy: Parameters<typeof edits.importInto>[2]): Promise<number> {
    return this.saver.run(async () => {
      const count = await edits.importInto(this, section, copy)
      this.flush()
      return count
    }, lang.assessmentImport.modal.failed)
  }

  private showAddress(id: string): void {
    const route = `/${ROUTES.ASSESSMENT_BUILDER}/`
    if (this.history?.location.pathname.startsWith(route)) this.history.replace(route + id)
  }
}

/** What is copied from one question to others. */
function propertiesOf(question: Question): Partial<Question> {
  const { subject, gradeLevels, educationLevels, tags, learningStandardItems, taxonomyCategories } = question
  return { subject, gradeLevels, educationLevels, tags, learningStandardItems, taxonomyCategories }
}

async function readLesson(id: string): Promise<Lesson> {
  return openLesson(await decodeComponentType((await AssessmentController.getLessonById(id)).data))
}

function withSection(loaded: Assessment): Assessment {
  return {
    ...loaded,
    assessmentSections: loaded.assessmentSections?.length ? loaded.assessmentSections : [firstSection()],
  }
}

/** Differs once its name, a section's, a question or their order has changed. */
function versionOf({ title, assessmentSections }: Assessment): string {
  const questionsOf = ({ activities }: AssessmentSection) => activities.map((one) => [one.id, one.lastUpdatedOn])
  return JSON.stringify([title, assessmentSections.map((section) => [section.id, section.title, questionsOf(section)])])
}

function firstSection() {
  const title = lang.assessmentBuilder.defaultContent.createAssessment.sectionTitle
  return { id: newTempId(), title, scored: true, activities: [] }
}
