import { copyCard } from '#lesson/model/cloneCard.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { inFreePlace } from '#lesson/model/messages/bringBack.ts'
import { findRefusal, LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { joinTexts } from '#lesson/model/messages/joinTexts.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { toWireData } from '#lesson/model/messages/toWireData.ts'
import { writtenOn } from '#lesson/model/messages/writtenOn.ts'
import { openCard, storeCard } from '#lesson/model/storedForm.ts'
import type { Bus } from '../../bus/Bus.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { toWire } from '../drive/core/toWire.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { holdActivities, ownForeignActivities } from '../learningActivities/inLessons.ts'
import { joinParagraphs } from '../saves/joinChanges.ts'
import { readBroughtTheme } from '../themes/themeContent.ts'
import { checkRoom } from './checkRoom.ts'
import { cleanMessage } from './cleanTexts.ts'
import { withLearnersPictures } from './learnersPictures.ts'
import { nameSessions } from './pollSessions.ts'
import { findInHand, findSessionsShutOut, isCardOpenElsewhere, lessonAddress } from './presence.ts'
import { joinProperties, splitProperties } from './properties.ts'
import { readLesson, type StoredLesson, writeLesson } from './records.ts'
import { findAsSeen, findRemoved, keepRemoved, type Sender } from './removed.ts'
import { INVALID_LESSON } from './rights.ts'
import { findUsableTheme } from './storeLesson.ts'
import { ENTRY_PROPERTIES } from './toWire.ts'
import { noteWritten, spareWritten } from './written.ts'

/** Somebody who changes a lesson: the call of a route behind a sign-in is one. */
export interface Editor extends Actor {
  bus: Bus
  session: { id: string }
}

/** What the echo of a page's message has beside type and data. */
export interface Origin {
  _uid: string
  /** The page's own. */
  signature?: string
  [field: string]: unknown
}

/**
 * The one way in which a stored lesson changes: all messages are stored or none, and only then do its open pages hear
 * of them. The caller has asked for the right to edit. A message that can't be applied fails with a refusal. What a page
 * removes or writes on is held against what others have done since the revision that it had `seen`.
 */
export function changeLesson(
  editor: Editor,
  target: Entry,
  messages: LessonMessage[],
  origin?: Origin,
  seen?: number,
): void {
  const { db, bus } = editor
  const { entry, bodies } = db.together(() => {
    const stored = readLesson(db, target.objectId)
    if (!stored) throw refusal(403, INVALID_LESSON)
    const sender = { page: origin?.signature ?? '', seen }
    const inHand = findInHand(bus, stored, editor.session.id)
    const work: Work = { editor, sender, inHand, lesson: stored, entry: target, isNewContent: false }
    const bodies = messages.flatMap((message) =>
      origin ? takeOfPage(work, message, origin) : takeOfServer(work, message),
    )
    if (work.lesson !== stored) {
      checkRoom(editor, target, { before: stored, after: work.lesson, messages })
      store(work, stored)
    }
    return { entry: work.entry, bodies }
  })
  tellPages(editor, entry, bodies)
}

/** A change of a lesson, as far as its messages have been applied. */
interface Work {
  readonly editor: Editor
  readonly sender: Sender
  /** What others have selected. */
  readonly inHand: ReadonlySet<string>
  lesson: StoredLesson
  entry: Entry
  /** Whether more has changed than what the entry says. */
  isNewContent: boolean
}

/** A message as all pages get it. */
interface Body {
  type: string
  revision: number
  [field: string]: unknown
}

/** With what others have removed of that on which the page was writing. */
function takeOfPage(work: Work, sent: LessonMessage, origin: Origin): Body[] {
  const { editor, sender } = work
  const restored = findRemoved(editor.db, work.lesson, writtenOn(sent), sender.page).map(({ message, removedBy }) =>
    // It was stored clean, and a thousand texts would hold up everybody.
    apply(work, ownForeignActivities(editor, work.entry, message), { from: origin.from, removedBy }),
  )
  const body = apply(work, prepare(work, inFreePlace(work.lesson, sent)), origin)
  noteWritten(editor, work.lesson, sent, { page: sender.page, uid: origin._uid, revision: body.revision })
  return [...restored, body]
}

function takeOfServer(work: Work, { type, data }: LessonMessage): Body {
  const message = { type, data: toWireData(data) } as LessonMessage
  const body = apply(work, prepare(work, message))
  noteWritten(work.editor, work.lesson, message, { page: work.sender.page, revision: body.revision })
  return body
}

/** The message as it may be stored, with both texts where two have written one. */
function prepare({ editor, entry, lesson }: Work, sent: LessonMessage): LessonMessage {
  const cleaned = cleanMessage(lesson, ownForeignActivities(editor, entry, sent))
  const shown = editor.user.type === 'STUDENT' ? withLearnersPictures(editor, cleaned, lesson) : cleaned
  return joinTexts(lesson, shown, ({ seen, written, present }) =>
    joinParagraphs({ loaded: seen, sent: written, stored: present }),
  )
}

/** Takes the work on by one revision. */
function apply(work: Work, message: LessonMessage, envelope: Partial<Origin> = {}): Body {
  const { editor, sender, inHand, lesson, entry } = work
  const spared = spareWritten(editor.db, lesson, message, { ...sender, inHand })
  const step = takeStep(editor, entry, lesson, spared, sender)
  const revision = lesson.revision + 1
  keepRemoved(editor, lesson, step.lesson, { page: sender.page, revision })
  work.lesson = { ...step.lesson, revision }
  work.entry = step.entry ?? entry
  work.isNewContent ||= !step.entry
  const data = { ...step.message.data, lessonId: lesson.id }
  return { ...envelope, ...step.message, data, uncompressed: true, revision }
}

/** Once for all messages: each may concern every card. */
function store(work: Work, before: StoredLesson): void {
  const { editor, lesson } = work
  const { fileIds, activityIds } = writeLesson(editor.db, before, lesson)
  if (work.isNewContent) work.entry = updateEntry(editor, work.entry)
  if (fileIds.size > 0) nameFiles(editor, work.entry, fileIds, { keep: true })
  holdActivities(editor, lesson.id, activityIds)
}

/** Who has lost the right hears that sharing has ended, and nothing else. */
function tellPages(editor: Editor, entry: Entry, bodies: readonly Body[]): void {
  const { bus } = editor
  const lostBy = findSessionsShutOut(editor, entry)
  for (const body of bodies) {
    const endsSharing = body.type === 'lessonShareUpdate'
    if (lostBy.length > 0 && !endsSharing) bus.review()
    bus.publish(lessonAddress(entry.objectId), endsSharing ? { ...body, lostBy } : body)
  }
  if (lostBy.length > 0) bus.review()
}

interface Step {
  /** As pages get it. */
  message: LessonMessage
  lesson: Lesson
  /** Where the message has changed it. */
  entry?: Entry
}

function takeStep(editor: Editor, entry: Entry, lesson: Lesson, message: LessonMessage, sender: Sender): Step {
  const key = message.type === 'cardClone' ? undefined : findRefusal(lesson, message)
  if (key) throw refusal(409, key)
  const applied = (message: LessonMessage) => ({ message, lesson: applyLessonMessage(lesson, message) })
  const { type, data } = message

  switch (type) {
    case 'lessonShareUpdate': {
      const { openCollaboration } = data
      const isAllowed = rightsOf(editor, entry).share && !(openCollaboration && entry.protected)
      if (!isAllowed) throw refusal(403, LESSON_REFUSAL.SHARING_DENIED)
      return { message, lesson, entry: updateEntry(editor, entry, { openCollaboration }) }
    }
    case 'lessonMetaUpdate': {
      const { own, ...changes } = splitProperties(joinProperties(toWire(editor, entry), data))
      const changed = updateEntry(editor, entry, changes)
      const wire: Record<string, unknown> = toWire(editor, changed)
      const kept = ENTRY_PROPERTIES.filter((field) => field in data.properties).map((field) => [
        field,
        wire[field] ?? null,
      ])
      const properties = { ...own, ...Object.fromEntries(kept) }
      return {
        ...applied({ type, data: { properties: own } }),
        message: { type, data: { properties } },
        entry: changed,
      }
    }
    case 'lessonThemeUpdate': {
      if (!data.themeId) return applied(message)
      const theme = findUsableTheme(editor, data.themeId) ?? readBroughtTheme(data.theme, data.themeId)
      if (!theme) throw refusal(403, LESSON_REFUSAL.NOT_SAVED)
      const step = applied({ type, data: { ...data, theme } })
      return { ...step, lesson: { ...step.lesson, theme } }
    }
    case 'cardClone': {
      // The page may have written on its copy already.
      const original = findAsSeen(editor.db, lesson, data.id, sender)
      if (!original) throw refusal(409, LESSON_REFUSAL.CARD_NOT_FOUND)
      return applied({ type, data, clonedCard: storeCard(copyCard(original, data.cloneId)) })
    }
    case 'cardCreate': {
      // It travels in its stored form, which names its parts otherwise.
      const [opened] = nameSessions(editor.db, [openCard(data.card)])
      const card = { ...data.card, ...(opened!.askedIn !== undefined && { askedIn: opened!.askedIn }) }
      return { ...applied(message), message: { ...message, data: { ...data, card } } }
    }
    case 'cardRemove': {
      const card = findCardById(lesson, data.id)
      if (card && isCardOpenElsewhere(editor.bus, lesson.id, card, editor.session.id))
        throw refusal(409, LESSON_REFUSAL.CARD_IN_USE)
      return applied(message)
    }
    default:
      return applied(message)
  }
}
