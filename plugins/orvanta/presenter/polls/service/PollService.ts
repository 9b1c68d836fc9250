/*
 * Keeps the one poll that a page is running and takes it through its start and stop. A start
 * collects the session's token, the card and those present, claims the current place, asks the
 * school for an id, and then passes the question to the handsets and tells the listeners. A stop
 * sends its message first and gives up the place only after that has worked. The session can also
 * set, update or clear the current poll from outside, so the code looks at it again after waiting.
 */
import { type HandsetPoll, HandsetPollBridge } from '#foundation/board/HandsetPollBridge.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { PRESENTER_VERSION } from '#tenant-server/contract/polls.ts'
import type { ConnectedUser } from '#tenant-server/contract/sessions.ts'
import { ClassroomSessionService } from '../../session/ClassroomSessionService.ts'
import { ConnectedUserStore } from '../../session/ConnectedUserStore.ts'
import { PollMessageFactory } from '../../session/messages/PollMessageFactory.ts'
import { toSharedCard } from '../../session/messages/toSharedCard.ts'
import { onceConnected } from '../../session/onceConnected.ts'
import { isConnectionFailure } from '../../session/sessionFailures.ts'
import type { QuestionResponse, QuestionSession } from '../../session/sessionRecords.ts'
import { ask, PollLookups } from './PollLookups.ts'
import { kindOf, POLL_KINDS, type PollKind } from './pollKinds.ts'
import { createOptions } from './pollOptions.ts'

/**
 * Starting and stopping write into the very object that the caller passed or holds.
 */
export interface CurrentPoll extends QuestionSession {
  sessionCode?: string
  /** The question's id on the handsets. */
  roskelqQuestionId?: string
  /** The handsets send their owners' names, and nobody else is asked. */
  registerRoskelq?: boolean
  /**
   * Set by stopPoll, though not for a poll that names handsets.
   */
  stopTime?: number
  lastUpdatedOn?: number
}

/**
 * A poll that the school has accepted and given its id.
 */
type StartedPoll = CurrentPoll & { id: string }

/** Nobody draws on a handset. */
const HANDSET_QUESTIONS: Partial<Record<PollKind, (poll: HandsetPoll) => void>> = {
  'true-false': HandsetPollBridge.sendTrueFalse,
  'yes-no-other': HandsetPollBridge.sendYesNoOther,
  multiple: HandsetPollBridge.sendMultiple,
  scale: HandsetPollBridge.sendScale,
  text: HandsetPollBridge.sendText,
  'word-seed': HandsetPollBridge.sendText,
  number: HandsetPollBridge.sendNumber,
}

/** Runs the polls of one page, one at a time. It tells of "poll:start" and "poll:stop". */
export class PagePolls extends PollLookups {
  /**
   * Goes into each poll started here. It also decides whether a stop reports the handsets' owners.
   */
  currentLessonId: string | undefined
  /**
   * Used for a poll that brings no card of its own.
   */
  currentCard: NewCard | undefined
  /**
   * While this is set, no other poll can start.
   */
  private current: CurrentPoll | undefined

  /**
   * These are arrow functions, so they keep their object when passed on as plain callbacks.
   */
  readonly startCreative = () => this.startKind('creative')
  readonly startWordSeed = () => this.startKind('word-seed')
  readonly startText = () => this.startKind('text')
  readonly startNumber = () => this.startKind('number')
  readonly startTrueFalse = () => this.startKind('true-false')
  readonly startYesNoOther = () => this.startKind('yes-no-other')
  /**
   * The count may be anything, as it goes unchecked to createOptions.
   */
  readonly startMultipleChoice = (count?: unknown) => this.startKind('multiple', count)
  readonly startScale = (scale?: unknown) => this.startKind('scale', scale)

  setCurrentLessonId(lessonId: string | undefined): void {
    this.currentLessonId = lessonId
  }

  setCurrentCard(card: NewCard | undefined): void {
    this.currentCard = card
  }

  getActivePoll(): CurrentPoll | undefined {
    return this.current
  }

  /** Follows a poll that the session tells of, also one of this page's own whose start was never answered. */
  joinMasterPoll(poll: QuestionSession): void {
    this.current = poll
  }

  /** A poll that this page is starting just now stays: what has stopped is the one before it. */
  stopMasterPoll(): void {
    // A new poll gets its id only with the school's answer, so one without an id is still
    // starting.
    if (!this.current?.id) return
    HandsetPollBridge.stopQuestion()
    this.current = undefined
  }

  updatePollRecord(poll: QuestionSession): void {
    // Without the first check, two missing ids would count as equal. The merged poll is a new
    // object, so code that holds the old one doesn't see the change.
    if (poll.id && this.current?.id === poll.id) this.current = { ...this.current, ...poll }
  }

  fetchRoskelqUserDevices(): Promise<ConnectedUser[]> {
    return ConnectedUserStore.findPresent()
  }

  async bindPollCardToSession(cardId: string): Promise<void> {
    await ask('poll/bindPollCardToSession', { cardId })
  }

