import { observable, runInAction } from 'mobx'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { DeviceIdentity } from '#foundation/users/DeviceIdentity.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { keepSignedIn } from '#foundation/users/keepSignedIn.ts'
import { tabLearner } from '#foundation/users/tabLearner.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { CardService } from '#lesson/model/CardService.ts'
import type { SessionMessage } from '#presenter/session/messages/SessionMessage.ts'
import { isConnectionFailure, isSessionGone } from '#presenter/session/sessionFailures.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import {
  isLegacyPoll,
  type JoinResult,
  SESSION_REFUSALS,
  SESSION_MESSAGE_TYPES as TYPES,
} from '#tenant-server/contract/sessions.ts'
import { learnerViews } from '../learnerViews.ts'
import { endPolls, resumePolls } from '../poll/PollAnswers.ts'
import { type LearnerChannelKey, LearnerChannelService } from '../session/LearnerChannelService.ts'
import { LearnerPollService } from '../session/LearnerPollService.ts'
import { LearnerSessionManager, type LearnerSessionState, type SharedCard } from '../session/LearnerSessionManager.ts'
import { CardWork } from './CardWork.ts'
import { findAssessment } from './findAssessment.ts'
import { type Display, LearnerScreen } from './LearnerScreen.ts'
import { handInLeftDrafts } from './leftDrafts.ts'

const { ORVANTA, SCRIBORAQ } = CONSTANTS.COLLAB.SOURCE
const LONGEST_LOADING = 15_000
const RETRY_PAUSE = 2000
const TRIES = 4
const IDLE: Display = { kind: 'IDLE' }

/** One learner's stay in a class session: it follows the teacher, and catches up after every break. */
export class LearnerClass {
  readonly screen = new LearnerScreen()
  place: JoinResult | undefined
  private classCode = ''
  private cardWork: CardWork | undefined
  /** The user tokens of this learner: a colleague's session has another. */
  private readonly userTokens = new Set<string>()
  private readonly channels = observable.box<LearnerChannelService | undefined>(undefined, { deep: false })
  private readonly stopKeepingSignIn = keepSignedIn()
  /** These count what the teacher has said, so that nothing that took long to fetch overtakes something newer. */
  private shown = 0
  private pauses = 0
  /** A card that was sent while the learner answers. The school, too, shows what runs before what was sent. */
  private showLater: (() => void) | undefined
  /** What the teacher has just started, while it is fetched. */
  private coming: Promise<void> | undefined
  private loadingEnd: ReturnType<typeof setTimeout> | undefined
  private isClosed = false
  private readonly onRefused: (reason: unknown) => void

  /** `onRefused` hears why the learner isn't let in where the class goes on. */
  constructor(onRefused: (reason: unknown) => void) {
    this.onRefused = onRefused
  }

  get communicator(): LearnerChannelService | undefined {
    return this.channels.get()
  }

