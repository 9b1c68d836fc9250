/*
 * Lets a teacher choose who gets an assignment, whether they work together and how it is scored,
 * and turns this into a delivery to store. `reload` comes first: it reads the roster, the
 * groupings and an edited delivery, and sets `state` to 'loaded'. From then on `choice`, read
 * against `_availableStudentsList`, gives the counts, the lists and the form data. Panels sent out
 * with the `PROMPT` event replace its students or groups when they are done. `getFormData` checks
 * nothing itself, so `validate` has to come before it.
 */
import type { ReactNode } from 'react'
import { StudentGroupingService } from '#classes/class-page/services/StudentGroupingService.ts'
import { ErrorBlock } from '#classes/class-page/shell/blocks.tsx'
import { plain } from '#drive/plain.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import {
  type Assignment,
  type AssignmentDelivery,
  type DeliveredGroup,
  HIGHEST_MAXIMUM,
  type TrackerDetails,
} from '#tenant-server/contract/assignments.ts'
import type { Grouping, StudentRecord } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { AssignmentService } from '../services/AssignmentService.ts'
import { AssignmentTrackerService } from '../services/AssignmentTrackerService.ts'
import { isValidScore, readScore } from '../services/effectiveScore.ts'
import { TickListPanel } from '../TickListPanel.tsx'
import {
  ASSIGNMENT_ROSTER_TYPES,
  countAssigned,
  followGroup,
  getStudentGroups,
  getStudentList,
  type RosterChoice,
  type RosterType,
  readRosterChoice,
  WHOLE_CLASS_CHOICE,
} from './rosterChoice.ts'

const { WHOLE_CLASS, WHOLE_AND_FUTURE_CLASS, SELECTED_STUDENTS, SELECTED_GROUPS } = ASSIGNMENT_ROSTER_TYPES

/** The part of the planner's form that says who gets an assignment, whether they work together, and its scoring. */
export class AssignForm extends LegacyView {
  /** The assignment's id. */
  declare eventId: string
  declare selectedClass: { id: string }
  declare assignment?: Assignment
  /** The delivery that is edited. */
  declare assignmentTracker?: TrackerDetails
  declare calendarId?: string
  /** The class has the assignment already, and a new delivery would be its second. */
  declare isGivenAlready?: boolean
  /**
   * Replaced as a whole and not changed in place, since it can be the shared `WHOLE_CLASS_CHOICE`.
   */
  declare choice: RosterChoice
  declare _availableStudentsList: StudentRecord[]
  declare _groupings: Grouping[]
  declare _assignmentScored: boolean
  /** As it is typed. */
  declare maxScore: string
  declare _enableGroupCollab: boolean
  declare _shouldShowRubricUnScoreWarning: boolean
  /**
   * False until `validate` is called, so that a form nobody has tried to send shows no errors.
   */
  declare showsErrors: boolean
  declare state: 'loading' | 'loaded' | 'failed'
  /**
   * The number of the latest `reload`, by which an answer for an earlier class is known to be
   * stale.
   */
  declare private reads: number

  override get EVENTS() {
    return { ...super.EVENTS, TRACKER_INFO_LOADED: 'tracker:info:loaded', PROMPT: 'prompt' }
  }

  override init(options: object): void {
    const flags = { _assignmentScored: false, _enableGroupCollab: false, _shouldShowRubricUnScoreWarning: false }
    super.init({ ...flags, maxScore: '', showsErrors: false, state: 'loading', reads: 0, ...options })
    // Set after the options, which therefore can't bring a choice or a roster. Those come from
    // `reload`.
    Object.assign(this, { choice: WHOLE_CLASS_CHOICE, _availableStudentsList: [], _groupings: [] })
  }

  /** A delivery that has the choice already keeps it, also where the school no longer offers it. */
  get futureStudentsAssignable(): boolean {
    const isOffered =
      AppConfig.isAssignFutureStudentsAssignmentsEnabled() || this.assignmentTracker?.deliverToFutureEnrolled
    // Group work rules the choice out, which is why `setGroupCollab` moves a delivery that has it
    // back to the whole class.
    return !this._enableGroupCollab && Boolean(isOffered)
  }

