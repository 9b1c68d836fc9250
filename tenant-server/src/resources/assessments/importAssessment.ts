/*
 * Turns the document of an assessment's or a lesson's file into stored records, in two phases.
 * First `readDocument` checks its size and shape, and `readContent` cleans its texts and gives its
 * questions new ids; this may wait and writes no question. Then a function that the caller gets
 * back stores everything without waiting, so that it fits into a single transaction. An
 * assessment's file makes a new entry of its own, while a lesson's questions are attached to the
 * lesson's entry.
 */
import { z } from 'zod'
import type { Passage, Question } from '#assessment/model/Question.ts'
import { holdsTooMuch } from '#common/entities/holdsTooMuch.ts'
import { MOST_IN_ASSESSMENT } from '#common/entities/MOST_IN_ASSESSMENT.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { readFields } from '../../http/readFields.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { damaged, readEntityArchive } from '../archives/readEntityArchive.ts'
import type { Destination } from '../drive/core/destination.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import type { JobKind } from '../jobs/JobKind.ts'
import { linkNewLesson } from './copyAssessment.ts'
import { cleanText } from './readQuestion.ts'
import { readQuestionAside } from './readQuestionAside.ts'
import { listSections, writeAssessment } from './records.ts'
import { mayUseQuestions } from './rights.ts'
import { createAssessment } from './saveAssessment.ts'
import { ASSESSMENT_SETTINGS, optionalId, SAVED_ASSESSMENT, SAVED_PASSAGE, SECTION_SETTINGS } from './shapes.ts'
import { type Content, storeContent } from './storeContent.ts'

/**
 * `clonedSourcePassageId` is what a question's passage and the document's list have in common;
 * `readContent` matches them by it.
 */
const PASSAGE = SAVED_PASSAGE.extend({ clonedSourcePassageId: optionalId, isProtected: z.boolean().optional() })

/**
 * Loose, so that fields not named here stay and reach `readQuestionAside`. The type's code may be
 * a plain id or a whole object.
 */
const QUESTION = z.looseObject({
  activityType: z.looseObject({}).optional(),
  activityTypeCode: z.union([z.string(), z.looseObject({})]).optional(),
  isProtected: z.boolean().optional(),
  passage: PASSAGE.optional(),
})

/**
 * Passages and a section's questions may be missing and are then empty. The list of sections has
 * no default, so a document without it is refused.
 */
const DOCUMENT = z.object({
  ...SAVED_ASSESSMENT,
  passages: z.array(PASSAGE).max(1000).default([]),
  assessmentSections: z.array(
    SECTION_SETTINGS.extend({ cardId: optionalId.nullish(), activities: z.array(QUESTION).default([]) }),
  ),
})

type Document = z.output<typeof DOCUMENT>

/** Stores an assessment's file as a new assessment, whole or not at all. */
export const importAssessment: JobKind<Destination> = {
  name: 'importAssessment',
  // Reading happens before `job.finish`, and only the storing within it.
  run: (job) =>
    readAssessmentArchive(job, job.files.pathOf(job.file!), (store) =>
      job.finish(() => {
        const { id, objectId } = store(job.input)
        return { result: { objectId, categoryObjectId: id } }
      }),
    ),
}

/** Reads an assessment's file for the time of `use`. `store` makes it the caller's, in the caller's transaction. */
export function readAssessmentArchive<Result>(
  call: Actor & Pick<Means, 'files'>,
  path: string,
  use: (store: (destination: Destination) => Entry) => Result | Promise<Result>,
): Promise<Result> {
  return readEntityArchive(call, path, 'assessment', async (archive) => {
    const document = readDocument(archive.document)
    const content = await readContent(document, call.newId)
    return use((destination) => {
      // Called while storing, after the document has been read and cleaned, so a refused document
      // never gets this far.
      archive.keepFiles(call.user.id)
      // A cover is a file of the school that the assessment came from.
      const place = { ...destination, bringsName: true }
      const open = createAssessment(call, { ...document, thumbnailResource: undefined }, place)
      // The sections of an assessment on its own belong to no card, so an id that came with the
      // file is dropped.
      storeContent(call, open, { ...content, sections: content.sections.map(withoutCard) })
      return open.entry
    })
  })
}

/** Stores the questions that came in a lesson's file. `cardIds` has the new id of each of its cards. */
export type StoreLessonQuestions = (lesson: Entry, cardIds: ReadonlyMap<string, string>) => void

