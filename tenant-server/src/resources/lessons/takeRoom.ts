import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component, NewComponent } from '#lesson/model/Component.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'
import { refusal } from '../../http/refusal.ts'
import { MOST_ON_CARD, workOfText } from '../../richText/workOfTexts.ts'
import type { Store } from '../../store/Store.ts'
import { countGroup } from '../assignments/records.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { countAdded } from './given.ts'
import { ownFields } from './records.ts'
import { MOST_CARDS, MOST_COMPONENTS } from './shapes.ts'

/** Bytes of a lesson that several students write. One of them may draw for a whole lesson: a second of ink has 7000. */
export const LONGEST_OF_GROUP = 15_000_000

/** Of the whole room, what one member may fill. */
const MOST_OF_ONE = 1 / 2
/** What is kept for the members, in equal parts: however full a card is, each has room for some paragraphs. */
const KEPT = 1 / 4
/** As a part of the room, and beside it: an eraser's strokes are ink, too, and whoever has no room left can still erase. */
export const FOR_ERASING = 1 / 4

/** What a card has room for. */
const ROOMS: { most: number; measure: (component: Component) => number }[] = [
  { most: MOST_COMPONENTS / (1 + FOR_ERASING), measure: () => 1 },
  { most: MOST_ON_CARD, measure: workOfText },
]

/** Notes what a member of a group brings to their lesson, and refuses what would leave the others no room. */
export function takeRoom(
  { db, user }: Actor,
  entry: Entry,
  { before, after, messages }: { before: Lesson; after: Lesson; messages: readonly LessonMessage[] },
): void {
  const members = countGroup(db, entry.rootId)
  if (members < 2) return
  const check = (most: number, used: number, countBefore: () => number, countOwn: (ofErasers?: boolean) => number) => {
    if (used <= most * MOST_OF_ONE || used <= countBefore()) return
    const own = countOwn()
    const isFair = own <= most * MOST_OF_ONE && used <= most * (1 - KEPT)
    if (isFair || own <= (most * KEPT) / members) return
    const isErased = messages.every(isErasing) && countOwn(true) <= (most * FOR_ERASING) / members
    if (!isErased) throw refusal(409, LESSON_REFUSAL.NO_ROOM)
  }

  const growth = noteWriter(db, user.id, before, after)
  const bytes = countAdded(db, entry)
  const countOwnBytes = (ofErasers = false) => {
    const ids = getAllCards(after).flatMap(({ id, components }) =>
      ofErasers ? components.filter(isEraser).map((one) => one.id) : [id, ...components.map((one) => one.id)],
    )
    return sum([...readOwn(db, after.id, user.id, ids).values()], (own) => own.bytes)
  }
  check(LONGEST_OF_GROUP, bytes + growth, () => bytes, countOwnBytes)

  const [twins, cards] = [new Map(getAllCards(before).map((card) => [card.id, card])), getAllCards(after)]
  const countOwnCards = () => {
    const ids = cards.map(({ id }) => id)
    return sum([...readOwn(db, after.id, user.id, ids).values()], ({ part }) => part)
  }
  check(MOST_CARDS, cards.length, () => twins.size, countOwnCards)

  for (const { id, components } of cards) {
    const old = twins.get(id)?.components ?? []
    if (components === old) continue
    for (const { most, measure } of ROOMS) {
      const countOwn = (ofErasers = false) => {
        const counted = ofErasers ? components.filter(isEraser) : components
        const ids = counted.map((one) => one.id)
        const own = readOwn(db, after.id, user.id, ids)
        return sum(counted, (one) => measure(one) * (own.get(one.id)?.part ?? 0))
      }
      check(most, sum(components, measure), () => sum(old, measure), countOwn)
    }
  }
}

/** Whether a message adds nothing but strokes of the eraser. */
export function isErasing({ type, data }: LessonMessage): boolean {
  if (type === 'componentCreate') return isEraser(data.component)
  return type === 'cardAddAnnotations' && data.components.every(isEraser)
}

/** It has no colour. */
export function isEraser({ type, blob }: NewComponent): boolean {
  const groups: unknown = blob?.__groups
  const isInk = getStoredType(type) === getStoredType(COMPONENT_TYPE.SCRIBBLE) && Array.isArray(groups)
  return isInk && groups.length > 0 && groups.every((group) => !Object(group).fill)
}

/** Keeps in mind by whom the lesson has grown. Answers with the bytes. */
function noteWriter(db: Store, userId: string, before: Lesson, after: Lesson): number {
  const lessonId = after.id
  const add = (pieceId: string, writer: string, bytes: number) =>
    db.run(
      `INSERT INTO lesson_writer VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes`,
      ...[lessonId, pieceId, writer, bytes],
    )
  const [old, present] = [listPieces(before, after), listPieces(after, before)]
  let growth = 0
  for (const id of new Set([...old.keys(), ...present.keys()])) {
    const [had, has] = [old.get(id), present.get(id)]
    const [was, is] = had === has ? [0, 0] : [countLength(had), countLength(has)]
    if (was === is) continue
    growth += is - was
    const sql = 'SELECT total(bytes) AS bytes FROM lesson_writer WHERE lesson_id = ? AND piece_id = ?'
    const { bytes: noted } = db.one<{ bytes: number }>(sql, lessonId, id)!
    if (was - noted >= 1) add(id, '', was - noted)
    // What comes back is still its first writers'.
    const known = Math.max(was, noted)
    if (is > known) add(id, userId, is - known)
    else if (has) {
      const shrink = 'UPDATE lesson_writer SET bytes = bytes * ? WHERE lesson_id = ? AND piece_id = ?'
      db.run(shrink, is / known, lessonId, id)
    }
  }
  return growth
}

/** The components, and what the cards have beside them, of those cards that the other lesson hasn't as they are. */
function listPieces(lesson: Lesson, other: Lesson): Map<string, object> {
  const same = new Set<Card>(getAllCards(other))
  const cards = getAllCards(lesson).filter((card) => !same.has(card))
  return new Map<string, object>(
    cards.flatMap((card) => [[card.id, ownFields(card)], ...card.components.map((one) => [one.id, one] as const)]),
  )
}

/** What a member has brought to each of these: its bytes, and which part of the whole they are. */
function readOwn(db: Store, lessonId: string, userId: string, ids: readonly string[]) {
  const sql = `SELECT piece_id AS id, total(bytes) FILTER (WHERE writer = ?) AS bytes, total(bytes) AS whole
    FROM lesson_writer WHERE lesson_id = ? AND piece_id IN (SELECT value FROM json_each(?)) GROUP BY piece_id`
  const rows = db.all<{ id: string; bytes: number; whole: number }>(sql, userId, lessonId, JSON.stringify(ids))
  return new Map(rows.map(({ id, bytes, whole }) => [id, { bytes, part: whole > 0 ? bytes / whole : 0 }]))
}

const countLength = (piece: object | undefined): number => (piece ? Buffer.byteLength(JSON.stringify(piece)) : 0)

const sum = <Item>(items: readonly Item[], measure: (item: Item) => number): number =>
  items.reduce((total, one) => total + measure(one), 0)