  get assignedCount(): number {
    return countAssigned(this.choice, this._availableStudentsList)
  }

  /** Of those who are to get it. */
  get countWithoutSignIn(): number {
    // Goes by ids, since a chosen student may be no more than an id. The roster knows who can't
    // sign in, and a student of two groups counts once.
    const ids = new Set(getStudentList(this.choice, this._availableStudentsList).map(({ id }) => id))
    return this._availableStudentsList.filter(({ id, hasNoSignIn }) => hasNoSignIn && ids.has(id)).length
  }

  /** Reads the class, and the delivery that `calendarId` names if one is edited. */
  async reload(calendarId?: string | null, selectedClass = this.selectedClass): Promise<void> {
    const read = ++this.reads
    // Taken before anything is replaced. A rubric turns scoring on only at this first load; when
    // the teacher turns it off and picks another class, it stays off.
    const isFirst = this._availableStudentsList.length === 0 && !this._assignmentScored
    Object.assign(this, { calendarId, selectedClass, state: 'loading' })
    const given = plain(this.assignmentTracker)
    // A delivery that was handed in goes before `calendarId`. Without either, a new one is made.
    const trackerId = given?.id ?? calendarId
    try {
      // The three reads don't depend on each other and run together. A delivery that has its
      // `responses` isn't fetched again, and the class is asked for an earlier delivery only when
      // a new one is made.
      const [{ students, groupings }, tracker, isGivenAlready] = await Promise.all([
        StudentGroupingService.getStudentAndGrouping(selectedClass.id),
        given?.responses || !trackerId ? given : AssignmentService.getTrackerDetails(trackerId),
        !trackerId && this.isGivenTo(selectedClass),
      ])
      // Waits for the delivery, because with one the assignment isn't fetched.
      const assignment = await this.findAssignment(tracker)
      // Stands after the last await: an answer that a newer `reload` has overtaken, or that comes
      // to a destroyed form, changes nothing.
      if (read !== this.reads || this.isDestroyed) return
      // The choice goes back to the whole class, as students chosen before may be of another
      // class. The roster has to be in place before `loadAssignmentTracker` compares the delivery
      // with it.
      Object.assign(this, { _availableStudentsList: students, _groupings: groupings, choice: WHOLE_CLASS_CHOICE })
      Object.assign(this, { assignment, assignmentTracker: tracker, isGivenAlready, state: 'loaded' })
      // An edited delivery goes by its own rubric points, even if it has none: with a rubric of 20
      // on the assignment alone the result is 0, and no warning is shown.
      const rubricPoints = (tracker ? tracker.rubricMaxScore : assignment?.rubric?.maxPoints) ?? 0
      this._shouldShowRubricUnScoreWarning = rubricPoints > 0
      // An edited delivery brings its own scoring. A new one with a rubric of 20 points starts as
      // scored, with 20 as its maximum.
      if (tracker) this.loadAssignmentTracker()
      else if (isFirst && rubricPoints > 0)
        Object.assign(this, { _assignmentScored: true, maxScore: formatNumber(rubricPoints) })
    } catch (error) {
      ErrorLog.error('AssignForm -> reload', error)
      // A stale failure is logged but leaves the state to the newer read.
      if (read === this.reads) this.state = 'failed'
    }
  }

  /** Takes those out of the choice who have left the class since the form was opened. */
  async followRoster(): Promise<void> {
    // A failure goes to the caller, and `state` stays as it is.
    const { students } = await StudentGroupingService.getStudentAndGrouping(this.selectedClass.id)
    const isThere = ({ id }: { id: string }) => students.some((student) => student.id === id)
    // Read after the await, so that what the teacher chose in the meantime isn't lost.
    const { choice } = this
    // A group stays in the choice even when all its members have left; `validate` then counts
    // nobody in it.
    const groups = choice.groups.map((group) => ({ ...group, studentList: group.studentList.filter(isThere) }))
    this._availableStudentsList = students
    this.choice = { ...choice, students: choice.students.filter(isThere), groups }
  }

