import { when } from 'mobx'
import type { ReactNode } from 'react'
import { builderRouteOf } from '#drive/builderRoutes.ts'
import { confirm } from '#drive/details/questions.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { inBold, showSuccess } from '#drive/notices.ts'
import { plain } from '#drive/plain.ts'
import { arrivals } from '#drive/uploads/arrivals.ts'
import { followNews } from '#foundation/collab/followNews.ts'
import { inTime } from '#foundation/events/inTime.ts'
import { onceAtATime } from '#foundation/events/onceAtATime.ts'
import { oneRun } from '#foundation/events/oneRun.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { explain, showRefusal } from '#foundation/notices/showRefusal.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { describeEnd } from '#lesson/editing/followWork.ts'
import { Drafts } from '#question-types/player/Drafts.ts'
import { handInLeftDrafts } from '#question-types/player/handInLeftDrafts.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import {
  ASSIGNMENT_REFUSALS,
  type AssessmentTrackerInfo,
  type AssignmentResource,
  type StudentAssignment,
} from '#tenant-server/contract/assignments.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { showLeftText } from '#ui-kit/modals/showLeftText.tsx'
import type { BuilderPanel } from '../../frame/BuilderModule.tsx'
import { RubricScoringDetails } from '../../rubrics/scoring/RubricScoringDetails.tsx'
import { ASSIGNMENT_STATUS, STUDENT_RESPONSE_STATUS } from '../services/ASSIGNMENT_STATUS_CONSTANTS.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import { AssignmentTrackerService } from '../services/AssignmentTrackerService.ts'
import { StudentAssignmentService } from '../services/StudentAssignmentService.ts'
import { AssignmentBuilder, type ChooserSettings } from './AssignmentBuilder.ts'
import { type AssignmentNode, AssignmentTree, iconOfType, NODE_TYPES, toFolderNodes } from './AssignmentTree.tsx'
import { ResponseDraft } from './ResponseDraft.ts'
import { addFiles, filesComingInto } from './responseFiles.ts'
import {
  AssessmentPreviewItem,
  attachmentsOf,
  LessonPreviewPanel,
  OwnResponse,
  StudentInstructions,
} from './responsePanels.tsx'
import type { AssignmentDetailsToolbar, AssignmentResourcesToolbar, DetailsTools } from './toolbars.tsx'

/** For so long, turning in waits without a word. */
const PATIENCE = 5000

/** By response: a text may still be on its way when its student has left the page. */
const drafts = new Map<string, ResponseDraft>()

/** What this page knows to be stored. If that has changed since a read began, its answer may be older. */
export function savedTextOf(responseId: string): string | undefined {
  const draft = drafts.get(responseId)
  return draft?.isSaved ? draft.text : undefined
}

/** The page goes by the assignment's title, not by the student's name. */
export const withTitle = (response: StudentAssignment) => ({ ...response, name: response.assignmentTracker.title })

/** Its teacher has deleted it or taken the student out of the class, perhaps while the device was away. */
export const isGone = (refusal: unknown): boolean =>
  hasError(refusal, MESSAGE_KEYS.accessDenied) || hasError(refusal, ASSIGNMENT_REFUSALS.hasLeft)

/** A student's response: the teacher's instructions, rubric and resources, and the student's text and attachments. */
export class ResponseBuilder extends AssignmentBuilder<StudentAssignment> {
  declare draft?: ResponseDraft
  declare private playerWindow?: Window | null
  declare private isTurnedIn?: boolean
  declare private added?: string
  declare private saveFailure?: unknown
  /** What the student has been shown once more, as it has no place any longer. */
  declare private leftText?: string
  /** One at a time, or what was only begun would go twice. */
  declare private handedIn?: Promise<void>
  declare private attached?: Promise<unknown>

