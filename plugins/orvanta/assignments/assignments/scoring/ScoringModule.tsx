/*
 * Runs the page on which a teacher goes through one delivery: the tree at the left selects a node,
 * and that node decides whether the right panel shows the assignment's details or a ScorePanel.
 * Toolbar and panel only raise events; the module answers them, sends the requests and then brings
 * the tree up to date through showRows. The entity holds the delivery itself, while each row's
 * state lives in the tree's nodes, so a refresh of the rows leaves the entity as it was. The
 * column beside the panel is shared: comments next to the details, the rubric next to a response.
 */
import { LegacyCommentList } from '#classes/feed/comments/LegacyCommentList.tsx'
import { confirm } from '#drive/details/questions.tsx'
import { DrivePreviewFactory } from '#drive/previews/DrivePreviewFactory.tsx'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { download } from '#foundation/rest/download.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { AssignmentResource, TrackerDetails } from '#tenant-server/contract/assignments.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { BuilderModule, type BuilderPanel } from '../../frame/BuilderModule.tsx'
import { RubricScoringDetails } from '../../rubrics/scoring/RubricScoringDetails.tsx'
import { createCopyDialog } from '../resources.ts'
import { formatMoment, Sheet } from '../Sheet.tsx'
import { AssignmentService } from '../services/AssignmentService.ts'
import { AssignmentTrackerService } from '../services/AssignmentTrackerService.ts'
import { RedeliverAssessmentsPanel } from './RedeliverAssessmentsPanel.ts'
import { ScorePanel } from './ScorePanel.tsx'
import { ScoringToolbar } from './ScoringToolbar.tsx'
import { DETAILS, type ScoringNode, ScoringTree } from './ScoringTree.tsx'
import { typeAhead } from './typeAhead.ts'

type Tracker = TrackerDetails & { name: string }

/**
 * The tracker has its title under assignmentTitle; the copy carries it as name too, which the
 * Tracker type asks for.
 */
export async function fetchTracker(id: string): Promise<Tracker> {
  const tracker = await AssignmentService.getAssignmentTracker(id)
  return { ...tracker, name: tracker.assignmentTitle }
}

/** One delivery: its students at the side, the selected response, and beside that its rubric. */
export class ScoringModule extends BuilderModule<Tracker> {
  declare leftPanel: ScoringTree
  /**
   * With `declare` no field is emitted, so whatever the base class has put here while constructing
   * isn't reset to undefined.
   */
  declare selectedNode?: ScoringNode
  /** The rubric stays open from one response to the next. */
  declare _showRubricDetails?: boolean
  /** Has the focus until the next work is there. */
  declare private ahead?: HTMLElement

  override afterRender(): void {
    super.afterRender()
    // A teacher may come back to the page after a long while, so rows and open response are read
    // again then, until the module is destroyed.
    this.untilDestroyed(onPageReturn(this.proxy(this.catchUp)))
    // The content is a function, so each drawing looks afresh at showCollapsible and at the panel
    // that is open by then.
    void this.renderCollapsablePanel(
      new LegacyView({ _tplContent: () => this.showCollapsible && this.renderSideColumn() }),
    )
  }

  override _constructLeftPanel(): ScoringTree {
    return new ScoringTree()
  }

  /** A phone has room for one column: at first that of the students. */
  override _onNodeSelectionChange(change: { item: ScoringNode }): void {
    // Read before the base class handles the change, because afterwards a node may already be
    // selected and the first time couldn't be told from later ones.
    const isFirst = !this.selectedNode
    super._onNodeSelectionChange(change)
    // In a large class, "Next" comes to names further down.
    const showName = () => this.leftPanel.findNode(change.item)?.firstElementChild?.scrollIntoView({ block: 'nearest' })
    // Waits for the next frame so that the tree can draw the selection first. With 'nearest' a
    // name that is already in view doesn't move.
    requestAnimationFrame(showName)
    if (isFirst && !change.item.row) this.showContents()
  }