  /**
   * Puts a stored delivery into the form's fields. It does nothing for a new delivery, and the
   * event comes last, when the fields already agree with it.
   */
  loadAssignmentTracker(): void {
    const assignmentTracker = plain(this.assignmentTracker)
    if (!assignmentTracker) return
    this._assignmentScored = assignmentTracker.scored
    // A score of 0 is treated like a missing one.
    this.maxScore = formatNumber(assignmentTracker.score || '')
    this._enableGroupCollab = assignmentTracker.groupAssignment
    this.choice = readRosterChoice(assignmentTracker, this._availableStudentsList)
    this.trigger(this.EVENTS.TRACKER_INFO_LOADED, { assignmentTracker })
  }

  getStudentList() {
    return getStudentList(this.choice, this._availableStudentsList)
  }

  /**
   * Unless groups were chosen this is one group without a `groupId` that holds everybody chosen.
   * `readRosterChoice` knows it by that when the delivery is opened again.
   */
  getStudentGroups(): DeliveredGroup[] {
    return getStudentGroups(this.choice, this._availableStudentsList)
  }

  /**
   * Sends either `studentGroups` or `studentList`, not both. The `id` is null for a new delivery,
   * and an edited one returns the `lastUpdatedOn` it was read with. A maximum that is 0 or can't
   * be read goes out as '', and a typed one is sent even when scoring is off.
   */
  getFormData(): AssignmentDelivery {
    const groupAssignment = this._enableGroupCollab
    return {
      id: this.assignmentTracker?.id ?? null,
      lastUpdatedOn: this.assignmentTracker?.lastUpdatedOn,
      assignmentId: this.eventId,
      sectionId: this.selectedClass.id,
      scored: this._assignmentScored,
      score: readScore(this.maxScore) || '',
      deliverToFutureEnrolled: this.choice.type === WHOLE_AND_FUTURE_CLASS,
      groupAssignment,
      ...(groupAssignment ? { studentGroups: this.getStudentGroups() } : { studentList: this.getStudentList() }),
    }
  }

  /**
   * From the first call on the form shows its errors, and they go away as the teacher corrects it.
   * A form that is loading or has failed is never valid.
   */
  validate(): boolean {
    this.showsErrors = true
    return this.state === 'loaded' && this.assignedCount > 0 && !this.lacksMaxScore
  }

  /**
   * The type is set first, so that the count is that of the new type. Going to selected students
   * with none chosen counts 0 and opens the panel at once; with some kept from before it stays
   * closed. In an empty class the whole-class types count 0 as well, but have no panel to open.
   */
  setRosterType(type: RosterType): void {
    this.choice = { ...this.choice, type }
    if (this.assignedCount === 0) this.promptChoice()
  }

  /**
   * Turning it off again doesn't bring back the choice of future students.
   */
  setGroupCollab(isOn: boolean): void {
    this._enableGroupCollab = isOn
    if (isOn && this.choice.type === WHOLE_AND_FUTURE_CLASS) this.setRosterType(WHOLE_CLASS)
  }

