import { makeAutoObservable, observableRef, when } from 'mobx'
import { findQuestionMeta } from '#assessment/model/QuestionTypes.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { flushPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import {
  type AnswerReply,
  type Clock,
  type DeliveredQuestion,
  type DeliveryDetails,
  ENGINE_REFUSALS,
  type GradedResponse,
  type QuestionSetEntry,
  type QuestionStep,
  type StudentStart,
} from '#tenant-server/contract/assessmentEngine.ts'
import { studentCopyOf } from '../registry/learner/studentCopyOf.ts'
import type { Answer } from '../rules/Answer.ts'
import { isSendable } from '../rules/isSendable.ts'
import { type Draft, Drafts, isOvertaken } from './Drafts.ts'
import { describeEngineFailure, ERRORS } from './ERRORS.ts'
import { type Evaluation, evaluateResponse } from './evaluateResponse.ts'
import { type Desk, giveUpDraft, handInDrafts, sendDraft } from './handInDrafts.ts'
import { isSureToFinish } from './isSureToFinish.ts'
import { LearnerAssessmentService as service } from './LearnerAssessmentService.ts'
import { GIVEN_UP, Line } from './Line.ts'
import { type Sitting, type SittingSetting, sitAtSchool } from './Sitting.ts'
import { sitAtScriboraq } from './sitAtScriboraq.ts'

export interface PlayerSetting extends SittingSetting {
  /** One of the learner's assessment modes. */
  mode?: string
  onAssessmentDetailsLoaded?(details: DeliveryDetails): unknown
  /** With the key of a refusal. */
  onAssessmentError?(reason: unknown): unknown
  /** The school has everything; the player can go. */
  onAssessmentFinish?(ending: Ending, hadSummary: boolean): unknown
}

/** How a student's work has ended: by themselves, by the clock or by the teacher. */
export type Ending = 'COMPLETED' | 'TIME_IS_UP' | 'STOPPED'

type Work = 'START' | 'SUBMIT' | 'SKIP' | 'MOVE' | 'FINISH'

const sitDown = (setting: SittingSetting): Sitting =>
  setting.sourceSystem === CONSTANTS.COLLAB.SOURCE.SCRIBORAQ ? sitAtScriboraq(setting) : sitAtSchool(setting)

/** One student's run through one assessment. Every face of the player shows one of these. */
export class AssessmentPlayerStore {
  currentQuestion: Partial<DeliveredQuestion> = {}
  /** What has been written and not yet graded. */
  currentAnswer: Answer | undefined = undefined
  isCurrentAnswerValid = false
  /** Another window's answers that the question has been drawn anew with. */
  takenUp = 0
  studentAssessmentToken: string | undefined = undefined
  round: string | undefined = undefined
  assessmentDetails: Partial<DeliveryDetails> = {}
  questionSet: QuestionSetEntry[] = []
  work: Work | undefined = undefined
  showSummary = false
  /** The question has come again, as its level needs more right answers. */
  isReturned = false
  hasFinished = false
  /** The school takes no more than what was begun. */
  ending: Ending | undefined = undefined
  /** Time has run out, or the teacher has stopped the assessment. */
  timeIsUp = false
  /** The school's seconds; `turn` counts its readings. */
  clock = { remainingTime: null as number | null, turn: 0 }
  /** Why the assessment can't be taken, in words. */
  failure = ''
  readonly line = new Line()
  readonly setting: PlayerSetting
  private readonly sitting: Sitting
  private drafts: Drafts | undefined = undefined
  private shownAt = performance.now()
  /** Takes away what was said of the question that is shown. */
  private hideAdvice: (() => void) | undefined = undefined

  constructor(setting: PlayerSetting, sitting: Sitting = sitDown(setting)) {
    this.setting = setting
    this.sitting = sitting
    const whole = { currentQuestion: observableRef, currentAnswer: observableRef, questionSet: observableRef }
    const unwatched = { setting: false, sitting: false, drafts: false, shownAt: false } as const
    makeAutoObservable<this, 'sitting' | 'drafts' | 'shownAt' | 'hideAdvice'>(
      this,
      { ...whole, ...unwatched, hideAdvice: false },
      { autoBind: true },
    )
  }

  get loading(): boolean {
    return this.work !== undefined
  }

