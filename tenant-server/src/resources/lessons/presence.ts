import { withMembers } from '#lesson/commands/groupComponents.ts'
import { type CollabState, CollabStateHelper, toHoldMessage } from '#lesson/editing/CollabStateHelper.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { LESSON_MESSAGE_TYPE, type PresenceMessage } from '#lesson/model/messages/LessonMessage.ts'
import { isSessionOpen } from '../../auth/sessions.ts'
import type { Bus } from '../../bus/Bus.ts'
import type { BusCall, Participant } from '../../bus/channels.ts'
import { relayedBody } from '../../bus/relayedBody.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { readLesson } from './records.ts'
import { mayEditLesson } from './rights.ts'

/** Who has a lesson open. It lives in memory only: after a restart every page tells again where it is. */
export interface Room {
  state: CollabState
  /** With what each page itself is on and holds, as those of one sign-in are one to others. */
  connections: Map<Participant, CollabState>
}

const rooms = new WeakMap<Bus, Map<string, Room>>()

export const lessonAddress = (lessonId: string) => `lesson.${lessonId}`

export function findRoom(bus: Bus, lessonId: string): Room | undefined {
  return rooms.get(bus)?.get(lessonId)
}

/** Whether any page of this person shows the lesson. */
export function isOpenTo(bus: Bus, lessonId: string, accountId: string): boolean {
  return [...(findRoom(bus, lessonId)?.connections.keys() ?? [])].some(({ user }) => user?.id === accountId)
}

/** The components that others than this session's user have selected, with the members of groups. */
export function findInHand(bus: Bus, lesson: Lesson, sessionId: string): ReadonlySet<string> {
  const state = findRoom(bus, lesson.id)?.state ?? CollabStateHelper.create()
  const isOthers = (selectedBy: string) => !CollabStateHelper.isSameUser(state, sessionId, selectedBy)
  const selected = Object.values(state.components)
  const others = new Set(selected.flatMap(({ id, selectedBy }) => (isOthers(selectedBy) ? id : [])))
  if (others.size === 0) return others
  const held = getAllCards(lesson).flatMap(({ components }) =>
    withMembers(
      components,
      components.filter(({ id }) => others.has(id)),
    ),
  )
  return new Set(held.map(({ id }) => id))
}

/**
 * Whether any page of another session is on the card. Others see a session only where it was last, and a teacher who presents
 * the lesson may have opened it in the builder since.
 */
export function isCardOpenElsewhere(bus: Bus, lessonId: string, card: Card, sessionId: string): boolean {
  const pages = [...(findRoom(bus, lessonId)?.connections.values() ?? [])]
  return pages.some((page) => CollabStateHelper.isCardInUse(page, card, sessionId))
}

/** The others hear of a session with its first connection. */
export function enterRoom(call: BusCall, lessonId: string): void {
  const { bus, who } = call
  const { sessionId = '', user } = who
  const room = findRoom(bus, lessonId) ?? { state: CollabStateHelper.create(), connections: new Map() }
  rooms.set(bus, (rooms.get(bus) ?? new Map()).set(lessonId, room))
  room.connections.set(who, CollabStateHelper.create())
  freeOfIdle(call, lessonId)
  const isNew = !room.state.users[sessionId]
  const data = {
    [sessionId]: { ...who.names.get(user?.id ?? ''), globalId: user?.id, collaborationSessionId: sessionId },
  }
  room.state = CollabStateHelper.join(room.state, data)
  welcome(call, lessonId)
  if (isNew) bus.publish(lessonAddress(lessonId), { type: LESSON_MESSAGE_TYPE.LESSON_JOIN, uncompressed: true, data })
}

/** Tells one connection who is where, and how far the lesson is. */
export function welcome({ db, bus, who, answer }: BusCall, lessonId: string): void {
  const room = findRoom(bus, lessonId)
  if (!room?.connections.has(who)) return
  const { users } = room.state
  const data = { [who.sessionId!]: users[who.sessionId!], ...users }
  const revision = readLesson(db, lessonId)?.revision
  const type = LESSON_MESSAGE_TYPE.LESSON_JOIN
  answer(lessonAddress(lessonId), { type, uncompressed: true, data, collabState: room.state, revision })
}

/** What the page held is free, and with a session's last one also the card that it was on. */
export function leaveRoom({ db, now, bus, who, answer }: BusCall, lessonId: string): void {
  const room = findRoom(bus, lessonId)
  const own = room?.connections.get(who)
  if (!room || !own) return
  room.connections.delete(who)
  const { sessionId = '', user = null } = who
  const type = LESSON_MESSAGE_TYPE.LESSON_LEAVE
  if (!mayEditLesson({ db, now, user }, lessonId)) {
    answer(lessonAddress(lessonId), { type, isError: true, errorMsg: LESSON_REFUSAL.ACCESS_DENIED })
  }
  if (room.connections.size === 0) rooms.get(bus)?.delete(lessonId)
  const others = [...room.connections].flatMap(([other, state]) => (other.sessionId === sessionId ? state : []))
  if (others.length === 0) {
    freeOf(bus, lessonId, sessionId)
    return
  }
  const origin = relayedBody({ collaborationToken: sessionId }, who, now)
  for (const message of findLeft(own, others, sessionId)) {
    room.state = CollabStateHelper.apply(room.state, message, sessionId)
    bus.publish(lessonAddress(lessonId), { ...origin, ...message, uncompressed: true })
  }
}

/** The messages that free what a page had selected and opened, and none of the session's others has. */
function findLeft(own: CollabState, others: CollabState[], sessionId: string): PresenceMessage[] {
  const selected = new Set(others.flatMap((other) => CollabStateHelper.getUserComponents(other, sessionId)))
  const components = CollabStateHelper.getUserComponents(own, sessionId).filter((id) => !selected.has(id))
  const holds = CollabStateHelper.getHolds(own, sessionId).filter(
    (hold) => !others.some((other) => CollabStateHelper.getHolder(other, hold)),
  )
  return [
    ...(components.length > 0 ? [{ type: 'componentSelect', data: { components, selected: false } } as const] : []),
    ...holds.map((hold) => toHoldMessage(hold, false)),
  ]
}

/** A page may stay open for days. Once its sign-in has ended it holds nothing that others want to edit. */
export function freeOfIdle({ db, now, bus, sessionIdle }: BusCall, lessonId: string): void {
  for (const sessionId of Object.keys(findRoom(bus, lessonId)?.state.users ?? {}))
    if (!isSessionOpen(db, sessionId, now - sessionIdle)) freeOf(bus, lessonId, sessionId)
}

function freeOf(bus: Bus, lessonId: string, sessionId: string): void {
  const room = findRoom(bus, lessonId)
  if (!room?.state.users[sessionId]) return
  const data = { [sessionId]: room.state.users[sessionId] }
  room.state = CollabStateHelper.leave(room.state, sessionId)
  for (const who of room.connections.keys())
    if (who.sessionId === sessionId) room.connections.set(who, CollabStateHelper.create())
  bus.publish(lessonAddress(lessonId), { type: LESSON_MESSAGE_TYPE.LESSON_LEAVE, uncompressed: true, data })
}

/** The sessions that have the lesson open and may edit it no more. */
export function findSessionsShutOut({ db, now, bus }: Reader & { bus: Bus }, entry: Entry): string[] {
  const connections = [...(findRoom(bus, entry.objectId)?.connections.keys() ?? [])]
  return connections.flatMap(({ user = null, sessionId = '' }) =>
    mayEditLesson({ db, now, user }, entry) ? [] : [sessionId],
  )
}
