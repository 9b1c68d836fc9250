import { Patience } from '#foundation/richText/joinText.ts'
import { copyCard } from '#lesson/model/cloneCard.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { inFreePlace } from '#lesson/model/messages/bringBack.ts'
import { findRefusal, LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { joinTexts, type TextChange } from '#lesson/model/messages/joinTexts.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { toWireData } from '#lesson/model/messages/toWireData.ts'
import { writtenOn } from '#lesson/model/messages/writtenOn.ts'
import { openCard, storeCard } from '#lesson/model/storedForm.ts'
import type { Bus } from '../../bus/Bus.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { useFiles as nameFiles } from '../drive/core/files.ts'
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
import { readLesson, writeLesson } from './records.ts'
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
  const lessonId = target.objectId
  let entry = target
  const bodies = db.together(() => {
    const stored = readLesson(db, lessonId)
    if (!stored) throw refusal(403, INVALID_LESSON)
    let lesson = stored
    let isNewContent = false
    const page = origin?.signature ?? ''
    const inHand = findInHand(bus, stored, editor.session.id)
    const prepare = (sent: LessonMessage) => {
      const patience = new Patience('school')
      const cleaned = cleanMessage(lesson, sent)
      const shown = editor.user.type === 'STUDENT' ? withLearnersPictures(editor, cleaned, lesson) : cleaned
      return joinTexts(lesson, shown, (change) => joinText(change, patience))
    }
    const take = (sent: LessonMessage, envelope: Record<string, unknown> = {}) => {
      const wired = origin
        ? inFreePlace(lesson, sent)
        : ({ type: sent.type, data: toWireData(sent.data) } as LessonMessage)
      const given = ownForeignActivities(editor, entry, wired)
      // What comes back was stored clean, and a thousand texts would hold up everybody.
      const message = envelope.removedBy === undefined ? prepare(given) : given
      const sender = { page, seen }
      const step = takeStep(editor, entry, lesson, spareWritten(db, lesson, message, { ...sender, inHand }), sender)
      const revision = lesson.revision + 1
      keepRemoved(editor, lesson, step.lesson, { page, revision })
      lesson = { ...step.lesson, revision }
      entry = step.entry ?? entry
      isNewContent ||= !step.entry
      return { ...envelope, ...step.message, data: { ...step.message.data, lessonId }, uncompressed: true, revision }
    }
    const bodies = messages.flatMap((sent) => {
      const restored = origin ? findRemoved(db, lesson, writtenOn(sent), page) : []
      const before = restored.map(({ message, removedBy }) => take(message, { from: origin?.from, removedBy }))
      const body = take(sent, origin)
      noteWritten(editor, lesson, sent, { page, uid: origin?._uid, revision: body.revision })
      return [...before, body]
    })
    if (lesson === stored) return bodies
    checkRoom(editor, target, { before: stored, after: lesson, messages })
    // Once for all messages: each may concern every card.
    const { fileIds, activityIds } = writeLesson(db, stored, lesson)
    if (isNewContent) entry = updateEntry(editor, entry)
    if (fileIds.size > 0) nameFiles(editor, entry, fileIds, { keep: true })
    holdActivities(editor, lessonId, activityIds)
    return bodies
  })

  // Who has lost the right hears that sharing has ended, and nothing else.
  const lostBy = findSessionsShutOut(editor, entry)
  for (const body of bodies) {
    const endsSharing = body.type === 'lessonShareUpdate'
    if (lostBy.length > 0 && !endsSharing) bus.review()
    bus.publish(lessonAddress(lessonId), endsSharing ? { ...body, lostBy } : body)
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

/** Where two have written one text, both stay. */
const joinText = ({ seen, written, present }: TextChange, patience: Patience) =>
  joinParagraphs({ loaded: seen, sent: written, stored: present }, patience)