  override _tplContent(): ReactNode {
    const texts = this.lang.assignment.assign
    const { instructionsTitle } = this.lang.assignment.builder
    const { assignedCountLabel, maxScoreRequired, studentSelectionRequired } = this.lang.drive.details.actions.event
    const { state, showsErrors, assignedCount, countWithoutSignIn, _assignmentScored: isScored } = this
    if (state === 'loading') return <div className="ov-skeleton ov-assign-form__waiting" />
    // Trying again uses the class and `calendarId` that the failed call left behind.
    if (state === 'failed') {
      return (
        <div className="ov-assign-form ov-stack mod-tight">
          <ErrorBlock>{texts.loadFailed}</ErrorBlock>
          <Button text={this.lang.core.loadFailure.retry} action={() => this.reload(this.calendarId)} />
        </div>
      )
    }
    const types = Object.values(ASSIGNMENT_ROSTER_TYPES)
    // An edited delivery is judged by its own instructions and resources, a new one by those of
    // the assignment.
    const given = this.assignmentTracker ?? this.assignment
    const hasQuestions = given?.resources?.some((one) => one.hasQuestions)
    // When neither is known, as after a failed read of the assignment, there is no warning, since
    // nothing shows that the task is missing.
    const hasTask = !given || hasContent(given.instructions) || Boolean(given.resources?.length)
    return (
      <div className="ov-assign-form ov-stack mod-tight">
        {this.isGivenAlready && <Warning text={texts.givenAlready} />}
        {!hasTask && <Warning text={stringFormat(texts.withoutTask, instructionsTitle)} />}
        {countWithoutSignIn > 0 && (
          <Warning text={stringFormat(this.lang.feedPost.reach.withoutSignIn, countWithoutSignIn)} />
        )}
        <fieldset className="ov-tick-list">
          <legend className="form-label">{texts.recipients}</legend>
          {types.map(
            (type) => (type !== WHOLE_AND_FUTURE_CLASS || this.futureStudentsAssignable) && this.renderType(type),
          )}
          <p className="help-block" aria-live="polite">
            {stringFormat(assignedCountLabel, assignedCount, this._availableStudentsList.length)}
          </p>
          {showsErrors && assignedCount === 0 && <ErrorBlock>{studentSelectionRequired}</ErrorBlock>}
        </fieldset>
        <Tick checked={this._enableGroupCollab} onChange={(isOn) => this.setGroupCollab(isOn)}>
          {texts.groupCollab}
        </Tick>
        {this._enableGroupCollab && hasQuestions && <Warning text={texts.assessmentWarning} />}
        <Tick checked={isScored} onChange={(isOn) => this.set('_assignmentScored', isOn)}>
          {texts.scored}
        </Tick>
        {isScored && (
          <TextField
            name="maxScore"
            inputMode="decimal"
            autoComplete="off"
            label={texts.maxScore}
            value={this.maxScore}
            error={showsErrors && this.lacksMaxScore ? maxScoreRequired : undefined}
            onChange={(text) => this.set('maxScore', text)}
          />
        )}
        {this._shouldShowRubricUnScoreWarning && !isScored && <Warning text={texts.rubricUnscoredWarning} />}
      </div>
    )
  }

  /**
   * Applies only to scored work. An empty text and 0 both count as lacking, and `HIGHEST_MAXIMUM`
   * is the bound that the score is checked against.
   */
  private get lacksMaxScore(): boolean {
    const score = readScore(this.maxScore)
    return this._assignmentScored && !(score && isValidScore(score, HIGHEST_MAXIMUM))
  }

  private renderType(type: RosterType): ReactNode {
    const texts = this.lang.assignment.assign
    const isChosen = type === this.choice.type
    // For groups this is the number of groups: two that share one of their five students show 2
    // here, while the line below the types says 5.
    const count = type === SELECTED_GROUPS ? this.choice.groups.length : this.assignedCount
    // Undefined for the whole-class types, which therefore get no button.
    const chooseText = { [SELECTED_STUDENTS]: texts.chooseStudents, [SELECTED_GROUPS]: texts.chooseGroups }[
      type as string
    ]
    return (
      <div key={type} className="ov-assign-form__choice">
        <Tick group="rosterType" checked={isChosen} onChange={() => this.setRosterType(type)}>
          {texts[type]} {isChosen && stringFormat(this.lang.drive.details.actions.event.typeCountLabel, count)}
        </Tick>
        {isChosen && chooseText && <Button buttonType={3} text={chooseText} action={() => this.promptChoice()} />}
      </div>
    )
  }

  /** The form does without it: it gives only the rubric's points and the warning. */
  private async findAssignment(tracker?: TrackerDetails): Promise<Assignment | undefined> {
    // The points of an edited delivery come from the delivery itself, so whatever is at hand will
    // do. An assignment that has its resources is taken as complete.
    if (tracker || this.assignment?.resources) return plain(this.assignment)
    return AssignmentService.getFullyLoadedAssignment(this.eventId).catch((error) => {
      ErrorLog.error('AssignForm -> assignment', error)
      return undefined
    })
  }

