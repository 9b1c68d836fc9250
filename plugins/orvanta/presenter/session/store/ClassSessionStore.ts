/*
 * Keeps one shared MobX store for the teacher's running session and exports it as a ready
 * instance. A lookup yields a session record, follow() adopts it, joinSession() takes a
 * presenter's place in it, and settleIn() opens the channels and loads users, status and a fresh
 * record. Messages heard on those channels then change the same fields, which are written through
 * one action. The session token ties the steps together: when it differs from the one held,
 * leave() clears the old state before anything new is set. Lookups and joins under way are shared
 * between callers.
 */
import { action, computed, makeObservable, observable, observableRef } from 'mobx'
import { ChannelFactory } from '#foundation/collab/ChannelFactory.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import type { DataTransmitter, Transmittable } from '#foundation/collab/DataTransmitter.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { onceAtATime } from '#foundation/events/onceAtATime.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'
import {
  type ConnectedUser,
  type JoinResult,
  SESSION_MESSAGE_TYPES as TYPES,
  type UserAssessmentState,
  type UserSessionStatus,
} from '#tenant-server/contract/sessions.ts'
import { AD_HOC, CLASS_SESSION_CONSTANTS } from '../CLASS_SESSION_CONSTANTS.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { ClassSessionController } from '../ClassSessionController.ts'
import { ConnectedUserStore, isHandset } from '../ConnectedUserStore.ts'
import { PauseResumeMessageFactory } from '../messages/PauseResumeMessageFactory.ts'
import { readPresenceToken, type SessionMessage } from '../messages/SessionMessage.ts'
import { SessionChannels } from '../SessionChannels.ts'
import { isSessionGone } from '../sessionFailures.ts'
import type { SessionRecord } from '../sessionRecords.ts'
import type { DeliveredItem } from './SessionStoreService.ts'

const { LEARNER, PRESENTER } = CLASS_SESSION_CONSTANTS.CLIENT_TYPE
const { USER_TOKEN } = CONSTANTS.STORAGE
const CREATIONS = 3
const RETRY_TIME = 30_000

type Fields = Pick<
  TeacherSession,
  | 'sessionState'
  | 'connectedUsers'
  | 'userAssessmentState'
  | 'compressedPollData'
  | 'userToken'
  | 'isConnectedToSession'
>

/** The teacher's live session as every page knows it: the class, who is connected, and whether it is paused. */
class TeacherSession {
  /**
   * An empty record stands for no session, and sessionToken decides which session is meant. The
   * observed objects are tracked by reference, so a change must assign a new object; altering one
   * in place would notify nobody.
   */
  sessionState: SessionRecord = {}
  /** The students, and after them the named handsets. */
  connectedUsers: ConnectedUser[] = []
  userAssessmentState: UserAssessmentState = {}
  compressedPollData: UserSessionStatus['compressedPollData'] = ''
  userToken: string | undefined = undefined
  /**
   * Also the guard in follow(): while true, a newly read record is stored without joining again.
   * Setting it to false is what makes the next follow() rejoin a session with the same token.
   */
  isConnectedToSession = false

  private channels: SessionChannels<'presenter' | 'session'> | undefined
  /**
   * Shared by successive lookups, so callers that ask in turn draw on one budget of creations.
   */
  private retriesLeft = CREATIONS
  private refreshing: Promise<void> | undefined
  private joining: Promise<void> | undefined
  private readonly userReads = new NewestRead()
  /** A notice of somebody's leaving may be older than their return, and hundreds may leave at once. */
  private readonly followUsers = onceAtATime(() => this.refreshConnectedUsers())