  override init(options: object): void {
    super.init({ defaultSelectionItemId: NODE_TYPES.TEACHER_INSTRUCTION, ...options })
    // Assessments are taken in another window, and a group's members work at the same time.
    const refresh = onceAtATime(() => {
      // An open player sends its answers itself.
      if (this.playerWindow?.closed) void this.handInAnswers()
      return this.refresh().catch((error) => ErrorLog.warn('ResponseBuilder -> refresh', error))
    })
    this.untilDestroyed(onPageReturn(refresh))
    arrivals.subscribe(refresh)
    this.untilDestroyed(() => arrivals.unsubscribe(refresh))
    const handleNews = async (id?: string) => {
      if (id && id !== this.entity?.assignmentTracker.id) return
      await this.save()
      await refresh()
    }
    for (const type of ['work', 'marks'] as const) this.untilDestroyed(followNews(type, handleNews))
    this.untilDestroyed(() => void this.draft?.save())
  }

  get canEdit(): boolean {
    const { status, assignmentTracker } = this.entity ?? {}
    return status === STUDENT_RESPONSE_STATUS.IN_PROGRESS && assignmentTracker?.status !== ASSIGNMENT_STATUS.CLOSED
  }

  /** A group's members go on with their own assessments after one of them has turned in its response. */
  private get canTakeAssessments(): boolean {
    const { status, groupAssignment, assignmentTracker } = this.entity!
    const isTurnedIn = groupAssignment && status === STUDENT_RESPONSE_STATUS.TURNED_IN
    return this.canEdit || (isTurnedIn && assignmentTracker.status !== ASSIGNMENT_STATUS.CLOSED)
  }

  /** There is something to turn in. What a group writes isn't on the page of the instructions. */
  get isBegun(): boolean {
    const { draft, entity, selectedNode, sittings } = this
    if (!draft) return selectedNode?.id !== NODE_TYPES.TEACHER_INSTRUCTION
    return hasContent(draft.text) || entity!.resources.length > 0 || sittings.some(({ status }) => status !== 'CREATED')
  }

  get folderId(): string {
    return this.entity!.studentAssignmentFolderDTO!.categoryObjectId
  }

  override get isUnsaved(): boolean {
    return this.draft?.isSaved === false
  }

  createTree(): AssignmentTree {
    const editableFolder = {
      id: NODE_TYPES.STUDENT_RESOURCE,
      name: lang.assignment.builder.options.studentResourcesNodeLabel,
    }
    return new AssignmentTree({ editableFolder, _toNodes: toNodes })
  }

  addDriveItem({ id }: ListedItem): Promise<AssignmentResource> {
    return StudentAssignmentService.addResource({ id, folderId: this.folderId })
  }

  protected override add(store: () => Promise<AssignmentResource>): Promise<AssignmentResource | undefined> {
    const added = super.add(store)
    this.attached = Promise.all([this.attached, added])
    return added
  }

  /** The sheet lists them too. */
  protected override showRest(): void {}

  override _load(response: StudentAssignment): void {
    const isFirst = !this.entity
    super._load(response)
    if (isFirst) void this.handInAnswers()
    // A text from before the work has ended still goes in, or is shown.
    if (!response.groupAssignment) this.draft ??= this.openDraft(response)
  }

  override async save(): Promise<boolean> {
    return this.draft?.save() ?? true
  }

  /** The text saves itself, and is never lost. */
  override async mayLeave(): Promise<boolean> {
    void this.save()
    return true
  }

  /** Files have a way of their own (`addFiles`). */
  override _onResourceClick(settings: ChooserSettings = {}): void {
    super._onResourceClick({ allowUpload: false, ...settings })
  }

  override _constructLeftPanelToolbar(): AssignmentResourcesToolbar {
    const toolbar = Object.assign(super._constructLeftPanelToolbar(), { isResponse: true })
    const title = lang.assignment.builder.selectNotebookTitle
    toolbar.bind(toolbar.EVENTS.ADD_LESSON, () => this.addLesson())
    toolbar.bind(toolbar.EVENTS.ADD_NOTEBOOK, () =>
      this._onResourceClick({ title, objectTypes: ['NOTEBOOK'], providers: [] }),
    )
    return toolbar
  }

