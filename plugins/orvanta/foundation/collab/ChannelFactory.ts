/*
 * Turns what a page is about into an address on the event bus and joins the channel there. The
 * functions differ only in how they build the address and in the order of their parameters; they
 * all end in one shared join. It waits for the connection, settles whose token is used, and then
 * either subscribes the handler or makes a channel for sending only. A failure on that way arrives
 * as a rejected promise.
 */
import { newsAddress } from '#tenant-server/contract/news.ts'
import { UserStore } from '../users/UserStore.ts'
import type { Channel } from './Channel.ts'
import { ConnectionManager } from './ConnectionManager.ts'
import type { BusHandler } from './EventBus.ts'

type Joined = Promise<Channel>

/** Joins the channel of whatever a page is about. Without a handler the page only sends there. */
export const ChannelFactory = {
  joinChannel: join,

  joinLessonChannel: (lessonId: string, handler?: BusHandler, userToken?: string): Joined =>
    join(`lesson.${lessonId}`, handler, userToken),
  joinLessonTxChannel: (): Joined => join('lesson.server'),

  joinAssessmentChannel: (assessmentId: string, handler?: BusHandler, userToken?: string): Joined =>
    join(`/assessment-builder/${assessmentId}`, handler, userToken),
  joinItemBankChannel: (bankId: string, handler?: BusHandler, userToken?: string): Joined =>
    join(`/item-bank/${bankId}`, handler, userToken),
  joinCardLearnerChannel: (id: string, handler?: BusHandler, userToken?: string): Joined =>
    join(`/card-learner/${id}`, handler, userToken),
  // The second id stands before the first, with nothing between them: a and b give /assignment/ba.
  // Both sides must keep this order to meet at one address.
  joinAssignmentChannel: (first: string, second: string, handler?: BusHandler, userToken?: string): Joined =>
    join(`/assignment/${second}${first}`, handler, userToken),

  // The address is built before the connection is waited for, so the user must be known when this
  // is called.
  joinNewsChannel: (handler: BusHandler): Joined => join(newsAddress(`${UserStore.userId()}`), handler),
  // Address and token fall back to the same user id. When neither is known, the missing token
  // makes the join reject, so the address built without an id is never used.
  joinChatNotifyChannel: (handler?: BusHandler, userToken?: string): Joined =>
    join(`chat.notify.${userToken || UserStore.userId()}`, handler, userToken),
  joinChatChannel: (name: string, handler?: BusHandler, userToken?: string): Joined =>
    join(`chat.${name}`, handler, userToken),
  joinChatServer: (handler?: BusHandler): Joined => join('chat.server', handler),

  // From here on the token of the user comes before the handler, the other way round than in the
  // functions above.
  joinSessionChannel: (sessionToken: string, userToken?: string, handler?: BusHandler): Joined =>
    join(sessionToken, handler, userToken),
  joinPresenterChannel: (sessionToken: string, userToken?: string, handler?: BusHandler): Joined =>
    join(`${sessionToken}.presenter`, handler, userToken),
  joinAssessmentResultsChannel: (sessionToken: string, userToken?: string, handler?: BusHandler): Joined =>
    join(`${sessionToken}.presenter.assessmentResults`, handler, userToken),
  joinLearnerChannel: (sessionToken: string, userToken?: string, handler?: BusHandler): Joined =>
    join(`${sessionToken}.learner`, handler, userToken),
  joinGroupChannel,
  /** The channels stand in the order of the groups. Rejects without a reason when one of them can't be joined. */
  joinLearnerGroupsChannels: async (
    sessionToken: string,
    userToken?: string,
    groupIds?: readonly string[] | null,
    handler?: BusHandler,
  ): Promise<Channel[]> => {
    // No list, or an empty one, joins nothing and gives an empty list.
    const joins = (groupIds ?? []).map((groupId) => joinGroupChannel(sessionToken, groupId, userToken, handler))
    return Promise.all(joins).catch(() => Promise.reject())
  },
  joinServerChannel: (sessionToken: string, userToken?: string, handler?: BusHandler): Joined =>
    join(`${sessionToken}.SERVER`, handler, userToken),
  // The user's token is required here, since it is part of the address: T and U give T.user.U.
  joinUserSessionChannel: (sessionToken: string, userToken: string, handler?: BusHandler): Joined =>
    join(`${sessionToken}.user.${userToken}`, handler, userToken),
}

/**
 * Shared by the single join and the one for a list, so that both build the same address for a
 * group.
 */
function joinGroupChannel(sessionToken: string, groupId: string, userToken?: string, handler?: BusHandler): Joined {
  return join(`${sessionToken}.group.${groupId}`, handler, userToken)
}

/**
 * Being async, it turns the throw below into a rejection, so callers have one way to handle a
 * failure.
 */
async function join(address: string, handler?: BusHandler, userToken?: string): Joined {
  // Comes first, so that the channel finds an open bus to register its handler at.
  await ConnectionManager.openConnection()
  // An empty token counts as none and gives way to the id of the signed-in user.
  const token = userToken || UserStore.userId()
  if (!address || !token) throw 'Invalid channel or userToken'
  // The handler decides the kind of channel. One made for sending only isn't registered at the
  // bus, not even when a lost connection is restored.
  return handler
    ? ConnectionManager.subscribe(address, token, handler)
    : ConnectionManager.createChannel(address, token, undefined, true)
}
