/*
 * Shows one response with its score, rubric and feedback, and saves what a teacher enters there.
 * `load` derives `stored` from the response, resets the form to it and then lays a surviving draft
 * over that. Edits go through `change`, which compares the fields with `stored` and keeps or
 * deletes the draft accordingly; `isDirty` rests on the same comparison. `saveItemDetail` sends
 * the parts that differ, together with the `lastUpdatedOn` they were based on, and rebuilds
 * `stored` from the answer. Whether the score comes from the field, the rubric or the group is
 * worked out by getters on each read, so `assignmentResponse` has to be set before they are asked.
 */
import type { ReactNode } from 'react'
import { ErrorBlock } from '#classes/class-page/shell/blocks.tsx'
import { confirm } from '#drive/details/questions.tsx'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import {
  ASSIGNMENT_REFUSALS,
  LONGEST_NOTES,
  type ScoreUpdate,
  type StudentAssignment,
} from '#tenant-server/contract/assignments.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { OpenFailure } from '../../frame/OpenFailure.tsx'
import { emptyGrading, type RubricCriterion, type RubricGrading } from '../../rubrics/model/Rubric.ts'
import { gradeOf, rowsOf, rubricScore, withoutLostGrades } from '../../rubrics/model/rubricPoints.ts'
import { formatMoment, Sheet, StatusTags } from '../Sheet.tsx'
import { ASSIGNMENT_STATUS } from '../services/ASSIGNMENT_STATUS_CONSTANTS.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import { isValidScore, readScore, takesMarks } from '../services/effectiveScore.ts'
import { ResponseContents } from './ResponseContents.tsx'

/**
 * The form's unsaved state. The live fields, `stored` and the drafts share this shape, so a new
 * input has to be added here, in `entered` and in `readStored`.
 */
type Entered = Pick<
  ScorePanel,
  '_typedScore' | '_scoreOverride' | '_overrideReason' | 'keepsScore' | '_feedback' | 'rubricGrading'
>

interface Draft {
  entered: Entered
  /** When what it was based on had been saved. */
  lastUpdatedOn?: number
}

/**
 * Shared by the panels of this module, so a new panel for the same response finds what an earlier
 * one left.
 */
const drafts = new TabDrafts<Draft>('score')

/** One student's or one group's response, with its score and feedback. */
export class ScorePanel extends LegacyView {
  /**
   * `declare` emits no field. A plain declaration could reset to undefined what the base
   * constructor has assigned from its options.
   */
  declare responseId: string
  declare title: string
  /**
   * Undefined until the first load. It is replaced by a new object and not changed in place, which
   * `readResponse` relies on to notice a save.
   */
  declare assignmentResponse?: StudentAssignment
  /**
   * Wrapped in an object, so that it is truthy even if what was thrown is not.
   */
  declare failure?: { error: unknown }
  /** It waited for its score when it was opened. */
  declare wasToScore?: boolean
  declare _typedScore: string
  declare _scoreOverride: boolean
  declare _overrideReason: string
  /** The score from before the work was given back counts again. */
  declare keepsScore: boolean
  declare _feedback: string
  /**
   * Replaced as a whole on each edit. `saveItemDetail` compares it by identity, and after a reset
   * it is the same object as the one in `stored`.
   */
  declare rubricGrading: RubricGrading
  declare showsScoreError: boolean
  /** What was entered as it is stored. */
  declare private stored: Entered

  override get EVENTS() {
    return {
      ...super.EVENTS,
      LOADED: 'response:loaded',
      DOWNLOAD_RESOURCE: 'resource:download',
      TOGGLE_RUBRIC: 'rubric:toggle',
      SCORE_ENTERED: 'score:entered',
      VISIBILITY_WANTED: 'visibility:wanted',
      SAVE_SUCCESS: 'save:success',
    }
  }

  override afterRender(): void {
    // Nothing waits for the fetch, as `fetchResponse` turns a failed read into `failure` and a
    // notice itself.
    super.afterRender()
    this.untilDestroyed(drafts.hold(this.draftKey))
    void this.fetchResponse()
  }

  /** Turned in, or closed. */
  get isOver(): boolean {
    const { assignmentResponse: response, isClosed } = this
    return response !== undefined && takesMarks({ isClosed }, response)
  }

  private get isClosed(): boolean {
    return this.assignmentResponse?.assignmentTracker.status === ASSIGNMENT_STATUS.CLOSED
  }