  override _constructRightPanelToolbar(): AssignmentDetailsToolbar {
    const toolbar = super._constructRightPanelToolbar()
    toolbar.bind(toolbar.EVENTS.SHOW_RESPONSE, () => this.openFromPanel(NODE_TYPES.STUDENT_RESPONSE))
    toolbar.bind(toolbar.EVENTS.DOWNLOAD_TO_MY_ASSIGNMENT, () => this.copyToResponse(this.selectedNode!.resource!))
    return toolbar
  }

  override getTools(): DetailsTools {
    const node = this.selectedNode
    if (node?.id === NODE_TYPES.TEACHER_INSTRUCTION)
      return { SHOW_RESPONSE: this.entity?.groupAssignmentDTO?.lesson && true }
    const mayCopy = this.isTeacherResource(node) && node?.resource?.canCopy
    return {
      ...super.getTools(),
      ...(mayCopy && { DOWNLOAD_TO_MY_DRIVE: true, DOWNLOAD_TO_MY_ASSIGNMENT: this.canEdit || undefined }),
    }
  }

  override _constructRightPanel(node: AssignmentNode): BuilderPanel {
    const resource = plain(node.resource)
    const lesson = this.entity!.groupAssignmentDTO?.lesson
    const Preview = { LESSON: LessonPreviewPanel, ASSESSMENT: AssessmentPreviewItem }[resource?.objectType ?? '']
    const show = (content: (response: StudentAssignment) => ReactNode) =>
      new LegacyView({ _tplContent: () => content(this.entity!) })
    if (resource && Preview && this.isTeacherResource(node)) {
      const start = this.proxy(this._onStudentAssessmentStart)
      return show((item) => (
        <Preview item={item} resource={resource} onStart={this.canTakeAssessments ? start : undefined} />
      ))
    }
    if (resource) return this.createResourcePanel(resource)
    const open = ({ id }: AssignmentResource) => this.openFromPanel(id)
    const showOwnPart = (response: StudentAssignment) => (
      <OwnResponse
        {...{ response, draft: this.draft, canEdit: this.canEdit }}
        onOpen={open}
        onAdd={() => addFiles(this.folderId)}
        onPrompt={(panel) => this.prompt(panel)}
      />
    )
    if (node.id === NODE_TYPES.TEACHER_INSTRUCTION)
      return show((response) => (
        <>
          <StudentInstructions response={response} onOpen={open} />
          {showOwnPart(response)}
        </>
      ))
    if (node.id === NODE_TYPES.RUBRIC)
      return show(({ rubric, rubricTracker }) => (
        <RubricScoringDetails studentView rubric={rubric} rubricGrading={rubricTracker} />
      ))
    if (lesson) return this.createResourcePanel({ id: lesson.id, name: node.name ?? '', objectType: 'LESSON' })
    return show(showOwnPart)
  }

  /** One player at a time: an open one comes to the front. */
  _onStudentAssessmentStart({ studentAssessmentTrackerId, assessmentTrackerId }: AssessmentTrackerInfo): void {
    const route = [ROUTES.SELF_PACED_ASSESSMENT, studentAssessmentTrackerId, assessmentTrackerId, this.entity!.id].join(
      '/',
    )
    const player = this.playerWindow
    if (player && !player.closed) player.focus()
    else this.playerWindow = window.open(`${location.origin}${location.pathname}#!/${route}`, '_blank')
  }

  readonly submit = oneRun(() => this.turnIn())

  /** Saves, asks, and turns in. */
  private async turnIn(): Promise<void> {
    const texts = lang.assignment.responder
    try {
      if (!(await this.save())) throw this.saveFailure
      await this.attached
      // Why a file hasn't come through stands in the list of uploads.
      const onTheirWay = filesComingInto(this.folderId).map(({ hasArrived }) => hasArrived)
      const files = await inTime(Promise.all(onTheirWay), PATIENCE)
      if (files?.includes(false)) return
      if (!files) return tellAwaited(texts.filesOnTheirWay, filesComingInto(this.folderId))
      const answers = await this.findAwaited()
      if (answers.length > 0) return tellAwaited(texts.answersOnTheirWay, answers)
      await tellIfSlow(this.refresh())
      if (!this.canEdit || !(await this.askToSubmit(this.entity!))) return
      this.isTurnedIn = true
      await tellIfSlow(AssignmentService.turnInStudentAssignment(this.entity!.id))
      showSuccess(texts.submitSuccess)
      void this.handInAnswers()
      await this.refresh().catch(() => this.follow({ ...this.entity!, status: 'COMPLETED' }))
    } catch (error) {
      this.isTurnedIn = false
      showRefusal(error, texts.submitFailMessage)
    }
  }