  /** The form does without it, too. */
  private async isGivenTo({ id }: { id: string }): Promise<boolean> {
    try {
      return (await AssignmentTrackerService.getActiveAssignmentCount(this.eventId, id)) > 0
    } catch (error) {
      // Caught here because a rejection would fail the whole `Promise.all` in `reload`, and with
      // it the form.
      ErrorLog.error('AssignForm -> isGivenTo', error)
      return false
    }
  }

  /**
   * The whole-class types leave nothing to pick, so no event is triggered for them.
   */
  private promptChoice(): void {
    const { type } = this.choice
    if (type === SELECTED_STUDENTS) this.trigger(this.EVENTS.PROMPT, { panel: this.createStudentPanel() })
    if (type === SELECTED_GROUPS) this.trigger(this.EVENTS.PROMPT, { panel: this.createGroupPanel() })
  }

  private createStudentPanel(): TickListPanel {
    const { chooseStudents: title, noStudents: emptyText } = this.lang.assignment.assign
    const roster = this._availableStudentsList
    const rows = roster.map((student) => ({ id: student.id, name: formatUserFullname(student) }))
    const ids = this.choice.students.map(({ id }) => id)
    // With an empty roster the only section has no rows, and the panel shows `emptyText`.
    const panel = new TickListPanel({ title, emptyText, sections: [{ rows }], ids })
    panel.bind(panel.EVENTS.DONE, (done: { ids: string[] }) => {
      // Filtering the roster gives whole records in roster order, whatever the order of the ticks:
      // ['c', 'a'] from a roster of a, b, c gives a, c.
      this.choice = { ...this.choice, students: roster.filter(({ id }) => done.ids.includes(id)) }
    })
    return panel
  }

  private createGroupPanel(): TickListPanel {
    const { chooseGroups: title, noGroups: emptyText } = this.lang.assignment.assign
    // Only groups with a `groupId`. The one without stands for a choice of students and can't be
    // ticked as a group.
    const held = plain(this.assignmentTracker)?.studentGroups?.filter(({ groupId }) => groupId) ?? []
    // Each group is shown as it would be delivered, so students bound to a group that has begun
    // aren't offered in another.
    const listed = this._groupings.map(({ name, studentGroups }) => ({
      title: name,
      groups: studentGroups.map((group) => followGroup(group, held)),
    }))
    const ids = listed.flatMap(({ groups }) => groups.map(({ groupId }) => groupId))
    // Groups of the delivery that the class no longer has. They are listed first, without a title;
    // left out, they would drop from the choice at `DONE`, which takes its groups from `all`.
    const gone = held.filter(({ groupId }) => !ids.includes(groupId))
    const all = [{ title: '', groups: gone }, ...listed]
    const sections = all.map(({ title, groups }) => ({
      title,
      rows: groups.map(({ groupId: id, name, studentList }) => ({
        id,
        name,
        hint: studentList.map(formatUserFullname).join(', '),
      })),
    }))
    const panel = new TickListPanel({
      title,
      emptyText,
      sections,
      ids: this.choice.groups.map(({ groupId }) => groupId),
    })
    panel.bind(panel.EVENTS.DONE, ({ ids }: { ids: unknown[] }) => {
      // Takes the groups as listed here, so the members that were shown as hints are the ones
      // delivered.
      const groups = all.flatMap((section) => section.groups).filter(({ groupId }) => ids.includes(groupId))
      this.choice = { ...this.choice, groups }
    })
    return panel
  }
}

/**
 * As a status it is read out by screen readers when it appears, without taking the focus.
 */
function Warning({ text }: { text: string }) {
  return (
    <p className="alert alert-warning" role="status">
      <span className="p-icon-warning" aria-hidden />
      {text}
    </p>
  )
}