  constructor() {
    makeObservable<this, 'set'>(this, {
      sessionState: observableRef,
      connectedUsers: observableRef,
      userAssessmentState: observableRef,
      compressedPollData: observableRef,
      userToken: observable,
      isConnectedToSession: observable,
      isSessionActive: computed,
      isSessionPaused: computed,
      set: action,
    })
    // Class fields are initialised before the constructor's body runs, so the arrow function
    // handed over here exists already and keeps its `this`.
    ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, this.handleReconnectionEvent)
  }

  get isSessionActive(): boolean {
    return Boolean(this.sessionState.sessionToken)
  }

  get isSessionPaused(): boolean {
    return this.sessionState.sessionState === 'PAUSE'
  }

  /**
   * Gives an empty object while no channels are held, so callers can destructure it without a
   * check. The channels are not observable: a change of them does not by itself rerun an observer.
   */
  get transmitters(): { presenter?: DataTransmitter; session?: DataTransmitter } {
    return this.channels?.transmitters ?? {}
  }

  /** Finds the teacher's session and joins it. Without one, an ad hoc session begins. */
  refreshSession(force = false): Promise<void> {
    if (!UserStore.isAuthenticated()) return Promise.reject('Not Authenticated')
    if (force) this.set({ isConnectedToSession: false })
    // The shared promise covers lookup and joining, but the field is cleared between the two. A
    // call made during a long wait to join therefore starts a new lookup instead of hanging on the
    // old one.
    this.refreshing ??= this.findOrCreate()
      .finally(() => {
        this.refreshing = undefined
      })
      .then((session) => this.follow(session))
    return this.refreshing
  }

  /** For a teacher who wants to see the class, and shows its code: that connects it here, wherever it was before. */
  async openClass(): Promise<void> {
    await this.refreshSession()
    const { sessionCode } = this.sessionState
    if (sessionCode) await ClassroomSessionService.startSession(sessionCode)
  }

  /** Tries every half minute until it has succeeded. */
  joinSession(): Promise<void> {
    // Cleared before settleIn() or joinNext() runs, because both may come back here through
    // follow(). Were the field still set, they would wait for a promise that waits for them. With
    // both handlers in one then(), joinNext() gets the failures of takePlace(), while those of
    // settleIn() go to the caller.
    this.joining ??= this.takePlace()
      .finally(() => {
        this.joining = undefined
      })
      .then(
        (place) => this.settleIn(place),
        (reason) => this.joinNext(reason),
      )
    return this.joining
  }

  async setRejoinTimer(): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve, RETRY_TIME))
    // The session may have ended meanwhile, and its code would fail for ever.
    return this.lookAgain().catch(() => this.setRejoinTimer())
  }

  /** A change that fails leaves the page with the session that runs. */
  async connectToClass(classId: string): Promise<void> {
    // Read before leave(), which empties the record; stopSession() needs the token afterwards.
    const { sessionToken } = this.sessionState
    this.leave()
    try {
      if (classId && classId !== AD_HOC) {
        await ClassroomSessionService.startSession(await ClassSessionController.getSessionCode(classId))
      } else if (sessionToken) await ClassSessionController.stopSession(sessionToken, true)
    } catch (error) {
      // Runs beside the rethrow, so the caller learns of the failure at once while the page finds
      // its way back to whatever session runs.
      this.inBackground(this.lookAgain())
      throw error
    }
    // One that is under way may have seen the former session.
    await this.refreshing?.catch(() => undefined)
    // After a class was started this finds and joins its session. After a stop no session is
    // found, so findOrCreate() begins an ad hoc one.
    await this.refreshSession()
  }

  async refreshConnectedUsers(mode: string = LEARNER): Promise<void> {
    const { sessionToken } = this.sessionState
    try {
      const read = await this.userReads.run(async () => {
        if (!sessionToken) return []
        const users = await ClassSessionController.getConnectedUsers(sessionToken)
        return [...users.filter((user) => user.mode === mode), ...(await ConnectedUserStore.findPresent())]
      })
      // Without a result the list stays as it is: the read was given up for a newer one or dropped
      // by leave(). A failed read, in contrast, empties the list and is passed on.
      if (read) this.set({ connectedUsers: read.answer })
    } catch (error) {
      this.set({ connectedUsers: [] })
      throw error
    }
  }

  addUser(user: ConnectedUser): void {
    if (isHandset(user))
      this.inBackground(Promise.all([ConnectedUserStore.addUser(user), this.refreshConnectedUsers()]))
    else this.set({ connectedUsers: [...this.connectedUsers, user] })
  }

  /** By a student's user token, or by a handset's device name. */
  async removeConnectedUser(key: string, isHandsetUser = false): Promise<void> {
    // A handset leaves the list even if its removal fails, as that failure is swallowed. For a
    // student a failure rejects here, and the list keeps the entry.
    if (isHandsetUser) await ConnectedUserStore.removeUser(key).catch(() => undefined)
    else await ClassSessionController.removeConnectedUser(key)
    this.unlist((user) => (isHandsetUser ? user.deviceName : user.userToken) === key)
  }

  async getUserSessionState(): Promise<void> {
    const status = await ClassSessionController.getUserSessionStatus(this.userToken ?? '')
    const { userAssessmentStateDTO: userAssessmentState = {}, compressedPollData = '' } = status
    // Fields absent from the answer become empty, so an assessment or poll that is over does not
    // linger from the previous read.
    this.set({ userAssessmentState, compressedPollData })
  }

  updateUserSessionState(fields: UserAssessmentState): void {
    this.set({ userAssessmentState: { ...this.userAssessmentState, ...fields } })
  }

  /** The state follows when the message comes back, as it does when another presenter pauses the class. */
  pauseSession(): Promise<void> {
    return this.publishPause(TYPES.SESSION_PAUSE, 'error pausing session')
  }

  resumeSession(): Promise<void> {
    return this.publishPause(TYPES.SESSION_RESUME, 'error resuming session')
  }

  setSessionState(sessionState: 'PAUSE' | 'RESUME'): void {
    this.set({ sessionState: { ...this.sessionState, sessionState } })
  }

  sendSessionMessage(message: Transmittable): void {
    const { session } = this.transmitters
    if (session) this.inBackground(session.transmit(message))
  }

  /** Delivers an item of the drive to the connected class, and opens its presenter. */
  presentWithActiveClass(item: DeliveredItem = {}, fromMarketplace = false, onComplete?: () => unknown): Promise<void> {
    if (!item.id || !item.objectType) throw new Error('Invalid id or objectType')
    return import('./presentWithClass.ts').then(({ presentWithClass }) =>
      presentWithClass(this, item, fromMarketplace, onComplete),
    )
  }

  async joinChannels(sessionToken: string): Promise<void> {
    // The earlier channels are taken from the field before it is overwritten. The new ones are
    // stored before they open, so that leave() can close them even while opening is under way.
    const { userToken, handleCollabMessageDidReceive: hear, channels: earlier } = this
    this.channels = new SessionChannels({
      presenter: () => ChannelFactory.joinPresenterChannel(sessionToken, userToken, hear),
      session: () => ChannelFactory.joinSessionChannel(sessionToken, userToken, hear),
    })
    // In this order no message falls between the two.
    await this.channels.open().finally(() => earlier?.close())
  }

  disconnectChannels(): void {
    this.channels?.close()
    this.channels = undefined
  }

  readonly handleReconnectionEvent = (): void => {
    if (!this.isSessionActive) return
    // The token is usually unchanged after a reconnection, and follow() would skip the join if
    // this stayed true.
    this.set({ isConnectedToSession: false })
    this.inBackground(this.lookAgain().catch(() => this.setRejoinTimer()))
  }

  readonly handleCollabMessageDidReceive = (message: SessionMessage): void => {
    const { type, data } = message
    if (readPresenceToken(message) || type === TYPES.USERS_UPDATED) this.inBackground(this.followUsers())
    else if (type === TYPES.SESSION_SYNC) this.set({ sessionState: data })
    else if (type === TYPES.SESSION_PAUSE) this.setSessionState('PAUSE')
    else if (type === TYPES.SESSION_RESUME) this.setSessionState('RESUME')
    else if (type === TYPES.SESSION_DISCONNECT) {
      // Clears first, so the page shows no ended session while lookAgain() asks for a successor.
      // It creates none if there is none.
      this.leave()
      this.inBackground(this.lookAgain())
    }
  }

  /**
   * As an action it batches the assignments: observers see the fields given in one call change
   * together, never half of them.
   */
  private set(fields: Partial<Fields>): void {
    Object.assign(this, fields)
  }

  private async findOrCreate(): Promise<SessionRecord> {
    for (;;) {
      const session = await ClassSessionController.getSession()
      if (session.sessionToken) {
        this.retriesLeft = CREATIONS
        return session
      }
      this.set({ isConnectedToSession: false })
      // Starting from 3, three empty lookups each lead to a creation (2, 1, 0 left); a fourth
      // empty one gives -1 and breaks off. Until the timer restores the 3, further empty lookups
      // fail without creating anything.
      this.retriesLeft -= 1
      if (this.retriesLeft < 0) break
      const { sessionCode = '' } = await ClassSessionController.createSession()
      await ClassroomSessionService.startSession(sessionCode, { spare: 'any' })
    }
    setTimeout(() => {
      this.retriesLeft = CREATIONS
    }, RETRY_TIME)
    throw 'No Retries Left'
  }

  /** Creates none: two open pages would end each other's sessions in turn. */
  private async lookAgain(): Promise<void> {
    const session = await ClassSessionController.getSession()
    if (session.sessionToken) await this.follow(session)
    else this.leave()
  }

  private async follow(session: SessionRecord): Promise<void> {
    // Must come before the new record is set, since leave() forgets the token still held and
    // empties the record.
    if (session.sessionToken !== this.sessionState.sessionToken) this.leave()
    this.set({ sessionState: session })
    if (!this.isConnectedToSession) await this.joinSession()
  }

  /** One that another page has replaced meanwhile refuses everybody, and the next is there already. */
  private async joinNext(reason: unknown): Promise<void> {
    // Kept before the wait, as the record may change meanwhile. If A was refused and the lookup
    // gives B, B is followed; if it gives A again or fails, the next try waits 30 seconds; if it
    // gives no session, the page leaves.
    const refused = this.sessionState.sessionToken
    const next = isSessionGone(reason) ? await ClassSessionController.getSession().catch(() => undefined) : undefined
    if (!next || next.sessionToken === refused) return this.setRejoinTimer()
    if (next.sessionToken) await this.follow(next)
    else this.leave()
  }

  private leave(): void {
    ClassroomSessionService.forget(this.sessionState.sessionToken)
    this.disconnectChannels()
    // A list still being read belongs to the session just left and must not fill the emptied one.
    this.userReads.drop()
    this.set({
      sessionState: {},
      connectedUsers: [],
      userAssessmentState: {},
      compressedPollData: '',
      isConnectedToSession: false,
    })
  }

  /** The stored token may be a learner's, or that of an earlier session. */
  private async takePlace(): Promise<JoinResult> {
    const { sessionCode, sessionToken } = this.sessionState
    const userId = UserStore.userId()
    if (!userId || !sessionCode) throw 'No session to join'
    const stored = LegacyStorageHelper.getValue<string>(USER_TOKEN)
    const earlier = stored ? await ClassSessionController.rejoinSession(stored).catch(() => undefined) : undefined
    // Both must hold, the presenter's mode and the current session's token; otherwise a new place
    // is taken under a device name built from the user's id, such as 42_SessionJoin for id 42.
    if (earlier?.data?.mode === PRESENTER && earlier.data.sessionToken === sessionToken) return earlier.data
    const deviceName = `${userId}_SessionJoin`
    return ClassSessionController.joinSession({
      userName: 'SessionJoin',
      sessionCode,
      deviceName,
      deviceType: PRESENTER,
    })
  }

  private async settleIn(place: JoinResult): Promise<void> {
    const { sessionToken, userToken } = place
    // The class has been changed meanwhile.
    if (sessionToken !== this.sessionState.sessionToken) return this.isSessionActive ? this.lookAgain() : undefined
    LegacyStorageHelper.setValue(USER_TOKEN, userToken)
    ClassroomSessionService.place = place
    // Set before the channels are joined: joinChannels() reads userToken, and the lookAgain()
    // below would start another join if the page did not count as connected.
    this.set({ userToken, isConnectedToSession: true })
    try {
      // Whoever comes after the list is read is announced on the channels.
      await this.joinChannels(sessionToken)
      await ConnectionManager.confirm()
    } catch (error) {
      this.set({ isConnectedToSession: false })
      throw error
    }
    // The record is read again because a pause between the first read and the opening of the
    // channels would have gone unheard.
    await Promise.all([this.lookAgain(), this.refreshConnectedUsers(), this.getUserSessionState()])
  }

  private unlist(isMeant: (user: ConnectedUser) => boolean): void {
    this.set({ connectedUsers: this.connectedUsers.filter((user) => !isMeant(user)) })
  }

  private async publishPause(type: string, failure: string): Promise<void> {
    const { sessionToken } = this.sessionState
    if (!sessionToken || !this.transmitters.session) throw failure
    if (ConnectionManager.isLost) throw 'NotConnected'
    // Resolves once the message is handed over. Transmission goes on in the background, and its
    // failure is logged rather than thrown to the caller.
    this.sendSessionMessage(await PauseResumeMessageFactory.sessionPauseResume({ type, sessionToken }))
  }

  /** Nobody waits for it, and the page shows what is known until the next message or reconnection. */
  private inBackground(work: Promise<unknown>): void {
    work.catch((error) => ErrorLog.warn('ClassSessionStore', error))
  }
}

export type ClassSessionStore = TeacherSession
export const ClassSessionStore = new TeacherSession()