  get evaluation(): Evaluation {
    return evaluateResponse(this.currentQuestion, this.assessmentDetails, this.setting.mode)
  }

  get currentQuestionMeta() {
    return findQuestionMeta(this.currentQuestion.activityType?.id)
  }

  get flaggedQuestionsCount(): number {
    return service.getFlaggedQuestionsCount()
  }

  get isFlagged(): boolean {
    return service.isQuestionFlagged(this.currentQuestion.id ?? '')
  }

  get canSubmit(): boolean {
    return this.evaluation.showSubmit && this.isCurrentAnswerValid && !this.timeIsUp && !this.loading
  }

  /** Questions without an answer, to which the student can still go back. A level that isn't reached stays closed. */
  get openCount(): number {
    const { allowNavigateQuestionSet, leveled } = this.assessmentDetails
    if (!allowNavigateQuestionSet || this.timeIsUp || this.hasFinished || this.line.isClosed) return 0
    return this.questionSet.filter(({ questionStatus, seen }) => !questionStatus && (seen || !leveled)).length
  }

  /** Joins, and goes on at the student's place. What was handed in before a reload is sent again first. */
  startAssessment(): Promise<void> {
    return this.run('START', this.start)
  }

  setAnswer(isValid: boolean, answer: Answer): void {
    const { id = '' } = this.currentQuestion
    if (this.drafts?.get(id)?.attemptId) return
    this.set({ currentAnswer: answer, isCurrentAnswerValid: isValid })
    this.drafts?.keep(id, { ...this.begin(answer), isWhole: isValid })
  }

  /** Who comes back to this window goes on with what they have made of the answer in another one. */
  takeUpAnswer(): void {
    flushPendingChanges()
    const draft = this.drafts?.get(this.currentQuestion.id ?? '')
    if (this.loading || !draft || JSON.stringify(draft.answer) === JSON.stringify(this.currentAnswer)) return
    const { answer: currentAnswer, isWhole: isCurrentAnswerValid = false } = draft
    this.set({ currentAnswer, isCurrentAnswerValid, takenUp: this.takenUp + 1 })
  }

  /** What is shown of the current question is only here, and not yet at the school. */
  holdsAnswer(): boolean {
    return this.drafts?.get(this.currentQuestion.id ?? '') !== undefined
  }

  async submitAnswer(): Promise<void> {
    flushPendingChanges()
    if (this.canSubmit) await this.run('SUBMIT', this.sendCurrent)
  }

  skipQuestion(): Promise<void> {
    return this.run('SKIP', async () => {
      const { studentAssessmentToken = '', currentQuestion } = this
      const skip = { studentAssessmentToken, activityId: currentQuestion.id ?? '', skipped: true }
      await this.line
        .ask(() => this.sitting.submitResponse(skip))
        .catch((reason) => {
          // The student may have begun anew since, and the next step tells where they are.
          if (!hasError(reason, ENGINE_REFUSALS.notAllowed)) throw reason
        })
      await this.moveOn()
    })
  }

  gotoNextQuestion(): Promise<void> {
    return this.run('MOVE', this.moveOn)
  }

  gotoQuestionById(question: string | number): Promise<void> {
    return this.run('MOVE', async () => this.show(await this.line.ask(() => this.sitting.gotoQuestion(question))))
  }

  flagQuestion(questionId: string | number = this.currentQuestion.id ?? ''): void {
    service.handleFlagQuestion(questionId)
  }

  async finishAssessment(): Promise<void> {
    if (await isSureToFinish(() => this.openCount)) await this.run('FINISH', this.finish)
  }

  /** Reads the list of questions, and with it the clock: after a pause or a sleep, or when the page's timer has run out. */
  async refresh(): Promise<void> {
    if (!this.studentAssessmentToken) return
    this.line.wake()
    await when(() => !this.loading)
    if (this.hasFinished) return
    try {
      const { isOver, round } = await this.readQuestionSet()
      if (round !== this.round) await this.startAssessment()
      else if (isOver && !this.ending) await this.run('FINISH', this.complete)
    } catch (reason) {
      this.fail(reason)
    }
  }

  /** Only the school knows whether time is really up, so this may be taken back. */
  timeOut(): Promise<void> {
    this.timeIsUp = true
    return this.refresh()
  }