  private get sittings(): AssessmentTrackerInfo[] {
    return this.entity?.assignmentTracker.assessmentTrackersInfo ?? []
  }

  /** Resolves when the school has all that the student has submitted in the assignment's assessments. */
  private handInAnswers(): Promise<void> {
    const tokens = this.sittings.map((one) => one.studentAssessmentTrackerId)
    this.handedIn = Promise.resolve(this.handedIn).then(() => handInLeftDrafts(tokens, { withSubmitted: true }))
    return this.handedIn
  }

  /** The assessments with answers that don't arrive at once. One that the school refuses holds nothing up. */
  private async findAwaited(): Promise<AssessmentTrackerInfo[]> {
    const handedIn = this.handInAnswers().then(() => true)
    const isDone = await inTime(handedIn, PATIENCE)
    return isDone ? [] : this.sittings.filter((one) => new Drafts(one.studentAssessmentTrackerId).hasSubmitted)
  }

  private askToSubmit({ groupAssignment, assignmentTracker }: StudentAssignment): Promise<boolean> {
    const { submit, submitTitle: title, ...texts } = lang.assignment.responder
    const unfinished = assignmentTracker.assessmentTrackersInfo?.filter(({ status }) => status !== 'ENDED') ?? []
    const note = groupAssignment ? texts.submitGroupUnfinishedMsg : texts.submitUnfinishedMsg
    const msg = [
      groupAssignment ? texts.submitGroupMsg : texts.submitMsg,
      !groupAssignment && !this.isBegun && texts.noResponse,
      unfinished.length > 0 && stringFormat(note, listNames(unfinished.map(({ name }) => inBold(name)))),
    ]
    return confirm({
      title,
      msg: msg.filter(Boolean).join('<br><br>'),
      yesText: submit,
      noText: lang.elementModal.cancelLabel,
    })
  }

  /** What a panel offers depends on whether the work is open. Else it stays, and with it the place in a text. */
  override async follow(response: StudentAssignment): Promise<void> {
    const couldEdit = this.canEdit
    super.follow(response)
    if (this.canEdit === couldEdit) return
    void this.leftPanel.reload()
    if (!couldEdit) showNotice({ text: lang.assignment.responder.givenBack, timeout: 8000 })
    // Somebody else has ended the work, or its student has done so in another window.
    else if (!this.isTurnedIn && (await this.save())) showNotice({ text: describeEnd(response), timeout: 8000 })
    this.isTurnedIn = false
  }

  private async refresh(): Promise<void> {
    const before = this.entity
    if (!before) return
    const savedText = savedTextOf(before.id)
    const response = withTitle(await StudentAssignmentService.readResponse(before.id))
    if (this.isDestroyed) return
    // Another read has come first, and may know less.
    if (this.entity !== before) return this.refresh()
    if (savedText !== undefined && savedText === savedTextOf(before.id)) this.draft?.follow(response.textResponse)
    await this.follow(response)
  }

  private openDraft({ id, textResponse }: StudentAssignment): ResponseDraft {
    const handleFailure = this.proxy(this.handleSaveFailure)
    const left = drafts.get(id)
    if (left?.isSaved === false) {
      left.reopen(handleFailure)
      return left
    }
    const send: ResponseDraft['send'] = (text, loaded, key) =>
      StudentAssignmentService.saveResponse({ id, response: text, loaded }, key)
    const draft = new ResponseDraft(id, textResponse, send, handleFailure)
    drafts.set(id, draft)
    return draft
  }

