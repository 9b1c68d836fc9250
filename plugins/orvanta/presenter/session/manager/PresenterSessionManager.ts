import { HANDSET_RESPONSE, type HandsetResponse } from '#foundation/board/Board.ts'
import { ChannelFactory } from '#foundation/collab/ChannelFactory.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import type { DataTransmitter } from '#foundation/collab/DataTransmitter.ts'
import { Compression } from '#foundation/compression/Compression.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { BoardEventBus } from '#foundation/events/buses.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { onceAtATime } from '#foundation/events/onceAtATime.ts'
import { lang } from '#foundation/locale/lang.ts'
import { keepSignedIn } from '#foundation/users/keepSignedIn.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import { hasExclusiveContent, isPollCard } from '#lesson/model/cardKinds.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { type ConnectedUser, type JoinResult, SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'
import { activityServices } from '../activityServices.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { ClassSessionController } from '../ClassSessionController.ts'
import { ConnectedUserStore, isHandset } from '../ConnectedUserStore.ts'
import { ClassSessionMessageFactory } from '../messages/ClassSessionMessageFactory.ts'
import { PollMessageFactory } from '../messages/PollMessageFactory.ts'
import type { SessionMessage } from '../messages/SessionMessage.ts'
import { toSharedCard } from '../messages/toSharedCard.ts'
import { onceConnected } from '../onceConnected.ts'
import { findPresentedId } from '../presenterRoute.ts'
import { SessionChannels } from '../SessionChannels.ts'
import { describeSessionFailure, isSessionGone } from '../sessionFailures.ts'
import type { PresenterSessionState, QuestionSession } from '../sessionRecords.ts'
import { answerByHandset } from './answerByHandset.ts'
import {
  beginActivity,
  endActivity,
  type Hearing,
  hearSession,
  notePause,
  type SessionListeners,
} from './hearSession.ts'
import { loadSessionActivity } from './loadSessionActivity.ts'
import { openSession, type SessionWish } from './openSession.ts'
import { SessionState, type SessionStatus } from './SessionState.ts'
import { isAssessment } from './sessionActivity.ts'
import { type Recipients, shareCard } from './shareCard.ts'
import { type PollRequest, startAssessment, startPoll } from './startActivity.ts'

const CATCH_UP_PAUSE = 3000
/** A whole class hands in its drawings at once, and each time that one is taken in, the card is drawn anew. */
const READ_AT_ONCE = 5

type Role = 'presenter' | 'assessmentResults' | 'session' | 'server' | 'learner'

export interface ManagerParams extends SessionWish {
  /** What the page presents. Unless it only joins, the session's record then names it. */
  lesson?: { id: string; assessment?: { id: string } }
  /** The page follows what the session presents. */
  isRemote?: boolean
  /** Adds a poll's card to the lesson. */
  onCardEvent?: (event: EditEvent) => Promise<unknown>
}

/** The teacher's end of a live session while a page presents. Its state is observable. */
export class PresenterSessionManager {
  readonly params: ManagerParams
  /** Whether the latest attempt to open the session has succeeded. */
  ready: Promise<boolean>
  private readonly session = new SessionState()
  private readonly listeners = new Set<SessionListeners>()
  private readonly studentReads = new NewestRead()
  private readonly followStudents = onceAtATime(() => this.refreshConnectedStudents())
  private readonly stopKeepingSignIn = keepSignedIn()
  private channels: SessionChannels<Role> | undefined
  /** Messages and loads take turns, so that none overtakes another while that looks something up. */
  private turn: Promise<unknown> = Promise.resolve()
  /** What was last read aside. It is taken in its order. */
  private readonly readings: Promise<unknown>[] = Array.from({ length: READ_AT_ONCE }, () => Promise.resolve())
  private isDestroyed = false
  /** Settles once the activity has ended that the teacher has stopped last. */
  stopping: Promise<unknown> = Promise.resolve()

