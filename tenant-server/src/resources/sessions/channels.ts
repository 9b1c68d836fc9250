import { SESSION_ACTIONS, SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { type Body, type BusCall, channels } from '../../bus/channels.ts'
import { answersPresenter, hearPollMessage, LARGEST_MESSAGE, readData } from '../polls/hearPollMessage.ts'
import { pauseActivities } from './activities.ts'
import { findGroupIds, findMember, findRunning, isLearner, type Member } from './records.ts'
import { isOwnPlace } from './rights.ts'
import { keepCard } from './shownCards.ts'
import { setPaused } from './syncSession.ts'
import { notePageCame, notePageLeft, noteTaught } from './whoTeaches.ts'

const { DEVICE_JOIN, QUESTION_GET, QUESTION_RESPONSE, SESSION_PAUSE, SESSION_RESUME, SHOW_CARD } = SESSION_MESSAGE_TYPES

/** Characters of a word that a learner's device has for presenters, of whichever size their pages would unpack it to. */
const LONGEST_WORD = 5000

type ChannelCall = BusCall<'session'>

/** The channels of one class session, whose token begins each address. */
export const sessionChannels = channels({
  /** Everybody hears the presenters here. */
  ':session': {
    hear: isMember,
    send: isPresenter,
    overhear: (call, body) => {
      const isPause = body?.type === SESSION_PAUSE
      if (!isPause && body?.type !== SESSION_RESUME) return
      pauseActivities(call, findRunning(call.db, call.params.session, call.now)!, isPause)
      setPaused(call, call.params.session, isPause)
    },
  },
  ':session.presenter': {
    hear: isPresenter,
    send: (call, body) => isPresenter(call) || (isMember(call) && isOfLearner(body)),
    arrive: (call) => notePageCame(call, call.params.session, call.who.browser),
    // The school's own end, or that of a sign-in, cuts pages off as well. Who isn't back within a minute is noted then.
    depart: (call) => {
      if (!call.isCut()) notePageLeft(call, call.params.session)
    },
  },
  ':session.presenter.assessmentResults': { hear: isPresenter },
  ':session.learner': {
    hear: isMember,
    send: isPresenter,
    overhear: (call, body) => takeCard(call, 'learner', body),
  },
  ':session.group.:group': {
    hear: (call) => isPresenter(call) || membersOf(call).some((member) => isInGroup(call, member)),
    send: isPresenter,
    overhear: (call, body) => takeCard(call, `group.${call.params.group}`, body),
  },
  /** Whoever listens here takes part; presenters hear of it, and other learners don't. */
  ':session.user.:user': {
    hear: (call) => {
      const { who, params } = call
      // All places of a device that has hundreds would be looked up for each of them, and everybody would wait.
      return who.userTokens.has(params.user) && membersOf(call, [params.user]).length > 0
    },
    send: isPresenter,
    overhear: (call, body) => takeCard(call, `user.${call.params.user}`, body),
    come: (call) => tellPresenters(call, SESSION_ACTIONS.REGISTER),
    go: (call) => tellPresenters(call, SESSION_ACTIONS.UNREGISTER),
  },
  /** Answers to what the school itself keeps. Presenters pass on those of handsets, which have only a device id. */
  ':session.SERVER': { send: isMember, speakForOthers: isPresenter, receive: hearPollMessage },
})

/** As whom the connection takes part in the session. A place may have gone to another device since it was opened. */
export function membersOf({ db, now, who, params }: ChannelCall, tokens: Iterable<string> = who.userTokens): Member[] {
  return Array.from(tokens, (token) => findMember(db, token, now)).filter(
    (member): member is Member => member?.sessionToken === params.session && isOwnPlace(db, member, who),
  )
}

/**
 * What learners themselves tell presenters; everything else on that channel is believed to come from the school. Answers
 * to its polls do, too: it has checked and kept them.
 */
function isOfLearner(body: Body): boolean {
  const type: unknown = body?.type
  const isAnswer = type === QUESTION_RESPONSE
  if (!isAnswer && type !== DEVICE_JOIN && type !== QUESTION_GET) return false
  const longest = isAnswer ? LARGEST_MESSAGE : LONGEST_WORD
  if (JSON.stringify(body).length > longest) return false
  const data = readData(body, longest)
  return isAnswer ? answersPresenter(data) : data !== undefined || !Array.isArray(body.data)
}

function takeCard(call: ChannelCall, part: string, body: Body) {
  if (body?.type === SHOW_CARD) noteTaught(call, call.params.session, call.who.browser)
  return keepCard(call, part, body)
}

function isMember(call: ChannelCall): boolean {
  return membersOf(call).length > 0
}

export function isPresenter(call: ChannelCall): boolean {
  return membersOf(call).some((member) => !isLearner(member))
}

function isInGroup({ db, now, params }: BusCall<'session' | 'group'>, { studentId }: Member): boolean {
  const { classId = null } = findRunning(db, params.session, now) ?? {}
  return findGroupIds(db, classId, studentId).includes(params.group)
}

function tellPresenters({ bus, params }: BusCall<'session' | 'user'>, action: 'register' | 'unregister'): void {
  const { session, user } = params
  const client = { address: `${session}.user.${user}`, token: user, type: 'user' }
  bus.publish(`${session}.presenter`, { action, client })
}
