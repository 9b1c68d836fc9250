/*
 * Keeps what the teacher's page shows and carries out its buttons while an assessment is given. A
 * reaction to the session's running token and pause calls `follow`, which remembers the token and
 * fetches the configuration; when nothing runs, `forgetOther` decides whether that token is kept.
 * `phase` is computed from the session, the token and the outcome of `load`, so the handlers don't
 * set it: they ask the session and let its state change. The owner calls `load` after construction
 * and `destroy` at the end, which ends the session object too.
 */
import { makeAutoObservable, observableRef, reaction } from 'mobx'
import type { Assessment } from '#assessment/model/Assessment.ts'
import { chosenDeliveryForm, type DeliveryForm } from '#assessment/model/deliveryForm.ts'
import { AssessmentController } from '#assessment/services/AssessmentController.ts'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { shellService } from '#assessment/services/sendRequest.ts'
import { onReconnect } from '#foundation/collab/onReconnect.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { stopQuestion } from '#presenter/session/stopQuestion.tsx'
import { SessionInProgressConfirmation } from '#presenter/session/store/SessionInProgressConfirmation.ts'
import type { DeliveryConfiguration } from '#tenant-server/contract/assessmentEngine.ts'
import { ask, type OpenQuestion, type Question } from '#ui-kit/modals/ask.tsx'
import { toQuestion } from '#ui-kit/modals/isSure.ts'
import { describeEngineFailure } from '../player/ERRORS.ts'
import type { DeliverySettingsRecord } from './DeliverySettingsRecord.ts'
import type { LiveSession } from './LiveSession.ts'

export type PresenterPhase = 'loading' | 'failed' | 'noSession' | 'settings' | 'running' | 'paused' | 'ended'

/** What the teacher's page knows while an assessment is given. What runs, it reads from the session. */
export class AssessmentPresenterStore {
  assessmentData: Assessment | undefined = undefined
  failure = ''
  isStarting = false
  showResultsViewer = false
  /** The delivery that runs, or that has run while the page was open. */
  assessmentToken: string | undefined = undefined
  /** With the school's seconds at the last start, pause, resume or return to the page. */
  configuration: DeliveryConfiguration | undefined = undefined
  readonly session: LiveSession
  readonly isLocalApp: boolean
  private readonly stopFollowing: () => void
  private readonly stopListening: () => void
  private question: OpenQuestion | undefined = undefined

  constructor(session: LiveSession, isLocalApp: boolean) {
    this.session = session
    this.isLocalApp = isLocalApp
    // Fields that MobX leaves alone: the session is followed through its own state, and nothing is
    // drawn from the other three.
    const unwatched = { session: false, stopFollowing: false, stopListening: false, question: false } as const
    const kinds = { assessmentData: observableRef, ...unwatched }
    // Has to come before the reaction and the listeners, since it binds `follow`, which they call
    // bare. The page relies on the same binding for its handlers.
    makeAutoObservable<this, 'stopFollowing' | 'stopListening' | 'question'>(this, kinds, { autoBind: true })
    // The key changes only with the delivery or its pause, for instance from `run/false` to
    // `run/true`, so a student's response doesn't fetch the configuration again. Firing at once
    // picks up a delivery that was running before the page opened.
    this.stopFollowing = reaction(() => `${this.runningToken}/${this.isPaused}`, this.follow, { fireImmediately: true })
    // Fetches the remaining seconds anew after the page or the connection was away, when the
    // countdown can no longer be relied on.
    const listening = [onPageReturn(this.follow), onReconnect(() => void this.follow())]
    this.stopListening = () => {
      for (const stop of listening) stop()
    }
  }

  get runningToken(): string | undefined {
    return this.session.state.sessionActivity?.assessmentToken
  }

  get isPaused(): boolean {
    return this.session.state.sessionActivity?.status === 'PAUSED'
  }

  /**
   * The order matters. A running delivery comes first, so it can be paused or stopped even if this
   * page's assessment failed to load. A remembered token without a running one means the end, and
   * the settings need both a ready session and loaded data.
   */
  get phase(): PresenterPhase {
    if (this.runningToken) return this.isPaused ? 'paused' : 'running'
    if (this.assessmentToken) return 'ended'
    if (this.failure) return 'failed'
    if (this.session.status === 'unavailable') return 'noSession'
    return this.session.status === 'ready' && this.assessmentData ? 'settings' : 'loading'
  }

  /** In the shell the class goes on in another window. */
  get asksBeforeExit(): boolean {
    return Boolean(this.runningToken) && !this.isLocalApp
  }

  get title(): string {
    // The configuration wins, so while another assessment runs the page bears that one's title.
    return this.configuration?.title ?? this.assessmentData?.title ?? ''
  }

  get unrespondedUsers(): number {
    return Object.keys(this.session.state.sessionActivity?.unrespondedUsers ?? {}).length
  }

  get storedSettings(): DeliveryForm {
    const stored = this.assessmentData
    // An allotted time of 0 counts as none: with 0 and an allowed time of 600, the form gets 600.
    return chosenDeliveryForm({ ...stored, allottedTime: stored?.allottedTime || stored?.allowedTime })
  }