  /** The assessment stays open. If it has ended meanwhile, what was begun is still handed in. */
  async exitAssessment(): Promise<void> {
    flushPendingChanges()
    this.line.close()
    service.dropFlags(this.saveFlag)
    await this.handOver().catch((reason) => ErrorLog.warn('AssessmentPlayerStore -> exitAssessment', reason))
  }

  private get desk(): Desk {
    const { studentAssessmentToken = '', drafts, line, sitting } = this
    return { studentAssessmentToken, drafts: drafts!, line, sitting }
  }

  private async start(): Promise<void> {
    const start = await this.join()
    if (this.line.isClosed) return
    const { studentAssessmentToken, assessmentDetails, hasFinished, questionData } = start
    const ending = hasFinished ? ('COMPLETED' as const) : undefined
    this.set({ studentAssessmentToken, assessmentDetails, hasFinished, ending })
    service.keepFlags(start.flaggedQuestionIds, this.saveFlag)
    this.setting.onAssessmentDetailsLoaded?.(assessmentDetails)
    await this.show(start)
    if (this.drafts?.get(questionData.id ?? '')?.attemptId) await this.sendCurrent()
  }

  /** What was submitted before the work was given back to begin anew is only begun now. */
  private async join(): Promise<StudentStart> {
    const start = await this.line.ask(() => this.sitting.init())
    const { round } = start
    const drafts = new Drafts(start.studentAssessmentToken)
    for (const [id, draft] of drafts.all)
      if (draft.round !== undefined && draft.round !== round) drafts.keep(id, { ...draft, round, attemptId: undefined })
    this.set({ round })
    this.drafts = drafts
    return start
  }

  private begin(answer: Answer): Draft {
    const basedOn = this.currentQuestion.feedBack?.attemptId ?? null
    return { answer, basedOn, round: this.round, responseTime: performance.now() - this.shownAt }
  }

  private async run(work: Work, steps: () => Promise<void>): Promise<void> {
    if (this.work) return
    this.hideAdvice?.()
    flushPendingChanges()
    this.work = work
    try {
      await steps()
    } catch (reason) {
      this.fail(reason)
      if (hasError(reason, ENGINE_REFUSALS.ended)) await this.complete().catch(this.fail)
    } finally {
      this.set({ work: undefined })
    }
  }

  private async sendCurrent(): Promise<void> {
    const { id = '' } = this.currentQuestion
    // Another window may have handed it in with the rest.
    const kept = this.drafts!.get(id)
    const draft = kept?.attemptId ? kept : { ...this.begin(this.currentAnswer!), isWhole: true }
    let reply: AnswerReply
    try {
      reply = await sendDraft(this.desk, id, draft)
    } catch (reason) {
      // On another device the student has gone on since.
      const hasLeft = hasError(reason, ENGINE_REFUSALS.notAllowed)
      if (!hasLeft && !hasError(reason, ENGINE_REFUSALS.resubmitExceeded)) throw reason
      const step = hasLeft ? await this.join() : await this.line.ask(() => this.sitting.gotoQuestion(id))
      // Who has been let begin anew may submit it once more.
      if (!hasLeft || step.questionData.id !== id) this.giveUp(id, draft)
      return this.show(step)
    }
    const { remainingTime, isOver, isOvertaken: isRefused, ...graded } = reply
    const questionData = { ...this.currentQuestion, feedBack: graded as GradedResponse }
    const { movesOn, showSubmit } = evaluateResponse(questionData, this.assessmentDetails, this.setting.mode)
    this.setClock({ remainingTime, isOver })
    if (isRefused && showSubmit && !isOver) {
      // Unless it is submitted again, the other answer stays.
      this.drafts?.keep(id, { ...draft, attemptId: undefined })
      this.hideAdvice = showNotice({ type: 'warning', text: lang.assessmentPlayer.answerAgain, timeout: 0 })
      return this.set({ currentQuestion: questionData })
    }
    if (isRefused) this.giveUp(id, draft)
    if (isOver) return this.complete()
    if (!graded.activityResponseStatus) return this.moveOn()
    return movesOn ? this.moveOn() : this.show({ remainingTime, isOver, questionData })
  }

  private giveUp(questionId: string, draft: Draft): void {
    if (!giveUpDraft(this.desk, questionId, draft))
      showNotice({ type: 'warning', text: lang.assessmentPlayer.answeredElsewhere, timeout: 8000 })
  }