  override _constructRightPanelToolbar(): ScoringToolbar {
    // Looked up at every call, as the selection moves while the toolbar stays.
    const neighbour = (step: -1 | 1) => this.leftPanel.neighbourOf(this.selectedNode, step)
    const toolbar = new ScoringToolbar({
      // Without a selected node there is no tracker, and the toolbar then draws nothing. The
      // details node has no row, so its status is undefined, which brings up the tools of the
      // whole delivery.
      getShown: () => ({
        tracker: this.selectedNode && this.entity,
        status: this.selectedNode?.row?.status,
        hasPrevious: Boolean(neighbour(-1)),
        hasNext: Boolean(neighbour(1)),
      }),
    })
    const { EVENTS } = toolbar
    // The assertion holds because the button is disabled when getShown finds no neighbour on that
    // side. The same goes for the next one.
    toolbar.bind(EVENTS.SHOW_PREVIOUS, () => this.leftPanel.selectQuietly(neighbour(-1)!))
    toolbar.bind(EVENTS.SHOW_NEXT, () => this.leftPanel.selectQuietly(neighbour(1)!))
    toolbar.bind(EVENTS.REDELIVER_ASSIGNMENT, () => this._reDeliverAssignment(this.selectedNode!.id))
    toolbar.bind(EVENTS.SUBMIT_ASSIGNMENT, () => this._submitAssignment(this.selectedNode!.id))
    toolbar.bind(EVENTS.SHOW_SCORES, ({ showScores }: { showScores: boolean }) => this._showScores(showScores))
    toolbar.bind(EVENTS.CLOSE_ASSIGNMENT, () => this._onCloseAssignment())
    toolbar.bind(EVENTS.TOGGLE_COMMENTS, () => this.toggleCollapsible(!this.showCollapsible))
    return toolbar
  }

  override _constructRightPanel(node: ScoringNode): BuilderPanel {
    // While this runs, scorePanel is still the panel being left. From one response to another the
    // rubric therefore stays as it was; to or from the details it closes, since that column holds
    // the comments there.
    if (!node.row || !this.scorePanel) this.toggleRubric(false)
    if (!node.row) return new LegacyView({ _tplContent: () => <AssignmentDetailsView tracker={this.entity!} /> })
    const panel = new ScorePanel({ responseId: node.id, title: node.name })
    const { EVENTS } = panel
    // Runs whenever the response has been loaded, and only now is it known whether it has a
    // rubric. An open rubric column is closed if there is none to show.
    panel.bind(EVENTS.LOADED, () => {
      if (!panel._hasRubric) this.toggleRubric(false)
      // Enter leads on from a work that takes no score, too.
      if (!panel.takesScore && this.ahead?.matches(':focus')) this.nextButton?.focus()
      // The student may have turned it in since the rows were read.
      if (panel.assignmentResponse?.status !== node.row?.status) void this.refreshRows()
    })
    panel.bind(EVENTS.TOGGLE_RUBRIC, () => this.toggleRubric(!this._showRubricDetails))
    // Enter in the score field leads on to another work; goOn saves by itself only where no work
    // follows.
    panel.bind(EVENTS.SCORE_ENTERED, () => this.goOn())
    panel.bind(EVENTS.VISIBILITY_WANTED, () => this.showVisibility())
    panel.bind(EVENTS.SAVE_SUCCESS, () => this.refreshRows())
    panel.bind(EVENTS.DOWNLOAD_RESOURCE, ({ item }: { item: AssignmentResource }) =>
      this.prompt(createCopyDialog(item)),
    )
    return panel
  }

  exportAssignment(): void {
    if (this.entity) void download(AssignmentTrackerService.getExportAssignmentURL(this.entity.id))
  }

  async _submitAssignment(responseId: string): Promise<void> {
    // The order matters: the question comes only once the open work may be left, and a no to
    // either ends it before anything is sent.
    if (!(await this.mayLeave()) || !(await confirmStep('turnIn'))) return
    await this.changeResponse(
      () => AssignmentService.turnInStudentAssignment(responseId),
      lang.assignment.scoring.submitFailMessage,
    )
  }

  /** Of a single student's response, the assessments can begin anew too. */
  async _reDeliverAssignment(responseId: string): Promise<void> {
    const response = this.scorePanel?.assignmentResponse
    if (!response || !(await this.mayLeave())) return
    // Called at once with no ids, or later by the panel with those the teacher has chosen. Both
    // ways lead through the same question.
    const reDeliver = async ({ ids }: { ids: string[] }) => {
      const { redeliverGroupMessage, redeliverConfirmMessage } = lang.assignment.scoring
      const msg = response.groupAssignment ? redeliverGroupMessage : redeliverConfirmMessage
      // Read when the question is put, not when the panel was opened. If there is a score, even 0,
      // "no" becomes the main action, so that a quick Enter doesn't redeliver scored work.
      const hasScore = typeof this.scorePanel?.assignmentResponse?.totalScore === 'number'
      if (await confirmStep('redeliver', msg, hasScore ? 'no' : 'yes'))
        await this.changeResponse(
          () => AssignmentService.reDeliverStudentAssignment(responseId, ids),
          lang.assignment.scoring.reDeliverFailMessage,
        )
    }
    const assessments = response.assignmentTracker.assessmentTrackersInfo ?? []
    // A group's response, or one without assessments, leaves nothing to choose, so the panel is
    // skipped.
    if (response.groupAssignment || assessments.length === 0) return reDeliver({ ids: [] })
    const panel = new RedeliverAssessmentsPanel({ assessments })
    panel.bind(panel.EVENTS.DONE, reDeliver)
    await this.prompt(panel)
  }

