/*
 * Decides how much of a product's content goes into an answer. With the right to read, showContent
 * describes the whole entry; otherwise it sends the plain entry with a preview, which is built
 * differently for lessons, assessments, activities and paged documents. Answers to questions
 * depend on a right of their own, and previews never include them. The cuts are made here on the
 * server, so the client doesn't receive what it shouldn't show.
 */
import { randomUUID } from 'node:crypto'
import { isOfKind } from '#drive/services/componentTypes.ts'
import { isSegmentCard } from '#lesson/model/cardKinds.ts'
import { storeCard } from '#lesson/model/storedForm.ts'
import { firstQuestions, previewLength } from '#marketplace/product/previewLength.ts'
import { toStudentQuestion } from '#question-types/rules/toStudentQuestion.ts'
import type { Store } from '../../store/Store.ts'
import { listQuestions } from '../assessments/questionRecords.ts'
import { listSections } from '../assessments/records.ts'
import { pagesToWire } from '../conversions/records.ts'
import { type Entry, isContainer, type Reader } from '../drive/core/Entry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { describeEntry, toWire } from '../drive/core/toWire.ts'
import { kinds } from '../drive/kinds.ts'
import { readContent } from '../learningActivities/records.ts'
import { readLesson } from '../lessons/records.ts'
import { withoutNotes } from '../lessons/toWire.ts'
import { toStoreType } from './products.ts'

/** A frozen entry with as much of its content as the reader gets. */
export function showContent(reader: Reader, entry: Entry) {
  const { db } = reader
  const rights = rightsOf(reader, entry)
  // In the preview the order of the spreads matters: `id` and `url` come last, so that the link to
  // the content is removed whatever the parts before it contain.
  const shown = rights.read
    ? {
        ...describeEntry(reader, entry, rights),
        ...(entry.objectType === 'ASSESSMENT' && { assessmentSections: readSections(db, entry, rights.answers) }),
      }
    : { ...toWire(reader, entry, rights), ...previewOf(reader, entry), id: entry.objectId, url: undefined }
  return { ...shown, objectType: toStoreType(entry.objectType), isPreviewCut: !rights.read }
}

/** The content that leaves the server before a product is bought. `fullLength` counts all its cards, questions or pages. */
export function previewOf(reader: Reader, entry: Entry) {
  const { db } = reader
  const summary = kinds()[entry.objectType]?.summarize?.(reader, entry)
  if (entry.objectType === 'LESSON') return { ...summary, ...firstCards(db, entry) }
  if (entry.objectType === 'ASSESSMENT') {
    const sections = readSections(db, entry, false)
    // Counted before the cut, so that the reader learns how much there is in all. Sections that
    // the cut leaves without questions are dropped afterwards.
    const fullLength = sections.flatMap(({ activities }) => activities).length
    const assessmentSections = firstQuestions(sections).filter(({ activities }) => activities.length > 0)
    return { ...summary, assessmentSections, fullLength }
  }
  if (entry.objectType === 'LEARNINGACTIVITY') return lookOfActivity(db, entry)
  const fullLength = pagesToWire(db, entry)?.convertedPages
  // Without converted pages, or with none, it falls through to the summary alone.
  if (fullLength) return { convertedPages: previewLength(fullLength), fullLength }
  return { ...summary, isCoverOnly: hasOnlyCover(db, entry) }
}

/** Whether nothing but the author's cover can show it without giving it away. */
export function hasOnlyCover(db: Store, entry: Entry): boolean {
  // Containers, lessons, assessments and activities can be shown in some form of their own.
  // Anything else needs converted pages, so a file without them has only its cover.
  const isDrawn = isContainer(entry) || isOfKind(entry.objectType, 'LESSON', 'ASSESSMENT', 'LEARNING_ACTIVITY')
  return !isDrawn && !pagesToWire(db, entry)?.convertedPages
}

/** Its game and its background, and nothing of what is played with. */
export function lookOfActivity(db: Store, { objectId }: Entry) {
  const { activityType, theme, metadata, backgroundResourceId } = readContent(db, objectId)
  // Only these two settings are copied out of the metadata; whatever else it holds stays on the
  // server. Missing metadata is read as an empty object. The background's id is sent only if the
  // theme mode uses it.
  const { themeMode, libraryBackground } = JSON.parse(metadata ?? '{}')
  return {
    activityType,
    theme,
    metadata: JSON.stringify({ themeMode, libraryBackground }),
    backgroundResourceId: themeMode === 'CUSTOM' ? backgroundResourceId : undefined,
  }
}

function readSections(db: Store, { objectId }: Entry, withAnswers: boolean) {
  return listSections(db, objectId).map(({ id, content }) => {
    const questions = listQuestions(db, { assessmentSectionId: id })
    // Without the right to answers, each question is reduced to its student form, with a new
    // random value every time.
    const activities = withAnswers ? questions : questions.map((question) => toStudentQuestion(question, randomUUID()))
    return { id, title: content.title, activities }
  })
}

function firstCards(db: Store, { objectId }: Entry) {
  // A lesson that isn't found gives an empty preview instead of an error.
  const { cards: all = [], styles } = readLesson(db, objectId) ?? {}
  const counted = all.filter((card) => !isSegmentCard(card))
  // Segment cards don't use up the preview but are shown along the way. For segment, A, B,
  // segment, C, D and a preview of three, the last counted card is C, so the first five cards are
  // shown.
  const last = counted[previewLength(counted.length) - 1]
  const shown = last ? all.slice(0, all.indexOf(last) + 1) : []
  // Tracks and notes are taken off before the card is put into its stored form.
  const cards = shown.map(({ tracks: _, ...card }) => storeCard(withoutNotes(card)))
  return { styles, cards, fullLength: counted.length }
}