  private async moveOn(): Promise<void> {
    const { id = '' } = this.currentQuestion
    const step = await this.line.ask(() => this.sitting.nextQuestion(id))
    if (step.isReturned) showNotice({ text: lang.activitylib.messages.levelIncomplete, timeout: 3000 })
    await this.show(step)
  }

  private async show({ questionData, isReturned = false, round = this.round, ...clock }: QuestionStep): Promise<void> {
    // The work was given back since this page was opened, and its student begins anew here.
    if (round !== this.round) return this.start()
    this.setClock(clock)
    this.isReturned = isReturned
    if (!questionData.id) return this.complete()
    let draft = this.drafts?.get(questionData.id)
    if (draft && isOvertaken(draft, questionData.feedBack)) {
      giveUpDraft(this.desk, questionData.id, draft)
      draft = undefined
    }
    this.shownAt = performance.now() - (draft?.responseTime ?? 0)
    const copy = studentCopyOf(questionData as DeliveredQuestion)
    const isCurrentAnswerValid = draft !== undefined && isSendable(copy, draft.answer)
    this.set({ currentQuestion: questionData, currentAnswer: draft?.answer, isCurrentAnswerValid, showSummary: false })
  }

  private async complete(): Promise<void> {
    const { allowNavigateQuestionSet: mayGoBack, showSummaryOnAssessmentCompletion } = this.assessmentDetails
    if (mayGoBack && !this.timeIsUp) await this.readQuestionSet()
    if (!showSummaryOnAssessmentCompletion && !this.hasFinished && this.openCount === 0) return this.finish()
    if (this.timeIsUp || !mayGoBack) {
      // From this summary there is no way back to the questions, so the teacher need not wait for its last button.
      await this.handInAll()
      await this.readQuestionSet()
    }
    this.set({ showSummary: true })
  }

  /** False when the student has begun anew elsewhere: what is begun is for the page on which they go on. */
  private async handOver(isThrough = false): Promise<boolean> {
    if (!this.drafts?.all.length) return true
    const { isOver, questionSet, round } = await this.readQuestionSet({ outlivesPlayer: true })
    if (round !== this.round) return false
    if (isOver || isThrough) (await handInDrafts(this.desk, questionSet)).forEach(this.fail)
    return true
  }

  private async handInAll(): Promise<void> {
    const isCurrent = await this.handOver(true)
    await this.line.ask(() => this.sitting.finishAssessment(this.round))
    if (isCurrent) this.drafts?.clear()
    this.ending ??= !this.timeIsUp ? 'COMPLETED' : this.clock.remainingTime === 0 ? 'TIME_IS_UP' : 'STOPPED'
  }

  private async finish(): Promise<void> {
    await this.handInAll()
    this.set({ hasFinished: true })
    // What the teacher has sent since stands in its place.
    if (this.line.isClosed) return
    // The summary has told already how it ended.
    this.setting.onAssessmentFinish?.(this.showSummary ? 'COMPLETED' : this.ending!, this.showSummary)
  }

  private async readQuestionSet(options?: { outlivesPlayer: boolean }) {
    const read = await this.line.ask(() => this.sitting.getQuestionSet(), options)
    this.set({ questionSet: this.drafts?.fillIn(read.questionSet) ?? read.questionSet })
    this.setClock(read)
    return read
  }

  private saveFlag(questionId: string | number, isFlagged: boolean): void {
    this.line.ask(() => this.sitting.flagQuestion(String(questionId), isFlagged)).catch(this.fail)
  }

  private setClock({ remainingTime, isOver }: Clock): void {
    this.clock = { remainingTime, turn: this.clock.turn + 1 }
    this.timeIsUp = isOver
  }

  private fail(reason: unknown): void {
    if (reason === GIVEN_UP) return
    if (reason instanceof Error) ErrorLog.error('AssessmentPlayerStore', reason)
    const text = describeEngineFailure(reason)
    if (!this.studentAssessmentToken || hasError(reason, ERRORS.LEARNER.TRACKER.NOT_FOUND)) this.failure = text
    else showError(text)
    this.setting.onAssessmentError?.(reason)
  }

  private set(changes: Partial<AssessmentPlayerStore>): void {
    Object.assign(this, changes)
  }
}
