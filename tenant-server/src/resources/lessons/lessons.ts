/*
 * Serves lessons and single cards to pages: opening, saving whole or in parts, and copying a card
 * to another lesson. Routes find the entry and check the right with requireLesson or mayReadLesson
 * before they touch content. The two that save rich text clean it first, which takes time, and
 * return a function that stores the result, so rights and existence are looked up again in there.
 * Where a route has a show, it reads what was stored afresh from the id that answer gave.
 */
import { z } from 'zod'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { NewCard, NewLesson } from '#lesson/model/Lesson.ts'
import { storeCard, storeComponent } from '#lesson/model/storedForm.ts'
import { packAside, unpackAside } from '../../codec/aside.ts'
import { id, line } from '../../http/fields.ts'
import { readFields } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'
import { giveCardQuestions, takeCardQuestions } from '../assessments/cardQuestions.ts'
import { denied, isProtectedFrom } from '../assessments/rights.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { findPostedPollCard } from '../feed/postedPolls.ts'
import { isLeftToSessions } from '../sessions/deletedLessons.ts'
import { findShownCard } from '../sessions/shownToLearners.ts'
import { wasWrittenOn } from '../sessions/temporaryLessons.ts'
import { changeLesson } from './changeLesson.ts'
import { richTextsOf } from './cleanTexts.ts'
import { findCardIdOfComponent, findLessonIdOfCard, readLesson } from './records.ts'
import { findLessonEntry, INVALID_LESSON, isOwnTemporary, mayReadLesson, requireLesson } from './rights.ts'
import { appendCopy, saveCard, saveLesson, toPropertiesMessage } from './saveLesson.ts'
import { SAVED_CARD, SAVED_LESSON, SAVED_PROPERTIES } from './shapes.ts'
import { readCardsAhead, storeLesson } from './storeLesson.ts'
import { cardToSend, describeLesson, lessonToSend, withoutNotes } from './toWire.ts'
import { selectWritten } from './written.ts'

const MEGABYTE = 1024 * 1024
/** Pages send whole only the new lessons of students, which are empty. Storing much at once keeps others waiting. */
const STUDENT_LIMIT = 128 * 1024