  get _maxScore(): number {
    // 0 stands both for a response that hasn't loaded and for an assignment without a score. The
    // getters below take it as not scored.
    return this.assignmentResponse?.assignmentTracker.score ?? 0
  }

  get _rubricMaxScore(): number {
    return this.assignmentResponse?.rubric?.maxPoints ?? 0
  }

  /** The group of a member's response. */
  get group() {
    return this.assignmentResponse?.groupAssignmentDTO
  }

  get _showScoringOptions(): boolean {
    return this.isOver && this._maxScore > 0
  }

  /** Nothing of a closed delivery can be changed. */
  private get canBecomeScored(): boolean {
    return this._maxScore === 0 && !this.isClosed
  }

  get _hasRubric(): boolean {
    // Doesn't ask for a highest score, so the rubric of an unscored assignment can still be filled
    // in. A member's response has none of its own here, as the group is rated.
    return Boolean(this.assignmentResponse?.rubric) && this.isOver && !this.group
  }

  get _isScoringRubric(): boolean {
    // The total follows the ratings only if both the assignment and its rubric carry points.
    return this._showScoringOptions && this._hasRubric && this._rubricMaxScore > 0
  }

  get _showOverrideOptions(): boolean {
    // Overriding makes sense where something else gives the score, either the rubric or the group.
    return this._isScoringRubric || (this._showScoringOptions && Boolean(this.group))
  }

  /** The rubric's points can't stand for a score with another maximum. */
  get _disableOverRideScore(): boolean {
    // With a rubric of 10 points and a highest score of 12 this is true. `readStored` then sets
    // the override, and its tick is locked.
    return this._isScoringRubric && this._rubricMaxScore !== this._maxScore
  }

  get _enableScoreInput(): boolean {
    // `saveItemDetail` reads the typed score under the same condition, so a read-only field is
    // never sent as if it had been typed.
    return !this._showOverrideOptions || this._scoreOverride
  }

  /** A member's comes from the group. */
  get takesScore(): boolean {
    return this._hasRubric || (this._showScoringOptions && this._enableScoreInput)
  }

  get _rubricScore(): number | null {
    // The response's own `rubricScore` is renamed, as it would otherwise hide the imported
    // function. What the current ratings give goes first, and the stored value serves when they
    // give nothing.
    const { rubric = {}, rubricScore: stored = null } = this.assignmentResponse ?? {}
    return rubricScore(rubric, this.rubricGrading) ?? stored
  }

  /** As the field shows it. */
  get _totalScore(): string {
    // Typed text is returned untouched, so half-entered numbers survive rendering. Below, `??`
    // lets a score of 0 through and turns a missing one into an empty field.
    if (this._enableScoreInput) return this._typedScore
    return formatNumber((this.group ? this.group.totalScore : this._rubricScore) ?? '')
  }

  async fetchResponse(): Promise<void> {
    try {
      const response = await this.readResponse()
      // The panel may have been closed during the request. Then neither the answer nor an error
      // may touch it.
      if (!this.isDestroyed) this.load(response)
    } catch (error) {
      if (this.isDestroyed) return
      this.failure = { error }
      showRefusal(error, this.lang.assignment.scoring.responseFetchFailMessage)
    }
  }

  /**
   * Another window may have scored or closed it or given it a maximum, or the student turned it in. What is being entered
   * stays.
   */
  async catchUp(): Promise<void> {
    // Asked here to spare the request and again after it, as the teacher may start typing while it
    // runs. A failed read rejects to the caller.
    if (this.isDirty()) return
    const response = await this.readResponse()
    // Missing values join as empty text, so '1,COMPLETED,,' turns into '1,COMPLETED,,12' once a
    // score is set. The assignment's own values are needed because they can change while
    // `lastUpdatedOn` stays the same.
    const stateOf = (one?: StudentAssignment) =>
      [one?.lastUpdatedOn, one?.status, one?.assignmentTracker.status, one?.assignmentTracker.score].join()
    const isChanged = stateOf(response) !== stateOf(this.assignmentResponse)
    if (isChanged && !this.isDestroyed && !this.isDirty()) this.load(response)
  }

  /** What has been saved here since it was asked for is newer than the answer. */
  private async readResponse(): Promise<StudentAssignment> {
    const shown = this.assignmentResponse
    const response = await AssignmentService.getStudentResponse(this.responseId)
    // Compared by identity. If 9 was saved while an answer with 7 was on its way, the 7 is dropped
    // and the response read again, until nothing has replaced it during a read.
    return this.assignmentResponse === shown ? response : this.readResponse()
  }

