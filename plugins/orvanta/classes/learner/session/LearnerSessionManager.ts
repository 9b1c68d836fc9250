import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { Compression } from '#foundation/compression/Compression.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { DeviceIdentity } from '#foundation/users/DeviceIdentity.ts'
import { tabLearner } from '#foundation/users/tabLearner.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { ClassSessionController } from '#presenter/session/ClassSessionController.ts'
import { SessionUserToken } from '#presenter/session/SessionUserToken.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import {
  type Joining,
  type JoinResult,
  SESSION_REFUSALS,
  type UserAssessmentState,
} from '#tenant-server/contract/sessions.ts'

const { SESSION_CODE, USER_ID, USER_NAME, USER_TOKEN } = CONSTANTS.STORAGE
const { LEARNER } = CONSTANTS.COLLAB.MODE

/** A whole card, or with `slim` only its id. */
export type SharedCard = NewCard & { slim?: boolean }

/** What runs in the session for this learner: at most one of poll and assessment, and a card once they take part in none. */
export interface LearnerSessionState {
  paused: boolean
  pollData?: QuestionSession & { isPaused?: boolean }
  lastCard?: { clientMsgId?: string; data: SharedCard }
  userAssessmentStateDTO: UserAssessmentState
}

/** Who learns at this device, and in which session. It outlasts a reload, until the learner leaves. */
class Learner {
  lessonName = ''

  /** Only a signed-in student has one. Staff who try the learners' page are guests there. */
  get userId(): string | undefined {
    return (UserStore.isStudent() && UserStore.actor()?.userId) || undefined
  }

  get userName(): string {
    return this.userId ? UserStore.userFullname() : (tabLearner.read()[USER_NAME] ?? '')
  }

  /** A guest under a name of the class's list. */
  get isListed(): boolean {
    return !this.userId && Boolean(tabLearner.read()[USER_ID])
  }

  get userToken(): string | undefined {
    return SessionUserToken.userToken
  }

  get sessionCode(): string {
    return tabLearner.read()[SESSION_CODE] ?? ''
  }

  readonly fetchRoster = (sessionCode: string) => ClassSessionController.fetchRoster(sessionCode.trim())

  /** Whether it is known as whom this device joins the class of that code. */
  isKnownAt(sessionCode: string): boolean {
    return Boolean(this.userId || (this.userName && isSameCode(sessionCode, this.sessionCode)))
  }

  /**
   * Joins as a guest: under a typed name, or as one of the class's list. Nothing is kept of a name that is refused. Where
   * somebody of that name has used the device before, `askWho` tells whether it is the same child; without an answer
   * nobody joins.
   */
  async joinAs(
    sessionCode: string,
    userName: string,
    classmateId?: string,
    askWho?: (name: string) => Promise<'same' | 'new' | undefined>,
  ): Promise<JoinResult | undefined> {
    const place = this.userId ? await this.findPlace(sessionCode).catch(() => undefined) : undefined
    const joined = place ?? (await askToJoin({ sessionCode, userName }, classmateId))
    const who = joined.isBack && askWho ? await askWho(joined.userName) : 'same'
    if (!who) return undefined
    const own = who === 'same' ? joined : await askToJoin({ sessionCode, userName, isNewcomer: true })
    return this.keep(own, sessionCode, classmateId)
  }

  /** Goes back to the place of before a reload without asking for it by name. */
  async join(sessionCode: string): Promise<JoinResult> {
    const studentId = this.userId ?? tabLearner.read()[USER_ID]
    const place =
      (await this.findPlace(sessionCode)) ?? (await askToJoin({ sessionCode, userName: this.userName }, studentId))
    return this.keep(place, sessionCode, studentId)
  }

  /** Rejects when the session has ended, or the learner has been removed from it. */
  async rejoin(): Promise<JoinResult> {
    return (await ClassSessionController.rejoinSession(this.userToken ?? '')).data!
  }

  async getSessionState(): Promise<LearnerSessionState> {
    const status = await ClassSessionController.getUserSessionStatus(this.userToken ?? '')
    const { paused = false, compressedPollData, lastCard, userAssessmentStateDTO = {} } = status
    const pollData = compressedPollData ? await unpack<QuestionSession>(compressedPollData) : undefined
    const data = lastCard && (await unpack<SharedCard>(lastCard.data))
    return { paused, pollData, lastCard: data && { ...lastCard, data }, userAssessmentStateDTO }
  }

  /** The next child at a shared tablet gets nothing of this one's. */
  forget(): void {
    const userToken = this.userToken ?? tabLearner.read()[USER_TOKEN]
    tabLearner.forget()
    SessionUserToken.userToken = undefined
    this.lessonName = ''
    if (!userToken) return
    ClassSessionController.leaveSession(userToken).catch((reason) => {
      ErrorLog.warn('LearnerSessionManager -> forget', reason)
    })
  }

  /** The stored token may be a teacher's, another child's or yesterday's. */
  private async findPlace(sessionCode: string): Promise<JoinResult | undefined> {
    const { [USER_TOKEN]: userToken, [USER_NAME]: guestName, [USER_ID]: studentId } = tabLearner.read()
    const isOwn = this.userId ? !guestName && studentId === this.userId : Boolean(guestName)
    if (!userToken || !isOwn || !isSameCode(sessionCode, this.sessionCode)) return undefined
    try {
      const { data: place } = await ClassSessionController.rejoinSession(userToken)
      return place?.mode === LEARNER ? place : undefined
    } catch (reason) {
      if (reason === SESSION_REFUSALS.notActive) return undefined
      throw reason
    }
  }

  /** The page's address goes on naming the code by which the learner came, also once the class has a new one. */
  private keep(place: JoinResult, sessionCode: string, studentId: string | undefined): JoinResult {
    tabLearner.keep({
      [SESSION_CODE]: sessionCode,
      [USER_TOKEN]: place.userToken,
      [USER_ID]: studentId,
      [USER_NAME]: this.userId ? undefined : place.userName,
    })
    SessionUserToken.userToken = place.userToken
    ConnectionManager.learnerToken = place.collaborationToken
    this.lessonName = place.lessonName ?? ''
    return place
  }
}

export const LearnerSessionManager = new Learner()

function askToJoin(joining: Joining, sourceSystemUserId?: string): Promise<JoinResult> {
  const device = { deviceName: DeviceIdentity.id, deviceType: DeviceIdentity.type }
  return ClassSessionController.joinSession({ ...joining, mode: LEARNER, sourceSystemUserId, ...device })
}

function isSameCode(one: string, other: string): boolean {
  return one.trim().toUpperCase() === other.trim().toUpperCase()
}

async function unpack<Record>(data: unknown): Promise<Record> {
  return Array.isArray(data) ? JSON.parse(await Compression.uncompress(data)) : (data as Record)
}