  async _showScores(showScores: boolean): Promise<void> {
    // The tick follows at once, before the request is answered. If that fails, the catch sets it
    // back and tells the teacher.
    this.entity = { ...this.entity!, showScores }
    try {
      await AssignmentTrackerService[showScores ? 'showScores' : 'hideScores'](this.entity.id)
    } catch (error) {
      this.entity = { ...this.entity, showScores: !showScores }
      showRefusal(error, lang.assignment.scoring.showScoresFailMessage)
    }
  }

  async _onCloseAssignment(): Promise<void> {
    const { closeConfirmMessage, closeBegunMessage, closeAssignmentErrorMessage } = lang.assignment.scoring
    try {
      // Students may have begun since the page was opened.
      const { id, begunCount } = await fetchTracker(this.entity!.id)
      // With begunCount 3 the message gets a second sentence that names the 3; with 0 this is
      // false, and the filter below drops it.
      const begun = begunCount > 0 && stringFormat(closeBegunMessage, begunCount)
      if (!(await confirmStep('close', [closeConfirmMessage, begun].filter(Boolean).join(' ')))) return
      await AssignmentTrackerService.closeAssignmentTracker(id)
      // refreshRows renews only the rows, so the new status has to be set here. The toolbar then
      // no longer offers closing, turning in or redelivering.
      this.entity = { ...this.entity!, status: 'CLOSED' }
    } catch (error) {
      return showRefusal(error, closeAssignmentErrorMessage)
    }
    // Stands outside the try because refreshRows reports its own failure; inside, the two messages
    // could be confused.
    await this.refreshRows()
  }

  /**
   * Found by its icon, so it depends on the 'caret-right' that ScoringToolbar gives to this tool.
   */
  private get nextButton(): HTMLButtonElement | null | undefined {
    return this.rightPanelToolbar?.element?.querySelector('.p-icon-caret-right')?.closest('button')
  }

  /**
   * Undefined on the assignment's details, which is why its callers use it with a question mark.
   */
  private get scorePanel(): ScorePanel | undefined {
    return this.rightPanel instanceof ScorePanel ? this.rightPanel : undefined
  }

  /**
   * To the next work that waits for its score, or from one that had its score to the next name, without waiting for it to
   * come. After the last one it only saves.
   */
  private async goOn(typed = ''): Promise<void> {
    const { leftPanel, selectedNode: node } = this
    // Say the works A, B and C follow each other and only C waits for a score. Enter in A leads to
    // C if A was waiting itself, but to B if A was merely corrected.
    const next = this.scorePanel?.wasToScore ? leftPanel.nextToScore(node!) : leftPanel.neighbourOf(node, 1)
    if (!next) return void this.save()
    // Must be kept before typeAhead moves the focus, or there would be no field to return to.
    const score = document.activeElement as HTMLElement
    const label = lang.assignment.scoring.scoreLabel
    // Enter typed ahead calls goOn again with the rest. From "12\n7\n" the next work gets 12, and
    // "7\n" is handed to the work after it.
    this.ahead = typeAhead({ place: this.element!, label, typed, onEnter: (more) => this.goOn(more) })
    await this.leftPanel.selectQuietly(next)
    // The selection didn't change, for instance because leaving was refused. The focus returns to
    // the old field, and typeAhead then drops what was typed, as it never hands on to the field it
    // came from.
    if (this.selectedNode !== next && this.ahead.matches(':focus')) score.focus()
  }

  /** Leads to the box that shows students their marks. */
  private async showVisibility(): Promise<void> {
    // The tick is drawn only among the tools of the details, so these have to be open before its
    // input can be found.
    await this.openFromPanel(DETAILS)
    this.rightPanelToolbar?.element?.querySelector('input')?.focus()
  }

  /**
   * Flag and column change together; _constructRightPanel and the panel's toggle event rely on the
   * flag to know what is open.
   */
  private toggleRubric(isShown: boolean): void {
    this._showRubricDetails = isShown
    this.toggleCollapsible(isShown)
  }

