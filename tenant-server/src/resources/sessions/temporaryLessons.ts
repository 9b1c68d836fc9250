import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Component } from '#lesson/model/Component.ts'
import { isPollCard } from '#lesson/model/cardKinds.ts'
import { STANDARD_CARD_SIZE } from '#lesson/model/cardSizes.ts'
import type { Lesson, NewLesson } from '#lesson/model/Lesson.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { hashSecret } from '../../auth/secrets.ts'
import { findUser } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { nameOfWork } from '../classes/nameOfWork.ts'
import { teachesClass } from '../classes/rights.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { realEntry } from '../drive/core/findEntry.ts'
import { moveEntry } from '../drive/core/moveEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { requireRight, rightsOf } from '../drive/core/rightsOf.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { announceDelivery } from '../feed/announceDelivery.ts'
import { mayAttach } from '../feed/rights.ts'
import { adoptActivities } from '../learningActivities/inLessons.ts'
import { lessonAddress } from '../lessons/presence.ts'
import { readLesson, writeLesson } from '../lessons/records.ts'
import { isOwnTemporary, mayEditLesson, requireLesson } from '../lessons/rights.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { findCopyOf } from './presentedCopies.ts'
import type { SessionCall, SessionRow } from './records.ts'

/** A page may be about to open one that is younger. */
const FRESH_TIME = 60_000
/** What is older has been looked at by the ends of earlier sessions, and kept for its polls. */
const LOOK_BACK = 90 * 24 * 60 * 60_000

/**
 * The id of the lesson on which an item of the drive is presented: a lesson in the teacher's own drive itself, and a
 * colleague's or a team's on a copy, to which the `session` comes back until the lesson is edited.
 */
export function prepareLesson(actor: Actor & SessionCall, itemId: string, session: SessionRow | undefined): string {
  const { db } = actor
  const item = realEntry(db, requireRight(actor, itemId, 'read'))
  if (/^LEARNING_?ACTIVITY$/.test(item.objectType))
    return storeLesson(actor, onOneCard(item), { outside: 'own' }).objectId
  if (item.objectType !== 'LESSON') throw refusal(403, MESSAGE_KEYS.accessDenied)
  // What is protected in a shared folder only its author edits, for whom a copy of it couldn't be kept.
  const isOwn = item.place === 'shared_category' ? item.protected : item.ownerId === actor.user.id
  const isWrittenOn = isOwn && mayEditLesson(actor, item)
  if (isWrittenOn || !rightsOf(actor, item).copy) return item.objectId
  const known = session && findCopyOf(actor, session, item)
  if (known) return known
  return db.together(() => {
    const { objectId } = copyEntry(actor, item, { outside: 'own' })
    const contentAtFirst = hashContent(readLesson(db, objectId)!)
    markLesson(db, objectId, { temporary: true, sourceLessonId: item.objectId, contentAtFirst })
    return objectId
  })
}

/** Files a temporary lesson in the teacher's drive. */
export function keepLesson(actor: Actor & SessionCall, lessonId: string, name: string | undefined): void {
  const entry = requireTemporary(actor, lessonId)
  if (entry.protected) throw refusal(403, MESSAGE_KEYS.accessDenied)
  file(actor, entry, name)
}

/** The teacher doesn't want what was added to a temporary lesson. It goes once no page shows it any more. */
export function discardLesson(actor: Actor, lessonId: string): void {
  markLesson(actor.db, requireTemporary(actor, lessonId).objectId, { discarded: true })
}

/**
 * Clears up after a session. What the teacher has written on and not given up is filed in the drive; the rest goes,
 * unless a page still shows it or polls were asked on it.
 */