  override load(response: StudentAssignment): void {
    // Has to be read first: `resetForm` makes the fields equal to `stored`, and `change` then
    // deletes the draft.
    const draft = drafts.get(this.draftKey)
    Object.assign(this, { assignmentResponse: response, failure: undefined })
    // Once true it stays true, so scoring the work and loading it again doesn't undo it.
    this.wasToScore ||= response.isToScore
    // Needs the new response in place, as the getters it asks read that. `resetForm` in turn needs
    // the new `stored`.
    this.stored = this.readStored(response)
    this.resetForm()
    this.trigger(this.EVENTS.LOADED)
    if (draft) this.goOn(draft)
  }

  /** A score from before the work was given back stands beside the form, which begins anew. */
  private readStored(response: StudentAssignment): Entered {
    const { earlierScore, totalScore: score } = response
    // Tested against undefined, so an earlier score of 0 counts too.
    const isNew = earlierScore !== undefined
    // A score that was typed before the rubric came would go with the next one.
    const predatesRubric = this._isScoringRubric && response.rubricScore === null && score !== null
    // A stored 7 without a rubric score counts as overridden and stays. With an earlier score the
    // override is dropped: 5 with `scoreOverride` set begins as an empty field without the tick,
    // unless the rubric's maximum forces it.
    const isOverridden = !isNew && (Boolean(response.scoreOverride) || predatesRubric)
    return {
      _typedScore: formatNumber(score ?? ''),
      _scoreOverride: this._disableOverRideScore || (this._showOverrideOptions && isOverridden),
      _overrideReason: isNew ? '' : (response.overrideReason ?? ''),
      keepsScore: false,
      _feedback: response.notes ?? '',
      rubricGrading: response.rubricTracker ?? emptyGrading(),
    }
  }

  /** The page was thrown away before this was saved. If somebody else has scored since, saving asks as ever. */
  private goOn({ entered, lastUpdatedOn }: Draft): void {
    const { rubricGrading } = this.stored
    const { rubric = {} } = this.assignmentResponse!
    const rated = withoutLostGrades(rubric, entered.rubricGrading)
    // Compared by content. If the ratings are the same, the stored object is used again, as a copy
    // would look like a new rating to `saveItemDetail`.
    const isRated = JSON.stringify(rated) !== JSON.stringify(rubricGrading)
    // A draft based on time 1 over a response of time 2 goes on with 1. The next save sends that,
    // and `change` writes it into the draft again, so a further reload keeps it as well.
    this.assignmentResponse = { ...this.assignmentResponse!, lastUpdatedOn }
    this.change({ ...entered, rubricGrading: isRated ? rated : rubricGrading })
  }

  private get draftKey(): string {
    // The user is part of the key, so people who share a tab don't get each other's entries.
    return `${UserStore.userId()}/${this.responseId}`
  }

  change(changes: Partial<Entered>): void {
    // Spreading in `false` adds nothing, so the error stays until the score is typed or reset.
    Object.assign(this, changes, '_typedScore' in changes && { showsScoreError: false })
    const { entered, assignmentResponse } = this
    // Typing back what is stored drops the draft, as there is nothing left to restore.
    if (this.hasChanged(entered))
      drafts.set(this.draftKey, { entered, lastUpdatedOn: assignmentResponse?.lastUpdatedOn })
    else drafts.delete(this.draftKey)
  }

  /** The field then shows the earlier score, or what it showed before. */
  keepScore(keepsScore: boolean): void {
    const { _typedScore, _scoreOverride, _overrideReason } = this.stored
    // Goes back to the stored score first, so the next check sees what the form shows without the
    // earlier score. Ratings aren't touched.
    this.change({ keepsScore, _typedScore, _scoreOverride, _overrideReason })
    const earlier = formatNumber(this.assignmentResponse?.earlierScore ?? '')
    // If the rubric gives 9 and the earlier score was 9, nothing needs overriding. If it gives 12
    // and the earlier score was 5, the 5 is typed in and the override ticked, where there is one.
    if (!keepsScore || this._totalScore === earlier) return
    const { overrideReason = '' } = this.assignmentResponse!
    this.change({ _typedScore: earlier, _scoreOverride: this._showOverrideOptions, _overrideReason: overrideReason })
  }