  /** Waits for a school that can't be reached, and rejects with the reason of one that refuses. */
  async join(classCode: string): Promise<void> {
    const learner = LearnerSessionManager
    // It begins before a refusal makes the page forget who the learner was.
    const handedIn = handInLeftDrafts()
    this.goOnAt(tabLearner.read()[CONSTANTS.STORAGE.USER_TOKEN])
    const place = await this.persevere(() => learner.join(classCode)).catch((reason) => {
      this.screen.set({ loading: false })
      if (reason === SESSION_REFUSALS.notActive) endPolls(this.userTokens)
      if (reason !== SESSION_REFUSALS.removed) throw reason
      this.end(reason)
    })
    if (!place || this.isClosed) return
    ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, this.catchUp)
    this.classCode = classCode
    await this.listen(place)
    if (place.sourceSystem === SCRIBORAQ) {
      const { userId, userName } = learner
      this.communicator?.deviceJoin({ userId, userName, deviceId: DeviceIdentity.id, deviceType: DeviceIdentity.type })
    }
    await handedIn
    await this.restore()
  }

  get work(): CardWork {
    this.cardWork ??= new CardWork(this.place?.sessionToken, LearnerSessionManager.userToken)
    return this.cardWork
  }

  /** An assessment without a session, at the student's own pace. */
  async joinSelfPaced(studentAssessmentToken: string, assessmentToken: string): Promise<void> {
    const learner = LearnerSessionManager
    await handInLeftDrafts()
    try {
      const joined = await this.persevere(async () =>
        (await learnerViews.loadEngine()).joinAssessment({ assessmentToken, studentAssessmentToken }),
      )
      if (this.isClosed) return
      learner.lessonName = joined?.lessonName ?? ''
    } finally {
      this.screen.set({ loading: false })
    }
    this.show({ kind: 'ASSESSMENT', assessment: { assessmentToken, studentAssessmentToken, sourceSystem: ORVANTA } })
  }

  /** What the teacher has started meanwhile may still be on its way, and isn't held up by a student who is through. */
  readonly finishAssessment = (): void => {
    this.screen.show(IDLE)
    this.showHeldCard()
  }
  readonly endAssessment = (isStopped = false): void => {
    const { errors } = lang.assessmentPlayer
    this.screen.show({ kind: 'IDLE', popup: isStopped ? { headerText: errors.ended } : { timeIsUp: true } })
    if (!this.showLater || this.isAnswering) return
    showNotice({ text: isStopped ? errors.ended : lang.assessmentlearner.labels.timeIsOut })
    this.showHeldCard()
  }

  /** Leaves the page, and keeps the learner's place. */
  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    this.shown += 1
    clearTimeout(this.loadingEnd)
    ConnectionManager.removeListener(ConnectionManager.EVENTS.RECONNECTED, this.catchUp)
    this.communicator?.closeChannels()
    this.stopKeepingSignIn()
    learnerViews.storeLeftNotes(this.place?.section?.title ?? undefined).catch((reason) => {
      ErrorLog.warn('LearnerClass -> close', reason)
    })
  }

  /** What an earlier page had written in polls at that place is this one's. */
  private goOnAt(userToken: string | undefined): void {
    if (!userToken || this.userTokens.has(userToken)) return
    this.userTokens.add(userToken)
    resumePolls(userToken)
  }

  private listen(place: JoinResult): Promise<void> {
    const earlier = this.communicator
    this.goOnAt(place.userToken)
    const communicator = new LearnerChannelService({ ...place, handlers: { onMessageDidReceive: this.hear } })
    this.place = place
    runInAction(() => this.channels.set(communicator))
    return communicator.ready.then(() => earlier?.closeChannels())
  }

  private readonly catchUp = (): Promise<void> =>
    this.restore(async () => {
      if (!(await this.followGroups())) await ConnectionManager.confirm()
    })

  /** True when the learner's groups have changed, and the page now listens there. */
  private async followGroups(): Promise<boolean> {
    const place = await LearnerSessionManager.rejoin()
    const hasChanged = String(place.userGroups) !== String(this.place?.userGroups)
    if (hasChanged) await this.listen(place)
    return hasChanged
  }

  /** The session has ended here. The class's code leads to the colleague who goes on with it, if there is one. */
  private async followClass(): Promise<void> {
    try {
      const place = await this.persevere(() => LearnerSessionManager.join(this.classCode))
      if (!place || this.isClosed) return
      this.cardWork = undefined
      await this.listen(place)
      // What is still on its way is the old session's.
      this.shown += 1
      this.coming = undefined
      this.showLater = undefined
      await this.restore()
    } catch (reason) {
      if (this.isClosed) return
      if (isSessionGone(reason)) this.end(reason)
      else this.onRefused(reason)
    }
  }

  /** Their first card may have been sent before the page listened. */
  private readonly hearOfGroups = async (): Promise<void> => {
    try {
      if (await this.persevere(() => this.followGroups())) await this.restore()
    } catch (reason) {
      ErrorLog.warn('LearnerClass -> hearOfGroups', reason)
    }
  }

  /** Shows what runs in the session now. A failure that no further try mends leaves the screen as it is. */
  private async restore(prepare?: () => Promise<void>): Promise<void> {
    try {
      await this.persevere(async () => {
        await prepare?.()
        const { shown, pauses } = this
        const state = await LearnerSessionManager.getSessionState()
        const { display, paused } = await this.readState(state)
        if (pauses === this.pauses) this.screen.set({ paused })
        if (shown !== this.shown) return
        this.show(display)
        // What was sent while this page was away comes after the poll, too.
        if (display.kind === 'POLL') this.showLater = () => void this.restore()
      })
    } catch (reason) {
      this.screen.set({ loading: false })
      if (reason === SESSION_REFUSALS.notActive) await this.followClass()
      else if (isSessionGone(reason)) this.end(reason)
      else ErrorLog.warn('LearnerClass -> restore', reason)
    }
  }

  private async readState({ paused, pollData, lastCard, userAssessmentStateDTO }: LearnerSessionState) {
    const to = (display: Display, isPaused?: boolean) => ({ display, paused: paused || Boolean(isPaused) })
    if (pollData) return to(await this.readPoll(pollData), pollData.isPaused || pollData.status === 'PAUSED')
    const isShown = ({ display }: LearnerScreen) =>
      display.kind === 'ASSESSMENT' && display.assessment.assessmentToken === userAssessmentStateDTO.assessmentToken
    // Who is through with an assessment that goes on may still be reading its summary.
    if (lastCard && !isShown(this.screen)) return to(await this.readCard(lastCard.data, lastCard.clientMsgId))
    const { assessment, isPaused, mustEnrol } = await findAssessment(userAssessmentStateDTO)
    const { display } = this.screen
    if (assessment) return to(isShown(this.screen) ? display : { kind: 'ASSESSMENT', assessment }, isPaused)
    if (mustEnrol) {
      const { assessmentInProgress, userMustEnroll } = lang.assessmentlearner.labels
      return to({ kind: 'IDLE', popup: { headerText: assessmentInProgress, messageText: userMustEnroll } })
    }
    if (display.kind !== 'ASSESSMENT') return to(IDLE)
    // The school knows nothing of an assessment that the authoring application runs.
    return to(display.assessment.sourceSystem === SCRIBORAQ ? display : withEnd(display))
  }

  /** The same message again leaves what the learner has drawn on its card. */
  private async readCard({ slim, ...card }: SharedCard, stamp = generateHouseId()): Promise<Display> {
    const { display } = this.screen
    if (display.kind === 'CARD' && display.stamp === stamp) return display
    return { kind: 'CARD', stamp, card: slim ? await CardService.getCardById(card.id ?? '') : card }
  }

  /** One that is on the screen keeps what the learner has written, and neither its pictures nor a drawing come again. */
  private async readPoll(sent: QuestionSession): Promise<Display> {
    const isWhole = isLegacyPoll(sent) && Boolean(sent.activityType)
    const { display } = this.screen
    if (!isWhole && display.kind === 'POLL' && display.poll.id === sent.id) return display
    return { kind: 'POLL', poll: isWhole ? sent : await LearnerPollService.findPollById(sent.id ?? '') }
  }

  private readonly hear = (channel: LearnerChannelKey, { type, data, _uid, sourceSystem }: SessionMessage): void => {
    switch (type) {
      case TYPES.HEAVY:
        if (this.isAnswering) break
        this.screen.set({ loading: true })
        clearTimeout(this.loadingEnd)
        this.loadingEnd = setTimeout(() => this.screen.set({ loading: false }), LONGEST_LOADING)
        break
      case TYPES.SHOW_CARD:
        this.showLater = () => void this.showWhenRead(() => this.readCard(data, _uid))
        this.showHeldCard()
        break
      case TYPES.QUESTION_START:
        this.showLater = undefined
        this.pause(false)
        void this.bring(this.showWhenRead(() => this.readPoll(data)))
        break
      case TYPES.ASSESSMENT_START:
        this.startAssessment(data, sourceSystem)
        break
      case TYPES.SESSION_PAUSE:
      case TYPES.SESSION_RESUME:
        this.pause(type === TYPES.SESSION_PAUSE)
        // Nobody is enrolled in a paused assessment, so whoever has come meanwhile is now.
        if (type === TYPES.SESSION_RESUME && this.screen.display.kind === 'IDLE') void this.restore()
        break
      case TYPES.POLL_STOP:
      case TYPES.QUESTION_STOP:
      case TYPES.ASSESSMENT_STOP:
      case TYPES.ASSESSMENT_END:
        this.pause(false)
        this.stop(data?.assessmentToken)
        break
      case TYPES.GROUPS_UPDATED:
        void this.hearOfGroups()
        break
      case TYPES.DEVICE_HIDE_CARD:
        this.show(IDLE)
        break
      case TYPES.SESSION_DISCONNECT:
        if (data?.isTaughtOn) void this.followClass()
        else this.end(channel === 'userSession' ? SESSION_REFUSALS.removed : SESSION_REFUSALS.notActive)
    }
  }

  private stop(assessmentToken?: string): void {
    this.coming = undefined
    const { display } = this.screen
    const isForeign = display.kind === 'ASSESSMENT' && display.assessment.sourceSystem === SCRIBORAQ
    if (display.kind === 'POLL' || display.kind === 'IDLE' || isForeign) this.rest()
    else if (display.kind === 'ASSESSMENT' && display.assessment.assessmentToken === assessmentToken)
      this.show(withEnd(display))
    else {
      // What was stopped may still be on its way to the screen, and so may a card that the teacher has sent since.
      this.shown += 1
      void this.restore()
    }
  }

  private get isAnswering(): boolean {
    const { display } = this.screen
    return (
      this.coming !== undefined ||
      display.kind === 'POLL' ||
      (display.kind === 'ASSESSMENT' && !display.assessment.isOver)
    )
  }

  private rest(): void {
    const { display } = this.screen
    // How an assessment has ended stays to be read: the page may have noticed before the school said so. What asks the
    // learner to join one goes with it.
    this.show(display.kind === 'IDLE' && !display.popup?.messageText ? display : IDLE)
    this.showHeldCard()
  }

  /** On a slow network, a card would otherwise take the place of a question that its learner never sees. */
  private async bring(activity: Promise<void>): Promise<void> {
    this.coming = activity
    await activity
    if (this.coming !== activity) return
    this.coming = undefined
    this.showHeldCard()
  }

  private showHeldCard(): void {
    if (this.isAnswering) return
    this.showLater?.()
    this.showLater = undefined
  }

  private startAssessment(data: SessionMessage['data'], sourceSystem?: string): void {
    const { assessmentToken, assessmentDetails = {}, activities: scriboraqActivities } = data ?? {}
    this.pause(false)
    this.shown += 1
    this.showLater = undefined
    if (sourceSystem !== SCRIBORAQ) void this.bring(this.restore())
    else
      this.show({
        kind: 'ASSESSMENT',
        assessment: { assessmentToken, assessmentDetails, scriboraqActivities, sourceSystem },
      })
  }

  private async showWhenRead(read: () => Promise<Display>): Promise<void> {
    const own = ++this.shown
    for (let tries = 1; own === this.shown; tries++) {
      try {
        const display = await read()
        if (own === this.shown) this.show(display)
        return
      } catch (reason) {
        // A page that has lost the school catches up when it is back.
        if (tries === TRIES) {
          ErrorLog.warn('LearnerClass -> showWhenRead', reason)
          if (!isConnectionFailure(reason)) showError(lang.learner.error.notShown)
          return
        }
        await pause()
      }
    }
  }

  private show(display: Display): void {
    this.shown += 1
    clearTimeout(this.loadingEnd)
    endPolls(this.userTokens, display.kind === 'POLL' ? display.poll.id : undefined)
    this.screen.show(display)
  }

  private pause(paused: boolean): void {
    this.pauses += 1
    this.screen.set({ paused })
  }

  private end(reason: unknown): void {
    if (this.isClosed) return
    if (reason === SESSION_REFUSALS.notActive) endPolls(this.userTokens)
    this.close()
    LearnerSessionManager.forget()
    this.screen.show(IDLE)
    this.screen.set({ farewell: reason === SESSION_REFUSALS.removed ? 'removed' : 'ended', paused: false })
  }

  /** Tries again for as long as the school can't be reached. */
  private async persevere<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    try {
      while (!this.isClosed) {
        try {
          return await work()
        } catch (reason) {
          if (!isConnectionFailure(reason)) throw reason
        }
        this.screen.set({ isTrying: true })
        await pause()
      }
      return undefined
    } finally {
      this.screen.set({ isTrying: false })
    }
  }
}

/** The player hands in what was begun, and shows the summary until the student leaves it. */
function withEnd({ assessment }: Display & { kind: 'ASSESSMENT' }): Display {
  return { kind: 'ASSESSMENT', assessment: { ...assessment, isOver: true } }
}

function pause(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, RETRY_PAUSE))
}