  private handleSaveFailure(failure: unknown, isFirst: boolean): boolean {
    this.saveFailure = failure
    const text = lang.assignment.responder.responseSaveErrorMessage
    if (!isRefusal(failure)) {
      // For as long as it holds: a long text has its heading, which also says so, out of sight.
      if (isFirst) {
        const hide = showNotice({ type: 'error', text, isLasting: true })
        when(() => this.draft!.isSaved, hide)
      }
      return true
    }
    if (isGone(failure)) this.showLeft(failure)
    else if (this.canEdit) showRefusal(failure, text)
    else showLeftText(this.draft!.drop(this.entity!.textResponse), describeEnd(this.entity!))
    this.refresh().catch((error) => ErrorLog.warn('ResponseBuilder -> refresh', error))
    return false
  }

  private isTeacherResource(node?: AssignmentNode): boolean {
    return Boolean(node && this.leftPanel.source.parentOf(node)?.id === NODE_TYPES.TEACHER_RESOURCE)
  }

  /** No list leads back to what is written here: it is shown at once, and as it stands when the page is left. */
  private showLeft(refusal: unknown): void {
    const text = this.draft?.text ?? ''
    const message = explain(refusal, lang.assignment.responder.responseSaveErrorMessage)
    if (text === this.leftText) return
    if (this.leftText === undefined || this.isDestroyed) {
      this.leftText = text
      showLeftText(text, message)
    } else showError(message)
  }

  private async addLesson(): Promise<void> {
    const lesson = await this.addOnce('', () =>
      StudentAssignmentService.addLesson(lang.assignment.builder.newLessonName, this.folderId),
    )
    if (!lesson) return
    await this.leftPanel.selectItem(lesson.id)
    AppRouter.navigate(builderRouteOf(lesson)!)
  }

  /** While it is under way, a second press adds nothing more. */
  private async addOnce(
    what: string,
    store: () => Promise<AssignmentResource>,
  ): Promise<AssignmentResource | undefined> {
    if (this.added === what) return undefined
    this.added = what
    const resource = await this.add(store)
    if (this.added === what) this.added = undefined
    return resource
  }

  private async copyToResponse({ id, objectType }: AssignmentResource): Promise<void> {
    const { folderId, entity } = this
    const copy = await this.addOnce(id, () =>
      AssignmentTrackerService.downloadStudentResource(id, folderId, objectType, entity!.id),
    )
    if (copy) await this.leftPanel.selectItem(copy.id)
  }
}

function tellAwaited(text: string, awaited: readonly { name: string }[]): void {
  const names = listNames(awaited.map(({ name }) => name))
  showNotice({ type: 'warning', text: stringFormat(text, names), timeout: 8000 })
}

/** Nobody should leave the page in the belief that the work is turned in. */
async function tellIfSlow(work: Promise<unknown>): Promise<void> {
  let hide: (() => void) | undefined
  const timer = setTimeout(() => {
    hide = showNotice({ type: 'warning', text: lang.core.errors.noConnection, isLasting: true })
  }, PATIENCE)
  try {
    await work
  } finally {
    clearTimeout(timer)
    hide?.()
  }
}

function toNodes(response: StudentAssignment): object[] {
  const { assignmentTracker: tracker, rubric, groupAssignment } = response
  const { options } = lang.assignment.builder
  const responseLabel = options[groupAssignment ? 'groupResponseNodeLabel' : 'responseNodeLabel']
  const items = [
    { id: NODE_TYPES.TEACHER_INSTRUCTION, name: options.teacherInstructionsNodeLabel, icon: 'p-icon-qt-essay' },
    ...(rubric ? [{ id: NODE_TYPES.RUBRIC, name: options.rubricNodeLabel, icon: iconOfType('RUBRIC') }] : []),
    ...toFolderNodes(NODE_TYPES.TEACHER_RESOURCE, options.teacherResourcesNodeLabel, tracker.resources),
    { id: NODE_TYPES.STUDENT_RESPONSE, name: responseLabel, icon: 'p-icon-pencil' },
    ...toFolderNodes(NODE_TYPES.STUDENT_RESOURCE, options.studentResourcesNodeLabel, attachmentsOf(response)),
  ]
  return [
    { id: 'assignment', name: tracker.title, icon: iconOfType('ASSIGNMENT'), isFolder: true, expanded: true, items },
  ]
}