  constructor(params: ManagerParams = {}) {
    const { lesson } = params
    this.params = params
    this.session.change({ lesson: lesson && { id: lesson.id }, assessment: lesson?.assessment, lessonId: lesson?.id })
    ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, this.handleReconnected)
    BoardEventBus.bind(HANDSET_RESPONSE, this.handleHandsetResponse)
    this.ready = this.open(params)
  }

  get state(): PresenterSessionState {
    return this.session.state
  }

  get sessionState(): PresenterSessionState {
    return this.session.state
  }

  get status(): SessionStatus {
    return this.session.status
  }

  /** Why there is no session, in words for the teacher. */
  get failure(): string {
    return this.session.failure
  }

  get isTaughtOn(): boolean {
    return this.session.isTaughtOn
  }

  /** What has refused a start once refuses no other. But it still runs, and its teacher can pause and stop it. */
  get activityInProgress(): boolean {
    return this.refusesStart || Boolean(this.state.sessionActivity)
  }

  get refusesStart(): boolean {
    return this.session.activityInProgress
  }

  get transmitters(): Partial<Record<Role, DataTransmitter>> {
    return this.channels?.transmitters ?? {}
  }

  readonly isActivityInProgress = (): boolean => this.activityInProgress
  readonly isActivityPaused = (): boolean => this.state.sessionActivity?.status === 'PAUSED'
  readonly getConnectedStudents = (): ConnectedUser[] => this.session.students
  readonly hasConnectedStudents = (): boolean => this.session.students.length > 0
  readonly countUnresponded = (): number => Object.keys(this.state.sessionActivity?.unrespondedUsers ?? {}).length
  readonly showNames = (): void => LessonSessionStore.setShowNames(true)
  readonly hideNames = (): void => LessonSessionStore.setShowNames(false)

  /** For views that follow answers as they come. The answer stops it. */
  listen(listeners: SessionListeners): () => void {
    this.listeners.add(listeners)
    return () => void this.listeners.delete(listeners)
  }

  /**
   * Opens the session anew after there was none to be had, or after it has ended: with the class that it had. A remote
   * control joins what its teacher presents by now.
   */
  retry(): Promise<boolean> {
    if (this.status !== 'unavailable') return this.ready
    const { sectionId } = this.state
    const sameClass = sectionId ? { sessionType: CONSTANTS.PRESENTER.SECTION, sessionParam: sectionId } : {}
    this.ready = this.open({ ...this.params, ...sameClass, isJoining: false, mayLoseClass: true }, this.params.isRemote)
    return this.ready
  }

  /** Resolves when the school answers. After a breakdown that is soon after it has come back, or never. */
  reachSchool(): Promise<void> {
    return onceConnected(() => ConnectionManager.confirm())
  }

  async refreshConnectedStudents(): Promise<void> {
    const read = await this.studentReads.run(() =>
      Promise.all([ClassroomSessionService.getLearners(), ConnectedUserStore.findPresent()]),
    )
    if (read) this.session.change({ connectedStudents: read.answer.flat() })
  }

  refreshUnrespondedUsers(): void {
    this.session.change({})
  }

  async disconnectStudent(student: ConnectedUser): Promise<void> {
    const { userToken } = student
    if (isHandset(student)) await ConnectedUserStore.removeUser(userToken)
    else await ClassSessionController.removeConnectedUser(userToken)
    this.session.change({ connectedStudents: this.session.students.filter((one) => one.userToken !== userToken) })
  }

  async shareCard(card: NewCard, groups: Recipients['groups'] = [], users: Recipients['users'] = [], isWhole = false) {
    this.requireSession()
    await shareCard(card, { groups, users }, isWhole)
  }

  pushCardToLearners(card: NewCard): Promise<void> {
    return this.shareCard(card)
  }

  pauseSession(questionSetMode?: string): Promise<void> {
    return this.refusesStart ? this.pauseActivity() : this.publishPause(true, questionSetMode)
  }

  resumeSession(questionSetMode?: string): Promise<void> {
    return this.refusesStart ? this.resumeActivity() : this.publishPause(false, questionSetMode)
  }

  async stopSession(): Promise<void> {
    await ClassroomSessionService.stop(this.requireSession())
    this.end(lang.presenter.error.sessionEnded)
  }

  startPoll(request: PollRequest, card?: NewCard, index?: number): Promise<unknown> {
    return startPoll(this, request, card, index)
  }

  startAssessment(card: NewCard = {}, assessmentId: string | null = null, options?: unknown): Promise<void> {
    return startAssessment(this, card, assessmentId, options)
  }

  /**
   * What the learners see with a poll. A polling card holds the answers to earlier polls, which are not for them, and
   * nobody can draw on a game: in their place stands a blank card. Its size is named, since a board of answers has another.
   */
  async getPollCardContext(card?: NewCard, isDrawnOn = false): Promise<NewCard> {
    const styles = { ...card?.styles, ...getCardSize(card) }
    const isBlank = isPollCard(card) || (isDrawnOn && hasExclusiveContent(card))
    return toSharedCard(isBlank ? { styles } : { ...card, styles })
  }

  async bindPollCardToSession({ id = '' }: NewCard): Promise<void> {
    await (await activityServices.polls()).bindPollCardToSession(id)
  }

  setActivityInProgress(isInProgress: boolean): void {
    this.session.setActivityInProgress(isInProgress)
  }

  /** What this page has started is known before the session tells of it. */
  beginActivity(activity: QuestionSession): Promise<void> {
    return this.inTurn(() => beginActivity(this.session, activity))
  }

  pauseActivity(): Promise<void> {
    return this.setActivityPaused(true)
  }

  resumeActivity(): Promise<void> {
    return this.setActivityPaused(false)
  }

  stopActivity(): Promise<void> {
    const stopped = this.endRunningActivity()
    this.stopping = stopped.catch(() => undefined)
    return stopped
  }

  private async endRunningActivity(): Promise<void> {
    const activity = await this.requireActivity()
    if (isAssessment(activity))
      await (await activityServices.deliveries()).stopAssessment(activity.assessmentToken ?? '')
    else await (await activityServices.polls()).stopPoll()
    await this.inTurn(() => endActivity(this.session, activity.id))
  }

  /** A new poll takes the place of a running one, but not of an assessment. */
  async stopActivityForPoll(): Promise<void> {
    const activity = await this.inTurn(() => this.state.sessionActivity)
    if (activity && !isAssessment(activity)) await this.stopActivity()
  }

  /** Leaves the session running. */
  destroy(): void {
    this.isDestroyed = true
    ConnectionManager.removeListener(ConnectionManager.EVENTS.RECONNECTED, this.handleReconnected)
    BoardEventBus.unbind(HANDSET_RESPONSE, this.handleHandsetResponse)
    this.stopKeepingSignIn()
    this.leaveChannels()
  }

  private async open(wish: SessionWish, joinsPresented = false): Promise<boolean> {
    const { lesson } = this.params
    this.session.setStatus('opening')
    try {
      await ConnectionManager.openConnection()
      const isJoining =
        wish.isJoining || (joinsPresented && Boolean(findPresentedId(await ClassSessionController.getSession())))
      const place = await openSession({ ...wish, isJoining })
      if (this.isDestroyed) return false
      if (lesson && !isJoining) await ClassSessionController.present(lesson.id)
      if (this.isDestroyed) return false
      await this.inTurn(async () => {
        await this.joinChannels(place)
        await this.load(place)
      })
      this.session.setStatus('ready')
      // Pause and Stop are packed, and may be pressed during a breakdown.
      Compression.prepare()
      return true
    } catch (reason) {
      ErrorLog.warn(`No session is available: ${reason}`)
      this.end(describeSessionFailure(reason), this.isTaughtOn)
      return false
    }
  }

  private joinChannels({ sessionToken, userToken }: JoinResult): Promise<void> {
    const hear = (message: SessionMessage) => this.inBackground(this.inTurn(() => hearSession(this.hearing, message)))
    this.channels = new SessionChannels({
      presenter: () => ChannelFactory.joinPresenterChannel(sessionToken, userToken, hear),
      assessmentResults: () => ChannelFactory.joinAssessmentResultsChannel(sessionToken, userToken, hear),
      session: () => ChannelFactory.joinSessionChannel(sessionToken, userToken, hear),
      server: () => ChannelFactory.joinServerChannel(sessionToken, userToken),
      learner: () => ChannelFactory.joinLearnerChannel(sessionToken, userToken),
    })
    return this.channels.open()
  }

  /** Reads all of the session anew. What happens from then on is told on the channels. */
  private async load(place: JoinResult): Promise<void> {
    const { sessionToken, userToken, section } = place
    ClassroomSessionService.place = place
    await ConnectionManager.confirm()
    const [record, sectionInfo] = await Promise.all([
      ClassroomSessionService.getUserSessionData(),
      ClassroomSessionService.getSection(),
      this.refreshConnectedStudents(),
    ])
    if (record.sessionToken !== sessionToken) throw SESSION_REFUSALS.notActive
    this.session.takeRecord(record)
    this.session.change({ userToken, rosterType: section.rosterType ?? undefined, sectionInfo })
    const loaded = await loadSessionActivity(this.state)
    this.session.change(loaded)
    this.session.setActivityInProgress(Boolean(loaded.sessionActivity))
  }

  private readonly handleReconnected = async (): Promise<void> => {
    const { userToken } = this.state
    if (this.isDestroyed || this.status !== 'ready' || !userToken) return
    try {
      await this.inTurn(async () => this.load((await ClassSessionController.rejoinSession(userToken)).data!))
    } catch (reason) {
      if (isSessionGone(reason)) this.end(lang.presenter.error.sessionEnded)
      else if (!ConnectionManager.isLost) setTimeout(this.handleReconnected, CATCH_UP_PAUSE)
    }
  }

  private readonly handleHandsetResponse = (entered: HandsetResponse): void =>
    this.inBackground(answerByHandset(this, entered))

  private readonly hearing: Hearing = {
    session: this.session,
    tell: (name, ...values) => {
      for (const listeners of this.listeners) Reflect.apply(listeners[name] ?? (() => {}), listeners, values)
    },
    refreshStudents: () => this.inBackground(this.followStudents()),
    readAside: (read, take) => {
      const last = this.readings.at(-1)!
      const reading = this.readings.shift()!.then(read)
      const taken = Promise.all([reading, last]).then(([result]) => this.inTurn(() => take(result)))
      // One that fails leaves the earlier ones before the next.
      this.readings.push(Promise.allSettled([taken, last]))
      this.inBackground(taken)
    },
    end: (isTaughtOn) => this.end(lang.presenter.error[isTaughtOn ? 'tooManySessions' : 'sessionEnded'], isTaughtOn),
  }

  private end(failure: string, isTaughtOn = false): void {
    if (this.state.sessionActivity) this.inBackground(activityServices.polls().then((polls) => polls.stopMasterPoll()))
    ClassroomSessionService.forget(this.state.sessionToken)
    this.leaveChannels()
    this.session.lose(failure, isTaughtOn)
  }

  private leaveChannels(): void {
    this.studentReads.drop()
    this.channels?.close()
    this.channels = undefined
  }

  private async publishPause(paused: boolean, questionSetMode?: string): Promise<void> {
    const options = { sessionToken: this.requireSession(), questionSetMode }
    const message = await ClassSessionMessageFactory[paused ? 'pauseSession' : 'resumeSession'](options)
    await onceConnected(() => ClassroomSessionService.sendMessageToSession(message))
    this.session.change({ paused })
  }

  private async setActivityPaused(paused: boolean): Promise<void> {
    const activity = await this.requireActivity()
    // While the school couldn't be reached, another device may have stopped it and begun the next.
    const isRunning = () => this.inTurn(() => this.state.sessionActivity?.id === activity.id)
    if (isAssessment(activity)) {
      await (await activityServices.deliveries())[paused ? 'pauseAssessment' : 'resumeAssessment'](
        activity.assessmentToken ?? '',
      )
    } else {
      const message = await PollMessageFactory[paused ? 'pauseSession' : 'resumeSession'](activity)
      await onceConnected(async () => {
        if (await isRunning()) await ClassroomSessionService.sendMessageToSession(message)
      })
    }
    if (await isRunning()) await this.inTurn(() => notePause(this.session, paused))
  }

  private requireSession(): string {
    if (!this.state.sessionToken) throw SESSION_REFUSALS.notActive
    return this.state.sessionToken
  }

  /** The message of its start may still wait for its turn. */
  private async requireActivity(): Promise<QuestionSession> {
    return (await this.inTurn(() => this.state.sessionActivity)) ?? Promise.reject(lang.presenter.error.noActivity)
  }

  private inTurn<Result>(work: () => Result | Promise<Result>): Promise<Result> {
    const done = this.turn.then(work)
    this.turn = done.catch(() => undefined)
    return done
  }

  /** The next message or reconnection brings the state up to date. */
  private inBackground(work: Promise<unknown> | undefined): void {
    work?.catch((error) => ErrorLog.warn('PresenterSessionManager', error))
  }
}