  rate(criterion: RubricCriterion, ratingId: string): void {
    const before = gradeOf(this.rubricGrading, criterion)
    const grade = {
      criteriaComments: before?.criteriaComments ?? '',
      rubricCriteria: criterion,
      rubricCriteriaRatingSelected: { id: ratingId },
    }
    // The row's previous grade is left out by identity, and its comment was carried over above. A
    // row that is rated for the first time is just added. Copying keeps the ratings in `stored` as
    // they were.
    const criteriaGradeDTOs = [...this.rubricGrading.criteriaGradeDTOs.filter((one) => one !== before), grade]
    this.change({ rubricGrading: { ...this.rubricGrading, criteriaGradeDTOs } })
  }

  comment(criterion: RubricCriterion, criteriaComments: string): void {
    // A comment belongs to a grade. For a row without one nothing matches, and the list keeps its
    // content.
    const grade = gradeOf(this.rubricGrading, criterion)
    const criteriaGradeDTOs = this.rubricGrading.criteriaGradeDTOs.map((one) =>
      one === grade ? { ...one, criteriaComments } : one,
    )
    this.change({ rubricGrading: { ...this.rubricGrading, criteriaGradeDTOs } })
  }

  /** What was scored before a colleague gave the work back waits until it is turned in again. */
  isDirty(): boolean {
    if (!this.assignmentResponse) return false
    // For work that isn't over just the feedback is compared. A typed 7 then stays in the form and
    // the draft without counting as unsaved.
    return this.hasChanged(this.isOver ? this.entered : { ...this.stored, _feedback: this._feedback })
  }

  resetForm(): void {
    // As this includes `_typedScore`, it clears the range error along with the draft.
    this.change(this.stored)
  }

  async saveItemDetail(): Promise<void> {
    // Null if the rubric or the group gives the score. The update then carries an empty
    // `totalScore`.
    const score = this._showScoringOptions && this._enableScoreInput ? readScore(this._typedScore) : null
    this.showsScoreError = score !== null && !isValidScore(score, this._maxScore)
    if (this.showsScoreError) {
      const field = this.element?.querySelector<HTMLElement>('[name=totalScore]')
      // What is wrong is said under it.
      field?.scrollIntoView({ block: 'center' })
      field?.focus()
      // Rejects, as a refused request does, so that the caller doesn't go on as if it were saved.
      throw new Error('The score is out of range')
    }
    // Taken before the question and the request. Comparing the fields with it afterwards shows
    // what was typed in the meantime.
    const { entered, stored } = this
    const hasFeedback = entered._feedback !== stored._feedback
    const isGraded = this.isOver && entered.rubricGrading !== stored.rubricGrading
    // A new rating counts as scoring too, so the score fields go along with it. On work that isn't
    // over neither is sent.
    const isScored =
      isGraded ||
      (this.isOver &&
        (['_typedScore', '_scoreOverride', '_overrideReason', 'keepsScore'] as const).some(
          (field) => entered[field] !== stored[field],
        ))
    if (isGraded && !(await this._allRubricCriteriaGradedConfirmation())) throw new Error('The teacher goes on rating')
    // A member's response has `group`, the group's own doesn't. This decides under which key
    // `responseId` is sent.
    const isGroup = this.assignmentResponse?.groupAssignment && !this.group
    // Parts that weren't touched are left undefined or out, so a colleague's newer feedback isn't
    // overwritten by somebody who only scores.
    const update: ScoreUpdate = {
      lastUpdatedOn: this.assignmentResponse?.lastUpdatedOn,
      notes: hasFeedback ? entered._feedback : undefined,
      ...(isScored && {
        totalScore: score ?? '',
        scoreOverride: entered._scoreOverride,
        overrideReason: entered._overrideReason,
        keepsScore: entered.keepsScore,
      }),
      retakeLBAs: [],
      rubricGradeDTO: isGraded ? entered.rubricGrading : undefined,
      [isGroup ? 'groupAssignmentId' : 'studentAssignmentId']: this.responseId,
    }
    try {
      this.assignmentResponse = await AssignmentService.updateScoreAndNotes(update)
    } catch (error) {
      showRefusal(error, this.lang.assignment.scoring.saveScoreErrorMessage)
      // Once the work is read again `isOver` tells that it was given back, and the next save sends
      // the feedback alone. The error still goes to the caller.
      if (hasError(error, ASSIGNMENT_REFUSALS.notTurnedIn)) await this.readAgain()
      throw error
    }
    // What wasn't sent may have been changed by a colleague. What was typed meanwhile stays, and waits for the next save.
    const read = this.readStored(this.assignmentResponse)
    // Feedback that was sent counts as stored in the form it was typed in, so the answer's version
    // doesn't replace the text in the editor.
    this.stored = hasFeedback ? { ...read, _feedback: entered._feedback } : read
    const isUnsent = (field: string) => !this.isOver && field !== '_feedback'
    // Keeps what differs from the snapshot and, on work that isn't over, the score fields that
    // weren't sent. Untouched feedback takes what the answer brings.
    const typed = Object.entries(this.entered).filter(
      ([field, value]) => isUnsent(field) || value !== entered[field as keyof Entered],
    )
    this.change({ ...this.stored, ...Object.fromEntries(typed) })
    this.trigger(this.EVENTS.SAVE_SUCCESS)
  }