  /** A poll that couldn't be stopped stays current, so that it can be stopped again. */
  async stopPoll(): Promise<CurrentPoll> {
    const poll = this.current
    if (!poll) return Promise.reject()
    if (!poll.registerRoskelq) {
      // This runs beside the stop and isn't waited for. Its failure is logged and doesn't hold up
      // the stop.
      if (this.currentLessonId) this._saveUnrespondedUsers(poll)
      const message = await PollMessageFactory.pollStop(poll)
      // A lost connection makes this wait and send again, while another failure rejects and leaves
      // the poll current.
      await onceConnected(() => ClassroomSessionService.sendMessageToServer(message))
    }
    // The session may have cleared or replaced the poll during the wait. Ids are compared because
    // an update swaps the object for a copy.
    if (this.current?.id === poll.id) {
      HandsetPollBridge.stopQuestion()
      this.current = undefined
    }
    // No "poll:stop" is told for these, just as their start tells no "poll:start".
    if (poll.registerRoskelq) return poll
    Object.assign(poll, { stopTime: schoolNow(), lastUpdatedOn: schoolNow() })
    this.trigger('poll:stop', { target: poll })
    return poll
  }

  async _startPoll(poll?: CurrentPoll, isResumed = false, responses: QuestionResponse[] = []): Promise<CurrentPoll> {
    const { sessionToken } = await ClassroomSessionService.getUserSessionData()
    // The same text is thrown for a running poll, a missing poll and a missing session token.
    if (this.current || !poll || !sessionToken) throw lang.core.services.currentPoll
    // The poll's own card goes before the page's current one.
    const card = toSharedCard(poll.card ?? this.currentCard)
    // For a resumed poll the last argument is false, which Object.assign skips, so the poll keeps
    // its first startTime.
    Object.assign(
      poll,
      { sessionToken, lessonId: this.currentLessonId, card },
      !isResumed && { startTime: schoolNow() },
    )
    const users = await Promise.all([ClassroomSessionService.getLearners(), this.fetchRoskelqUserDevices()])
    const started = await this._startPollSession(users.flat(), poll)
    // The entries are keyed by userToken, so an answer takes its student out where its
    // userIdentifier is that same token.
    for (const { userIdentifier = '' } of responses) delete started.unrespondedUsers?.[userIdentifier]
    return started
  }

  async _startPollSession(users: ConnectedUser[], basePoll: CurrentPoll, _?: unknown, poll = basePoll) {
    const { sessionCode } = await ClassroomSessionService.getUserSessionData()
    // Two starts may have come this far side by side.
    if (this.current) throw lang.core.services.currentPoll
    // This matters only if a caller passes a separate poll as the fourth argument, which then
    // takes over the base poll's question id.
    poll.roskelqQuestionId ??= basePoll.roskelqQuestionId
    poll.sessionCode = sessionCode
    // Someone who is listed both as a learner and with a handset becomes one entry, because the
    // later one with the same token replaces the earlier.
    poll.unrespondedUsers = Object.fromEntries(users.map((user) => [user.userToken, user]))
    // Nothing is awaited between the check above and this line, so of two starts side by side just
    // one gets through. The place is taken before the school answers.
    this.current = poll
    if (poll.registerRoskelq) return poll
    try {
      // The message is built as for the bus but posted as a request, so its data and its headers
      // are taken apart here.
      const { data, ...headers } = (await PollMessageFactory.pollStart(trim(poll))).getBody()
      const pollQuestion = { ...(data as object), presenterVersion: PRESENTER_VERSION }
      poll.id = (await ask<{ pollId: string }>('poll/startPollQuestion', { headers: { headers }, pollQuestion })).pollId
    } catch (reason) {
      // Frees the place for the next start, unless the session has put another poll there
      // meanwhile.
      if (this.current === poll) this.current = undefined
      throw isConnectionFailure(reason) ? lang.core.lostConnection.noInternetMsg : reason
    }
    // The session may have told of this poll or cleared the place during the request, so the
    // object that now has its id is put back.
    this.current = poll
    const kind = kindOf(poll)
    // A started poll has all that handsets need.
    if (kind) HANDSET_QUESTIONS[kind]?.(poll as HandsetPoll)
    // Told last, so that listeners find the id set and the poll current.
    this.trigger('poll:start', { target: poll })
    return poll
  }

  /**
   * The shared way of all the start methods: it builds a fresh poll from the kind's type and
   * options.
   */
  private startKind(kind: PollKind, choice?: unknown): Promise<StartedPoll> {
    const started = this._startPoll({
      activityType: { id: POLL_KINDS[kind].typeId },
      activityOptions: createOptions(kind, choice),
      questionSetMode: CONSTANTS.QUESTION_SET_MODE.POLL,
      roskelqQuestionId: generateHouseId(),
    })
    // Only a poll that names handsets stays without an id.
    return started as Promise<StartedPoll>
  }

  /** The school knows its learners, and who has answered. Of the handsets only this page knows. */
  private _saveUnrespondedUsers({ id }: CurrentPoll): void {
    const tellOfHandsets = async () => {
      const handsets = await this.fetchRoskelqUserDevices()
      const users = handsets.map(({ userToken, userName }) => ({ userToken, userName }))
      // Without anyone on a handset, no message is sent.
      if (users.length > 0)
        await ClassroomSessionService.sendMessageToServer(await PollMessageFactory.unrespondedUsers({ id, users }))
    }
    tellOfHandsets().catch((error) => ErrorLog.warn('PollService -> _saveUnrespondedUsers', error))
  }
}

/**
 * Whoever imports this on the page shares the same current poll.
 */
export const PollService = new PagePolls()

/** What the students need in order to answer. */
function trim(poll: CurrentPoll) {
  // The fields are picked by name, so a new field of a poll reaches the school only if it is added
  // here. The list of those who haven't answered, for one, stays on the page.
  const { activityType, activityOptions, instructions, card, lessonId, questionSetMode, sessionToken } = poll
  return { activityType, activityOptions, instructions, card, lessonId, questionSetMode, sessionToken }
}
