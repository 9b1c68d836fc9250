import { withMembers } from '#lesson/commands/groupComponents.ts'
import { type CollabState, CollabStateHelper } from '#lesson/editing/CollabStateHelper.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { LESSON_MESSAGE_TYPE } from '#lesson/model/messages/LessonMessage.ts'
import { isSessionOpen } from '../../auth/sessions.ts'
import type { Bus } from '../../bus/Bus.ts'
import type { BusCall, Participant } from '../../bus/channels.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { readLesson } from './records.ts'
import { mayEditLesson } from './rights.ts'

/** Who has a lesson open. It lives in memory only: after a restart every page tells again where it is. */
export interface Room {
  state: CollabState
  connections: Set<Participant>
}

const rooms = new WeakMap<Bus, Map<string, Room>>()

export const lessonAddress = (lessonId: string) => `lesson.${lessonId}`

export function findRoom(bus: Bus, lessonId: string): Room | undefined {
  return rooms.get(bus)?.get(lessonId)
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
 * How many components somebody has selected, on all devices and in all lessons: they are kept in memory, and looked through
 * whenever somebody leaves.
 */
export function countSelected(bus: Bus, userId: string): number {
  let count = 0
  for (const { state } of rooms.get(bus)?.values() ?? []) {
    const isOwn = (sessionId: string) => state.users[sessionId]?.globalId === userId
    if (!Object.keys(state.users).some(isOwn)) continue
    count += Object.values(state.components).filter(({ selectedBy }) => isOwn(selectedBy)).length
  }
  return count
}

/** The others hear of a session with its first connection. */
export function enterRoom(call: BusCall, lessonId: string): void {
  const { bus, who } = call
  const { sessionId = '', user } = who
  const room = findRoom(bus, lessonId) ?? { state: CollabStateHelper.create(), connections: new Set() }
  rooms.set(bus, (rooms.get(bus) ?? new Map()).set(lessonId, room))
  room.connections.add(who)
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

/** With a session's last connection all that it held is free. */
export function leaveRoom({ db, now, bus, who, answer }: BusCall, lessonId: string): void {
  const room = findRoom(bus, lessonId)
  if (!room?.connections.delete(who)) return
  const { sessionId = '', user = null } = who
  const type = LESSON_MESSAGE_TYPE.LESSON_LEAVE
  if (!mayEditLesson({ db, now, user }, lessonId)) {
    answer(lessonAddress(lessonId), { type, isError: true, errorMsg: LESSON_REFUSAL.ACCESS_DENIED })
  }
  if (room.connections.size === 0) rooms.get(bus)?.delete(lessonId)
  if (![...room.connections].some((other) => other.sessionId === sessionId)) freeOf(bus, lessonId, sessionId)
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
  bus.publish(lessonAddress(lessonId), { type: LESSON_MESSAGE_TYPE.LESSON_LEAVE, uncompressed: true, data })
}

/** The sessions that have the lesson open and may edit it no more. */
export function findSessionsShutOut({ db, now, bus }: Reader & { bus: Bus }, entry: Entry): string[] {
  const connections = [...(findRoom(bus, entry.objectId)?.connections ?? [])]
  return connections.flatMap(({ user = null, sessionId = '' }) =>
    mayEditLesson({ db, now, user }, entry) ? [] : [sessionId],
  )
}