  /**
   * A refusal is shown here and not passed on, so the caller can't tell it from success. Response
   * and rows are both read again in either case.
   */
  private async changeResponse(request: () => Promise<unknown>, failText: string): Promise<void> {
    try {
      await request()
    } catch (error) {
      showRefusal(error, failText)
    }
    // Also after a refusal: the student may have been quicker.
    await Promise.all([this.scorePanel?.fetchResponse(), this.refreshRows()])
  }

  private async catchUp(): Promise<void> {
    const { entity, leftPanel, scorePanel } = this
    if (!entity) return
    try {
      // The open response catches up alongside the rows. If either read fails, the rows stay as
      // they are, and it is only logged, since the teacher didn't ask for this refresh.
      const [tracker] = await Promise.all([fetchTracker(entity.id), scorePanel?.catchUp()])
      // The page may have been left during the wait, and then there is no tree to update.
      if (!this.isDestroyed) leftPanel.showRows(tracker)
    } catch (error) {
      ErrorLog.warn('ScoringModule -> catchUp', error)
    }
  }

  /**
   * Unlike catchUp this follows something the teacher did, so a failure is shown.
   */
  private async refreshRows(): Promise<void> {
    try {
      this.leftPanel.showRows(await fetchTracker(this.entity!.id))
    } catch (error) {
      showRefusal(error, lang.assignment.scoring.responseFetchFailMessage)
    }
  }

  private renderSideColumn() {
    // Without a ScorePanel the details are open, and the column holds the comments. With one it
    // stays empty until the response has loaded. The key gives each response a fresh rubric view,
    // so nothing typed for one student carries over to the next.
    const panel = this.scorePanel
    if (!panel)
      return <AssignmentComments id={this.entity?.categoryObjectId} onClose={() => this.toggleCollapsible(false)} />
    return (
      panel.assignmentResponse && (
        <RubricScoringDetails
          key={panel.responseId}
          rubric={panel.assignmentResponse.rubric}
          rubricGrading={panel.rubricGrading}
          totalPoints={panel._isScoringRubric ? (panel._rubricScore ?? 0) : -1}
          onRatingSelect={panel._isScoringRubric ? (criterion, ratingId) => panel.rate(criterion, ratingId) : undefined}
          onCriteriaCommentsChange={(criterion, text) => panel.comment(criterion, text)}
          onRubricCommentsChange={(rubricComments) =>
            panel.change({ rubricGrading: { ...panel.rubricGrading, rubricComments } })
          }
          onClose={() => this.toggleRubric(false)}
        />
      )
    )
  }
}

/**
 * The texts are found by the step's name: 'close' reads closeConfirmTitle, closeConfirmYesText and
 * so on. A new step needs all four texts in lang.
 */
function confirmStep(
  step: 'turnIn' | 'redeliver' | 'close',
  msg = lang.assignment.scoring[`${step}ConfirmMessage`],
  mainAction: 'yes' | 'no' = 'yes',
): Promise<boolean> {
  const texts = lang.assignment.scoring
  return confirm({
    title: texts[`${step}ConfirmTitle`],
    msg,
    yesText: texts[`${step}ConfirmYesText`],
    noText: texts[`${step}ConfirmNoText`],
    mainAction,
  })
}

function AssignmentDetailsView({ tracker }: { tracker: Tracker }) {
  const { due, closed } = lang.class.assignments
  return (
    <Sheet
      title={lang.assignment.scoring.assignmentDetailsLabel}
      aside={tracker.status === 'CLOSED' && <span className="ov-tag">{closed}</span>}
    >
      <p className="ov-sheet__line">
        <bdi className="p-icon-user-group ov-sheet__note" data-print-name>
          {tracker.sectionName}
        </bdi>
        <span className="p-icon-clock-o ov-sheet__note">{stringFormat(due, formatMoment(tracker.dueDate))}</span>
      </p>
      {DrivePreviewFactory.retrievePreviewInstance({ ...tracker, objectType: 'ASSIGNMENT' })}
    </Sheet>
  )
}

/**
 * Its close button only hides the column; the toolbar's comments tool brings it back.
 */
function AssignmentComments({ id, onClose }: { id?: string; onClose: () => void }) {
  const close = <IconButton icon="p-icon-times" label={lang.elementModal.closeLabel} onClick={onClose} />
  return (
    <Sheet title={lang.drive.details.actions.comments} aside={close}>
      <LegacyViewRenderer controller={LegacyCommentList} config={{ item: { id }, contextType: 'RESOURCE' }} />
    </Sheet>
  )
}
