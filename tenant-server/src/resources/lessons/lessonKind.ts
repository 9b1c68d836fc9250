import type { NewCard } from '#lesson/model/Lesson.ts'
import { storeCard } from '#lesson/model/storedForm.ts'
import { copyLessonAssessment } from '../assessments/copyAssessment.ts'
import { countLessonQuestions } from '../assessments/records.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import type { Kind } from '../drive/core/Kind.ts'
import {
  copyHeldActivities,
  findHeldByLesson,
  listHeldActivities,
  releaseActivities,
} from '../learningActivities/inLessons.ts'
import { leaveToSessions } from '../sessions/deletedLessons.ts'
import { noteGiven } from './given.ts'
import { deleteLesson, readCoverCard, readLesson } from './records.ts'
import { withSmallPictures } from './smallPictures.ts'
import { copyLesson, storeLessonContent } from './storeLesson.ts'
import { cardsForStudents } from './toWire.ts'

/** Bytes of a card that a list draws as small as a stamp: a hundred strokes. A board full of handwriting has more. */
const LONGEST_COVER = 250_000

const withoutNotes = (card?: NewCard): NewCard | undefined => card && { ...card, notes: undefined }

export const lessonKind: Kind = {
  describe({ db }, { objectId }, { answers }) {
    const { cards = [], ...own } = readLesson(db, objectId) ?? {}
    const coverCard = withoutNotes(readCoverCard(db, objectId))
    return { ...own, coverCard, cards: (answers ? cards : cardsForStudents(cards)).map((card) => storeCard(card)) }
  },
  summarize(reader, { objectId, hasAssessment, authorId }, covers) {
    const { db } = reader
    // What is read takes the room, however little of it is shown: others wait for that.
    const read = covers ? covers.take(() => readCoverCard(db, objectId, LONGEST_COVER)) : readCoverCard(db, objectId)
    const card = withoutNotes(read)
    return {
      coverCard: covers && card ? withSmallPictures(reader, card, authorId) : card,
      activityCount: hasAssessment ? countLessonQuestions(db, objectId) : undefined,
    }
  },
  *copy(actor, original, copy, { answers }, made) {
    // There may be hundreds. Those that others add or change meanwhile come along below.
    for (const activity of listHeldActivities(actor.db, original)) {
      copyHeldActivities(actor, [activity], copy, made)
      yield
    }
    const activityIds = copyHeldActivities(actor, listHeldActivities(actor.db, original), copy, made)
    const cardIds = copyLesson(actor.db, original.objectId, copy.objectId, { withAnswers: answers, activityIds })
    noteGiven(actor, original, copy)
    copyLessonAssessment(actor, [original, copy], cardIds, answers)
  },
  isGoing: leaveToSessions,
  remove(actor, { objectId }) {
    const { db } = actor
    if (findEntry(db, objectId)) return
    releaseActivities(actor, findHeldByLesson(db, objectId), () => deleteLesson(db, objectId))
  },
  createEmpty: (actor, entry, titles) => storeLessonContent(actor, entry, {}, titles),
}