  /** In the shell the id is the file's container folder. */
  async load(assessmentId: string): Promise<void> {
    try {
      const assessmentData = this.isLocalApp
        ? ((await shellService().getFullyLoadedAssessment(assessmentId)) as Assessment)
        : (await AssessmentController.fullyLoadedAssessment(assessmentId)).data
      // True for an assessment without sections too, as `every` holds for an empty list.
      const isEmpty = assessmentData.assessmentSections.every(({ activities }) => activities.length === 0)
      this.set({ assessmentData, failure: isEmpty ? lang.assessmentPlayer.errors.noQuestions : '' })
    } catch (reason) {
      this.set({ failure: describeEngineFailure(reason) })
    }
  }

  async handleStartAssessmentDidClick(settings: DeliverySettingsRecord): Promise<void> {
    const { session, assessmentData } = this
    // The shell starts a file by its upload's object id, the server an assessment by its own id.
    const id = this.isLocalApp ? assessmentData?.uploadStatus?.objectId : assessmentData?.id
    this.isStarting = true
    await this.tell(async () => {
      // The class can do one thing at a time. If the confirmation is refused by throwing, `tell`
      // ends the work there, and neither stop nor start is reached.
      if (session.state.sessionActivity) {
        await SessionInProgressConfirmation.showConfirmation('POLL')
        // It may have ended by itself while the teacher was asked.
        if (session.state.sessionActivity) await session.stop()
      }
      await session.start(id ?? '', settings)
    })
    // Reached after a failure as well, because `tell` doesn't pass it on; otherwise the start
    // button would stay busy.
    this.set({ isStarting: false })
  }

  handlePauseAssessmentDidClick(): Promise<void> {
    // The session's function is passed bare and called without its object, so a `LiveSession` must
    // supply ones that don't rely on `this`. Resume and stop are passed in the same way.
    return this.tell(this.session.pause)
  }

  handleResumeAssessmentDidClick(): Promise<void> {
    return this.tell(this.session.resume)
  }

  /** It can't be taken back, so it asks while students are still at work. */
  async handleStopAssessmentDidClick(): Promise<void> {
    const isSure = this.unrespondedUsers === 0 || (await this.ask(stopQuestion(this.session.state)))
    // Looks again, as the delivery may have ended while the question was open.
    if (isSure && this.runningToken) await this.tell(this.session.stop)
  }

  async handleExit(): Promise<void> {
    const { exitTitle: title, exitMessage, exitPausedMessage, stay, leave: act } = lang.assessmentPresenter
    const body = this.isPaused ? exitPausedMessage : exitMessage
    if (!this.asksBeforeExit || (await this.ask(toQuestion({ title, body, act, stay })))) this.session.exit()
  }

  /** The question goes with the page, and with the assessment that runs. */
  private async ask(question: Question): Promise<boolean> {
    // Remembers which delivery the question is about; once another runs or none does, `holds`
    // turns false. An earlier question is closed first, so at most one is open. Anything but `yes`
    // counts as a no.
    const { runningToken } = this
    this.question?.close()
    this.question = ask({ ...question, holds: () => this.runningToken === runningToken })
    return (await this.question.answer) === 'yes'
  }

  toggleResultsViewer(): void {
    this.showResultsViewer = !this.showResultsViewer
  }

  destroy(): void {
    this.question?.close()
    this.stopFollowing()
    this.stopListening()
    this.session.destroy()
  }

  private async follow(): Promise<void> {
    const assessmentToken = this.runningToken
    if (!assessmentToken) return this.forgetOther()
    this.assessmentToken = assessmentToken
    try {
      const configuration = await AssessmentEngineService.findAssessmentConfiguration(assessmentToken)
      // The reply may come after another delivery has begun or this one was forgotten, and is then
      // dropped. If the page's own delivery has merely ended, its token is still here and the
      // reply is kept.
      if (assessmentToken === this.assessmentToken) this.set({ configuration })
    } catch (reason) {
      ErrorLog.warn('AssessmentPresenterStore -> follow', reason)
    }
  }

  /** Another assessment was still running in the class. Once it has ended, this page's own can begin. */
  private forgetOther(): void {
    // On the page of "quiz", a finished "examination" is forgotten and the phase goes back to the
    // settings, while a finished "quiz" stays as ended. Until both configuration and assessment
    // are known they can't be compared, and nothing is forgotten.
    const { configuration, assessmentData, isLocalApp } = this
    // In the shell a file has an id of its own.
    if (isLocalApp || !configuration || !assessmentData || configuration.assessmentId === assessmentData.id) return
    this.set({ assessmentToken: undefined, configuration: undefined, showResultsViewer: false })
  }

  /** A teacher who has said no gets no notice. */
  private async tell(work: () => Promise<unknown>): Promise<void> {
    try {
      await work()
    } catch (reason) {
      // The shell's refusals are in words already.
      const text = this.isLocalApp && reason instanceof Error ? reason.message : describeEngineFailure(reason)
      if (reason) showError(text)
    }
  }

  /**
   * An action of its own, because code after an `await` no longer runs inside the calling one.
   * Changes passed together reach observers together, so none sees a half-cleared delivery.
   */
  private set(changes: Partial<AssessmentPresenterStore>): void {
    Object.assign(this, changes)
  }
}