  /** The user has been told of what has changed. What was entered stays. */
  private async readAgain(): Promise<void> {
    const response = await AssignmentService.getStudentResponse(this.responseId)
    // Written before `load`, which picks it up and puts the entries back. It carries the new time,
    // so the next save is based on the response that was just read.
    drafts.set(this.draftKey, { entered: this.entered, lastUpdatedOn: response.lastUpdatedOn })
    if (!this.isDestroyed) this.load(response)
  }

  async _allRubricCriteriaGradedConfirmation(): Promise<boolean> {
    const texts = this.lang.assignment.scoring.rubric
    // A rubric that doesn't give the score yields no rows. `every` is true for an empty list, so
    // no question is asked then.
    const rows = this._isScoringRubric ? rowsOf(this.assignmentResponse!.rubric!) : []
    if (rows.every((row) => gradeOf(this.rubricGrading, row))) return true
    return confirm({
      title: texts.applyConfirmTitle,
      msg: texts.applyConfirmMessage,
      yesText: texts.applyConfirmYesText,
      noText: texts.applyConfirmNoText,
    })
  }

  override _tplContent(): ReactNode {
    const { assignmentResponse: response, failure } = this
    const texts = this.lang.assignment.scoring
    // Comes before the check for a response, as a failed first read leaves none. The waiting sheet
    // would otherwise stay, with no way to retry.
    if (failure) return <OpenFailure isRefused={isRefusal(failure.error)} onRetry={() => this.fetchResponse()} />
    if (!response) {
      return (
        <Sheet title={this.title}>
          <div className="ov-skeleton ov-sheet__waiting" />
        </Sheet>
      )
    }
    // An unscored assignment with a rubric shows both the rubric button and the hint about
    // scoring. Feedback can be written whether or not the work was turned in.
    return (
      <Sheet title={this.title} aside={<StatusTags {...response} />}>
        {response.submitTime !== undefined && (
          <p className="ov-sheet__note">
            {stringFormat(texts.submittedTimeDisplay, formatMoment(response.submitTime))}
          </p>
        )}
        <ResponseContents
          response={response}
          onDownload={(item) => this.trigger(this.EVENTS.DOWNLOAD_RESOURCE, { item })}
        />
        {(this._showScoringOptions || this._hasRubric) && this.renderScore()}
        {this.isOver && this.canBecomeScored && (
          <div className="ov-sheet__part">
            <p className="ov-sheet__note">{stringFormat(texts.notScored, this.lang.assignment.assign.scored)}</p>
          </div>
        )}
        <div className="ov-sheet__part">
          <h3>{texts.feedbackLabel}</h3>
          <RichTextField
            editor="learnerNotes"
            aria-label={texts.feedbackLabel}
            rows={4}
            disabledTools={['JustifyLeft', 'JustifyCenter', 'JustifyRight', 'Table']}
            value={this._feedback}
            onChange={(event) => this.change({ _feedback: event.getData() })}
          />
          {this.isOver && !response.assignmentTracker.showScores && (
            <p className="ov-sheet__note ov-sheet__line">
              {texts.notShownYet}
              <Button
                useLinkStyles
                text={texts.assignmentDetailsLabel}
                action={() => this.trigger(this.EVENTS.VISIBILITY_WANTED)}
              />
            </p>
          )}
        </div>
      </Sheet>
    )
  }