/**
 * The ids of the lesson's new cards aren't needed for reading, so they are passed only to the
 * returned function, once the lesson's entry exists.
 */
export async function readLessonQuestions(actor: Actor, document: unknown): Promise<StoreLessonQuestions> {
  const read = readDocument(document)
  const content = await readContent(read, actor.newId)
  return (entry, cardIds) => {
    // A card that was taken out of the lesson takes its questions with it.
    const sections = content.sections.flatMap((section) => {
      // With sections for the cards `c1` and `c2` and a map that has only `c1` to `n1`, one
      // section remains, with the card `n1`.
      const cardId = cardIds.get(section.cardId ?? '')
      return cardId ? [{ ...section, cardId }] : []
    })
    // The lesson itself isn't refused here: without remaining sections or the right to edit
    // questions, it just comes without an assessment.
    if (sections.length === 0 || !mayUseQuestions(actor, entry, 'edit')) return
    const id = actor.newId()
    const settings = { ...ASSESSMENT_SETTINGS.parse(read), title: read.title }
    const assessment = { id, lessonId: entry.objectId, content: settings }
    // The order matters: the content is stored for an assessment that is already written, and
    // `listSections` then reads back the stored sections for the link to the lesson.
    writeAssessment(actor.db, assessment)
    storeContent(actor, { entry, assessment, assessmentId: id }, { ...content, sections })
    linkNewLesson(actor, entry, { id, sections: listSections(actor.db, id) })
  }
}

const withoutCard = ({ cardId: _, ...section }: Content['sections'][number]) => section

function readDocument(document: unknown): Document {
  // Comes before the shape is checked, so that an oversized document isn't walked through field by
  // field. Being outside the `try`, it keeps its own message.
  if (holdsTooMuch(document)) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  try {
    return readFields(DOCUMENT, document)
  } catch (error) {
    // A refusal that names a field would mean little to someone who uploads a file, so it becomes
    // the one for a damaged file. Other errors pass unchanged.
    throw error instanceof Refusal ? damaged() : error
  }
}

async function readContent(document: Document, newId: () => string): Promise<Content> {
  const passages = await toPassages(document.passages)
  // Looks for the passage in the document's list first, and falls back on the question's own copy
  // if that has a title or text. A missing key matches nothing, not even a listed passage that
  // lacks one too; `findIndex` then gives -1, and there is no element at that index.
  const findPassage = async (given: z.output<typeof PASSAGE>) => {
    const key = given.clonedSourcePassageId
    const listed = passages[document.passages.findIndex((one) => key && one.clonedSourcePassageId === key)]
    return listed ?? (given.title || given.passageText ? (await toPassages([given]))[0] : undefined)
  }
  // Adds up over all sections and counts a shared passage once for each question that uses it: 3
  // questions with one passage of 1000 letters make 3000.
  let passageLetters = 0
  const sections: Content['sections'] = []
  for (const { activities, cardId, ...settings } of document.assessmentSections) {
    const questions: Question[] = []
    for (const { activityTypeCode: code, passage, isProtected, ...sent } of activities) {
      // A whole `activityType` wins over the code. A code such as `type` becomes `{ id: 'type' }`,
      // and one that is an object is taken as it is.
      const activityType = sent.activityType ?? (typeof code === 'string' ? { id: code } : code)
      const question = await readQuestionAside({ ...sent, activityType }, newId(), newId)
      const found = passage && (await findPassage(passage))
      passageLetters += found?.passageText?.length ?? 0
      if (passageLetters > MOST_IN_ASSESSMENT.passageLetters) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
      questions.push({ ...question, isProtected, passage: found })
      // Cleaning a long file in one go would hold the server up.
      await letOthersPass()
    }
    sections.push({ settings, questions, cardId: cardId ?? undefined })
  }
  return { sections, passages }
}

/**
 * Gives one passage for each that was sent, in the same order; `findPassage` relies on that when
 * it uses an index of the document's list here. The slow cleaning is awaited first, and
 * `cleanText` runs within `withCleaned` to make use of it.
 */
async function toPassages(sent: z.output<typeof PASSAGE>[]): Promise<Passage[]> {
  const withCleaned = await cleanAhead(sent.map(({ passageText }) => passageText))
  return withCleaned(() =>
    sent.map(({ title, passageText, isProtected }) => ({
      ...{ id: '', title, isProtected },
      passageText: cleanText(passageText),
    })),
  )
}
