import { z } from 'zod'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { NewCard, NewLesson } from '#lesson/model/Lesson.ts'
import { storeComponent } from '#lesson/model/storedForm.ts'
import { packText } from '../../codec/packText.ts'
import { unpackRecord } from '../../codec/unpackText.ts'
import { id } from '../../http/fields.ts'
import { readFields } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { giveCardQuestions, takeCardQuestions } from '../assessments/cardQuestions.ts'
import { denied, isProtectedFrom } from '../assessments/rights.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { findPostedPollCard } from '../feed/postedPolls.ts'
import { isLeftToSessions } from '../sessions/deletedLessons.ts'
import { findShownCard } from '../sessions/shownToLearners.ts'
import { changeLesson } from './changeLesson.ts'
import { richTextsOf } from './cleanTexts.ts'
import { findCardIdOfComponent, findLessonIdOfCard, readLesson } from './records.ts'
import { findLessonEntry, INVALID_LESSON, mayEditLesson, mayReadLesson, requireLesson } from './rights.ts'
import { appendCopy, saveCard, saveLesson, toPropertiesMessage } from './saveLesson.ts'
import { SAVED_CARD, SAVED_LESSON, SAVED_PROPERTIES } from './shapes.ts'
import { storeLesson } from './storeLesson.ts'
import { cardToWire, lessonToWire, withoutNotes } from './toWire.ts'

const MEGABYTE = 1024 * 1024
/** Pages send whole only the new lessons of students, which are empty. Storing much at once keeps others waiting. */
const STUDENT_LIMIT = 128 * 1024

/** Reading needs no sign-in of its own: the drive's grants also know the guests of a class. */
export const lessons = resource({
  'POST /lesson/findById': {
    access: 'public',
    body: { id },
    answer: (call) => {
      const { db, body } = call
      // While a class still sees a deleted lesson, it is gone to all but its presenter.
      const entries = [
        findLessonEntry(db, body.id, { evenDeleted: true }),
        ...selectEntries(db, "entry.object_id = ? AND entry.object_type = 'LESSON' AND entry.deleted = 1", body.id),
      ]
      const entry = entries.find((one) => one && mayReadLesson(call, { ...one, deleted: false }))
      if (!entry) throw refusal(403, INVALID_LESSON)
      if (entry.deleted) return { id: entry.objectId, name: entry.name, deleted: true, cards: [] }
      return { ...lessonToWire(call, entry), ...(isLeftToSessions(call, entry) && { isLastShowing: true }) }
    },
  },
  'POST /lesson/saveLesson': {
    access: 'LESSON_ACCESS',
    limit: 32 * MEGABYTE,
    studentLimit: STUDENT_LIMIT,
    body: SAVED_LESSON,
    answer: (call) => {
      const { id: lessonId, driveDirectory: folder, temporary } = call.body
      const sent = call.body as NewLesson
      const saved = cleanAhead(richTextsOf(sent.cards), () => {
        if (findLessonEntry(call.db, lessonId, { evenDeleted: true })) {
          saveLesson(call, requireLesson(call, lessonId, 'edit'), sent)
          return lessonToWire(call, requireLesson(call, lessonId, 'read'))
        }
        const folderId = typeof folder === 'object' ? folder.id : folder
        return lessonToWire(call, storeLesson(call, sent, temporary ? { outside: 'own' } : { folderId }))
      })
      // Others have their turn before a long answer is kept: a repeated request would find the lesson by its id.
      return saved instanceof Promise ? saved.finally(letOthersPass) : saved
    },
  },
  'POST /lesson/saveLessonProperties': {
    access: 'LESSON_ACCESS',
    body: SAVED_PROPERTIES,
    answer: (call) => {
      changeLesson(call, requireLesson(call, call.body.id, 'edit'), [toPropertiesMessage(call.body)])
      const { cards: _, ...properties } = lessonToWire(call, requireLesson(call, call.body.id, 'read'))
      return properties
    },
  },
  'POST /lesson/joinLesson': {
    access: 'signed-in',
    body: { lessonId: id },
    answer: (call) => !!requireLesson(call, call.body.lessonId, 'edit'),
  },
  'POST /card/findById': {
    access: 'public',
    body: { id },
    answer: (call) => {
      const { id: cardId } = call.body
      return cardToWire(findShownCard(call, cardId) ?? findPostedPollCard(call, cardId) ?? readCard(call, cardId), true)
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
    answer: (call) => {
      const { lessonId, card, compressedCardData: pieces } = call.body
      const entry = requireLesson(call, lessonId, 'edit')
      const sent = readFields(SAVED_CARD, pieces ? unpack(pieces) : card) as NewCard
      const saved = cardToWire(saveCard(call, entry, sent), true)
      return pieces ? packText(JSON.stringify(saved)) : saved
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
      const mayCopy = rightsOf(call, source).copy || mayEditLesson(call, source)
      if (!mayCopy || isProtectedFrom(call, source)) throw denied()
      const target = requireLesson(call, body.lessonId, 'edit')
      // Before anything is changed, for the lesson's open pages hear of each change at once.
      const questions = body.copyAssessment ? takeCardQuestions(call, original.id, target) : undefined
      const copy = appendCopy(call, target, original)
      if (questions) db.together(() => giveCardQuestions(call, target, copy.id, questions))
      return cardToWire(readCard(call, copy.id), true)
    },
  },
})

/** The card as this reader may know it. */
function readCard(reader: Reader, cardId: string) {
  const entry = requireLesson(reader, findLessonIdOfCard(reader.db, cardId), 'read')
  const card = findCardById(readLesson(reader.db, entry.objectId), cardId)!
  return rightsOf(reader, entry).answers ? card : withoutNotes(card)
}

function unpack(pieces: string[]): unknown {
  try {
    return unpackRecord(pieces)
  } catch {
    throw refusal(400, 'error.invalid.request').at('compressedCardData')
  }
}