/** Reading needs no sign-in of its own: the drive's grants also know the guests of a class. */
export const lessons = resource({
  'POST /lesson/findById': {
    access: 'public',
    mayNeedSignIn: true,
    // Those who present it get it as it stands on their board, and a page that edits it hears which of its changes it has.
    body: { id, board: line.optional(), page: z.object({ signature: line, seen: z.number() }).optional() },
    answer: (call) => {
      const { db, body } = call
      // While a class still sees a deleted lesson, it is gone to all but its presenter.
      const entries = [
        findLessonEntry(db, body.id, { evenDeleted: true }),
        ...selectEntries(db, "entry.object_id = ? AND entry.object_type = 'LESSON' AND entry.deleted = 1", body.id),
      ]
      // The right is judged as if the entry weren't deleted, so that those who could read the
      // lesson learn that it is gone while others get the refusal. The entry from findLessonEntry
      // comes first and wins over the deleted ones.
      const entry = entries.find((one) => one && mayReadLesson(call, { ...one, deleted: false }))
      if (!entry) throw refusal(403, INVALID_LESSON)
      // Ends here so that no content of a deleted lesson goes out, just its name.
      if (entry.deleted) return { id: entry.objectId, name: entry.name, deleted: true, cards: [] }
      return {
        ...lessonToSend(call, entry, body.board),
        ...(body.page && { taken: selectWritten(db, body.id, body.page) }),
        ...(isLeftToSessions(call, entry) && { isLastShowing: true }),
        ...(isOwnTemporary(call, entry) && { isWrittenOn: wasWrittenOn(db, readLesson(db, entry.objectId)!) }),
      }
    },
  },
  'POST /lesson/saveLesson': {
    access: 'LESSON_ACCESS',
    limit: 32 * MEGABYTE,
    studentLimit: STUDENT_LIMIT,
    body: SAVED_LESSON,
    answer: async (call) => {
      const { id: lessonId, driveDirectory: folder, temporary } = call.body
      const sent = call.body as NewLesson
      // Cleans the texts before anything is stored, as this may take long and others get their
      // turn meanwhile. The result is a function that runs the storing with the cleaned texts at
      // hand.
      const storeCleaned = await cleanAhead(richTextsOf(sent.cards))
      if (sent.cards) await readCardsAhead(sent, storeCleaned)
      const store = () => {
        // Asked in here and not before the cleaning, because the lesson may have been made or
        // deleted in the meantime. An existing one needs the right to edit, and an unknown id
        // makes a new lesson.
        if (findLessonEntry(call.db, lessonId, { evenDeleted: true })) {
          const entry = requireLesson(call, lessonId, 'edit')
          saveLesson(call, entry, sent)
          return entry.objectId
        }
        // The folder comes as an object with an id or as the bare id. A temporary lesson lies
        // outside the folders, so it is ignored there.
        const folderId = typeof folder === 'object' ? folder.id : folder
        return storeLesson(call, sent, temporary ? { outside: 'own' } : { folderId }).objectId
      }
      return () => storeCleaned(store)
    },
    show: (call, lessonId) => lessonToSend(call, requireLesson(call, lessonId, 'read')),
  },
  'POST /lesson/saveLessonProperties': {
    access: 'LESSON_ACCESS',
    body: SAVED_PROPERTIES,
    answer: (call) => {
      changeLesson(call, requireLesson(call, call.body.id, 'edit'), [toPropertiesMessage(call.body)])
      // Looks the lesson up again, as the change has made the first entry outdated. The cards are
      // left out, since the page has saved none.
      const { cards: _, ...properties } = describeLesson(call, requireLesson(call, call.body.id, 'read'))
      return properties
    },
  },
  'POST /lesson/joinLesson': {
    access: 'signed-in',
    body: { lessonId: id },
    // Answers true or fails with the refusal. Joining means working on the lesson, so reading
    // alone isn't enough.
    answer: (call) => !!requireLesson(call, call.body.lessonId, 'edit'),
  },
  'POST /card/findById': {
    access: 'public',
    mayNeedSignIn: true,
    body: { id },
    answer: (call) => {
      const { id: cardId } = call.body
      // Cards shown in a session or posted as a poll come first, as their viewers may have no
      // right to the lesson itself. Last comes readCard, which refuses them.
      return cardToSend(findShownCard(call, cardId) ?? findPostedPollCard(call, cardId) ?? readCard(call, cardId))
    },
  },
  'POST /card/findCardComponent': {
    access: 'public',
    body: { id },
    answer: (call) => {
      const { components } = readCard(call, findCardIdOfComponent(call.db, call.body.id) ?? '')
      return storeComponent(components.find((component) => component.id === call.body.id)!)
    },
  },
  'POST /card/saveOrUpdate': {
    access: 'LESSON_ACCESS',
    limit: 8 * MEGABYTE,
    studentLimit: STUDENT_LIMIT,
    body: { lessonId: id, card: z.unknown().optional(), compressedCardData: z.array(z.string()).optional() },
    answer: async (call) => {
      const { lessonId, card, compressedCardData: pieces } = call.body
      // Turns away those who may not edit before the costly unpacking and cleaning. The check is
      // repeated when storing, as the right may have ended while this waited.
      requireLesson(call, lessonId, 'edit')
      // A few thousand packed characters may hold millions of records.
      const limit = call.user.type === 'STUDENT' ? STUDENT_LIMIT : undefined
      // If both forms are sent, the packed one counts. Its content can be checked only now, since
      // the body's schema sees nothing but strings.
      const sent = readFields(SAVED_CARD, pieces ? await unpack(pieces, limit) : card) as NewCard
      const storeCleaned = await cleanAhead(richTextsOf([sent]))
      return () => storeCleaned(() => saveCard(call, requireLesson(call, lessonId, 'edit'), sent).id)
    },
    show: (call, cardId) => {
      const saved = readCard(call, cardId)
      // Answers in the form in which the card was sent.
      return call.body.compressedCardData ? packAside(JSON.stringify(storeCard(saved))) : cardToSend(saved)
    },
  },
  'POST /card/copyToLesson': {
    access: 'LESSON_ACCESS',
    body: { cardId: id, lessonId: id, copyAssessment: z.boolean().optional() },
    answer: (call) => {
      const { db, body } = call
      const original = readCard(call, body.cardId)
      const source = requireLesson(call, findLessonIdOfCard(db, body.cardId), 'read')
      // The copied card can be changed, whatever protects its lesson.
      if (!rightsOf(call, source).copy || isProtectedFrom(call, source)) throw denied()
      // Copying needs two rights, to copy the source and to edit the target. The source is checked
      // first.
      const target = requireLesson(call, body.lessonId, 'edit')
      // Before anything is changed, for the lesson's open pages hear of each change at once.
      const questions = body.copyAssessment ? takeCardQuestions(call, original.id, target) : undefined
      const copy = appendCopy(call, target, source, original)
      // The questions can be attached only now, because they need the id of the new card.
      if (questions) db.together(() => giveCardQuestions(call, target, copy.id, questions))
      return copy.id
    },
    show: (call, cardId) => cardToSend(readCard(call, cardId)),
  },
})

/** The card as this reader may know it. */
function readCard(reader: Reader, cardId: string) {
  // The right hangs on the lesson, so the card's lesson is found first. A card that belongs to
  // none is refused in the same way as a foreign one.
  const entry = requireLesson(reader, findLessonIdOfCard(reader.db, cardId), 'read')
  const card = findCardById(readLesson(reader.db, entry.objectId), cardId)!
  // Notes are for those who may see the answers. Other readers get the card without them.
  return rightsOf(reader, entry).answers ? card : withoutNotes(card)
}

async function unpack(pieces: string[], limit?: number): Promise<unknown> {
  try {
    // The await is needed: without it a failure would pass by the catch and not become a refusal
    // that names the field. Broken data and data beyond the limit get the same answer.
    return await unpackAside(pieces, limit)
  } catch {
    throw refusal(400, 'error.invalid.request').at('compressedCardData')
  }
}