export function dropTemporaryLessons({ db, now, bus }: SessionCall, { teacherId, tempLessonId }: SessionRow): void {
  const actor = { db, now, bus, newId: generateHouseId, user: findUser(db, teacherId)! }
  const outside = selectEntries(
    db,
    `entry.owner_id = ? AND entry.place IS NULL AND entry.object_type = 'LESSON' AND entry.created_at > ?`,
    teacherId,
    now - LOOK_BACK,
  )
  for (const entry of outside) {
    const { objectId, createdAt } = entry
    const isInUse = bus.isHeard(lessonAddress(objectId)) || (objectId !== tempLessonId && createdAt > now - FRESH_TIME)
    if (isInUse || !isOwnTemporary(actor, entry)) continue
    const lesson = readLesson(db, objectId)!
    if (!lesson.discarded && !entry.protected && wasWrittenOn(db, lesson)) file(actor, entry)
    else if (!db.one('SELECT 1 FROM poll WHERE lesson_id = ?', objectId)) removeEntry(actor, entry, { trusted: true })
  }
}

function onOneCard({ name, objectId: learningActivityId }: Entry): NewLesson {
  const styles = { left: 0, top: 0, ...STANDARD_CARD_SIZE }
  const components = [{ type: COMPONENT_TYPE.LEARNINGACTIVITY, styles, blob: { learningActivityId } }]
  return { name, temporary: true, cards: [{ type: CARD_TYPE.TEACHER, visible: true, components }] }
}

/**
 * Merely presenting a lesson also changes it: sizes are measured, things moved about, and polls asked, which their class
 * keeps. To the answers of a poll without a class only the lesson leads.
 */
export function wasWrittenOn(db: Store, lesson: Lesson): boolean {
  const { id, revision, sourceLessonId } = lesson
  if (!revision) return false
  if (db.one('SELECT 1 FROM poll WHERE lesson_id = ? AND class_id IS NULL', id)) return true
  const source = readLesson(db, sourceLessonId ?? '')
  // A copy from before an update doesn't know how it began.
  const { contentAtFirst = source && hashContent(source) } = lesson
  if (contentAtFirst) return hashContent(lesson) !== contentAtFirst
  const cards = listWritten(lesson)
  // A whiteboard begins with an empty card after its segment, and an activity stands alone on it.
  return cards.length > 2 || cards.flat().some(({ type }) => type !== COMPONENT_TYPE.LEARNINGACTIVITY)
}

/** What stands on each card. A poll's card counts once its teacher has done something with the answers. */
function listWritten({ cards }: Lesson): Component[][] {
  return cards.flatMap((card) => {
    const own = card.components.filter(({ type }) => type !== COMPONENT_TYPE.POLL)
    return own.length === 0 && isPollCard(card) ? [] : [own]
  })
}

const hashContent = (lesson: Lesson) =>
  hashSecret(JSON.stringify(listWritten(lesson).map((card) => card.map(({ type, blob }) => [type, blob.content]))))

function requireTemporary(actor: Actor, lessonId: string): Entry {
  const entry = requireLesson(actor, lessonId, 'edit')
  if (!isOwnTemporary(actor, entry)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return entry
}

/**
 * A copy is named after its class, too: the teacher may have presented the same lesson to several. It is announced there, as
 * the original lacks what was written.
 */
function file(actor: Actor & SessionCall, entry: Entry, name?: string): void {
  const { db } = actor
  db.together(() => {
    const filed = adoptActivities(actor, moveEntry(actor, entry))
    const lesson = readLesson(db, entry.objectId)!
    const { temporary, sourceLessonId, presentedTo = null, contentAtFirst, discarded, ...kept } = lesson
    const ofClass = sourceLessonId ? nameOfWork(db, entry.name, presentedTo) : undefined
    const named = updateEntry(actor, filed, { name: name ?? ofClass })
    writeLesson(db, lesson, kept)
    // Its class may have gone meanwhile.
    if (!sourceLessonId || !teachesClass(db, actor.user.id, presentedTo)) return
    const delivered = { id: named.objectId, title: named.name, isShareable: mayAttach(actor, named) }
    announceDelivery(actor, { ...delivered, type: 'LESSON', classId: presentedTo })
  })
}

/** What a temporary lesson has to know until it is filed. */
export function markLesson(db: Store, lessonId: string, marks: Partial<Lesson>): void {
  const lesson = readLesson(db, lessonId)!
  writeLesson(db, lesson, { ...lesson, ...marks })
}