  private get entered(): Entered {
    const { _typedScore, _scoreOverride, _overrideReason, keepsScore, _feedback, rubricGrading } = this
    return { _typedScore, _scoreOverride, _overrideReason, keepsScore, _feedback, rubricGrading }
  }

  private hasChanged(entered: Entered): boolean {
    // Compares text, so the order of keys matters. `entered` and `readStored` list them in the
    // same order, and spreading over `stored` keeps it.
    return JSON.stringify(entered) !== JSON.stringify(this.stored)
  }

  private renderScore(): ReactNode {
    const texts = this.lang.assignment.scoring
    const { _maxScore: most, _rubricScore: byRubric } = this
    const { earlierScore } = this.assignmentResponse!
    const toggleRubric = () => this.trigger(this.EVENTS.TOGGLE_RUBRIC)
    // Ticking the override copies the shown score into the field, so a 9 from the rubric is there
    // to be edited. Typing a score withdraws `keepsScore`, as it is then no longer the earlier
    // one.
    return (
      <div className="ov-sheet__part">
        {this._showScoringOptions && <h3>{texts.scoreLabel}</h3>}
        <div className="ov-sheet__line" ref={takeFocus}>
          {this._showScoringOptions && (
            <label className="ov-score-field">
              <input
                name="totalScore"
                className="form-control ov-num"
                inputMode="decimal"
                autoComplete="off"
                aria-label={`${texts.scoreLabel} ${stringFormat(texts.outOf, most)}`}
                aria-invalid={this.showsScoreError}
                readOnly={!this._enableScoreInput}
                value={this._totalScore}
                onChange={({ target }) => this.change({ _typedScore: target.value, keepsScore: false })}
                onKeyDown={(event) => {
                  if (event.key !== 'Enter') return
                  // Else it would go on in the field that has the focus then.
                  event.preventDefault()
                  // A key that is held down repeats, and just its first press may report the
                  // score.
                  if (!event.repeat) this.trigger(this.EVENTS.SCORE_ENTERED)
                }}
              />
              {stringFormat(texts.outOf, most)}
            </label>
          )}
          {this._hasRubric && (
            <Button
              buttonType={this._isScoringRubric && !this._enableScoreInput ? 1 : 2}
              icon="p-icon-table"
              text={this.lang.assignment.builder.assignmentRubricTitle}
              action={toggleRubric}
            />
          )}
        </div>
        {earlierScore !== undefined && (
          <>
            <div className="alert alert-warning" role="status">
              <p>
                <strong>
                  {formatNumber(earlierScore)} {stringFormat(texts.outOf, most)}
                </strong>
                <br />
                {texts.earlierScore}
              </p>
            </div>
            <Tick checked={this.keepsScore} onChange={(keepsScore) => this.keepScore(keepsScore)}>
              {texts.keepScore}
            </Tick>
          </>
        )}
        {this.showsScoreError && <ErrorBlock>{stringFormat(texts.scoreRangeError, most)}</ErrorBlock>}
        {this._isScoringRubric && this._scoreOverride && byRubric !== null && (
          <p className="ov-sheet__note">{stringFormat(texts.rubricScore, byRubric, this._rubricMaxScore)}</p>
        )}
        {this._showOverrideOptions && (
          <Tick
            checked={this._scoreOverride}
            disabled={this._disableOverRideScore}
            onChange={(_scoreOverride) => this.change({ _scoreOverride, _typedScore: this._totalScore })}
          >
            {this.group ? texts.overrideGroup : texts.overrideRubric}
          </Tick>
        )}
        {this._disableOverRideScore && <p className="ov-sheet__note">{texts.forcedOverride}</p>}
        {this._scoreOverride && (
          <TextField
            label={texts.overrideReasonLabel}
            maxLength={LONGEST_NOTES}
            value={this._overrideReason}
            onChange={(_overrideReason) => this.change({ _overrideReason })}
          />
        )}
      </div>
    )
  }
}

/** Whoever opens a work types its score at once, or goes to the rubric that gives it. The work stays in view. */
function takeFocus(line: HTMLElement | null): void {
  // Takes the first match in the line, so a read-only score field is passed over for the rubric
  // button. The function lives outside the class to stay the same between renders. React would
  // call a new one each time, and the focus would jump back here. On removal it gets null.
  const field = line?.querySelector<HTMLElement>('input:read-write, button')
  field?.focus({ preventScroll: true })
  // Selected, so that typing replaces the shown score.
  if (field instanceof HTMLInputElement) field.select()
}
