/*
 * Turns an assessment, or one section of it, into a delivery with its own copy of settings,
 * outline and questions. Starting reads and checks the content first, then writes the delivery
 * row, its content and its students in one transaction. Renewing reads the content the same way
 * and replaces the copy while no student has begun. Both store through the same function, which
 * also records the files and activities that the questions show, and the access checks for
 * students rely on those records.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Assessment, DeliveryFlags } from '#assessment/model/Assessment.ts'
import { fromDeliveryForm, toDeliveryForm } from '#assessment/model/deliveryForm.ts'
import type { Question } from '#assessment/model/Question.ts'
import { getCardTargetId } from '#lesson/model/actions/runtime.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import { findCardToNavigateTo } from '#lesson/model/findCardToNavigateTo.ts'
import { optionsOf } from '#question-types/rules/options.ts'
import { type DeliverySettings, ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import { newSecret } from '../../auth/secrets.ts'
import { refusal } from '../../http/refusal.ts'
import { findPassage } from '../assessments/passageRecords.ts'
import { requireAssessment } from '../assessments/rights.ts'
import { readWholeAssessment } from '../assessments/toWire.ts'
import { teachesClass } from '../classes/rights.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findActivityIds } from '../learningActivities/activityIds.ts'
import { findReadableActivities } from '../learningActivities/rights.ts'
import { readLesson } from '../lessons/records.ts'
import { findOriginalOf } from '../sessions/presentedCopies.ts'
import { MINUTE } from './clock.ts'
import { type Delivery, enrol, enrolClass, findDelivery, listQuestions } from './records.ts'
import { denied } from './rights.ts'
import { type Outline, orderOf, toOutline } from './route.ts'

export interface DeliveryWish {
  kind: Delivery['kind']
  assessmentId: string
  /** Only this section is delivered. */
  assessmentSectionId?: string
  /**
   * With a class its teachers manage the delivery, and without one its owner does; see mayManage.
   */
  classId?: string
  /** In place of the stored ones. */
  settings?: DeliverySettings
  /** Of the teacher's page. */
  language?: string
  /** Those to whom a self-paced delivery is assigned. */
  studentIds?: readonly string[]
}

/** Freezes settings, questions and passages: nothing that is done to the assessment afterwards reaches the delivery. */
export function startDelivery(call: Actor, wish: DeliveryWish): Delivery {
  const { db, now, user } = call
  const { kind, classId = null, assessmentSectionId = null } = wish
  // Comes before any write: it throws if the caller may not read the assessment with its answers,
  // or if there is no question to ask.
  const { assessment, section, ...content } = readContent(call, wish)
  if (classId && !teachesClass(db, user.id, classId)) throw denied()
  const { allottedTime } = content.settings
  // Only a live delivery has a common deadline: 20 allotted minutes give now + 20 * MINUTE. No
  // allotted time, or 0, gives null, and the delivery then runs until somebody stops it. For the
  // other kinds the allotted time just stays in the settings.
  const deadline = kind === 'LIVE' && allottedTime ? now + allottedTime * MINUTE : null
  const token = newSecret()
  const originalId = findOriginalWork(call, assessment, section) ?? null
  db.together(() => {
    db.run(
      `INSERT INTO delivery (token, kind, owner_id, class_id, assessment_id, assessment_section_id, original_id, lesson_id, title,
         language, settings, outline, status, delivered_at, deadline) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, '{}', '{}', 'STARTED', ?, ?)`,
      ...[token, kind, user.id, classId, assessment.id, assessmentSectionId, originalId, assessment.lessonId ?? null],
      ...[section?.title || assessment.title || '', wish.language ?? null, now, deadline],
    )
    // Fills in the settings and outline that the INSERT left as '{}'. It updates the row by its
    // token, so the row has to be there first.
    storeContent(call, token, content)
    if (kind === 'LIVE') enrolClass(db, { token, classId })
    // A preview has the teacher as its one student, and `studentIds` is ignored.
    for (const studentId of kind === 'PREVIEW' ? [user.id] : (wish.studentIds ?? [])) enrol(db, token, studentId)
  })
  return findDelivery(db, token)!
}

/** Parallel classes did the same, also where a colleague has presented the lesson on a copy. */
function findOriginalWork(
  call: Actor,
  { lessonId = '' }: Assessment,
  section?: { cardId?: string },
): string | undefined {
  // Gives an id from the original lesson: that of its assessment, or of a section if only a
  // section is delivered.
  const original = readLesson(call.db, findOriginalOf(call, lessonId) ?? '')
  if (!original || !section) return original?.assessment?.id
  // A section is matched by its card: the card in the presented lesson names its target, and the
  // section is taken from the card found for that target in the original.
  const cardId = getCardTargetId(findCardById(readLesson(call.db, lessonId), section.cardId))
  return findCardToNavigateTo(original, undefined, { cardId })?.assessmentSection?.id
}

/** What was mended in the assessment since reaches a delivery that nobody has begun. Without a change it writes nothing. */
export function renewDelivery(call: Actor, token: string): void {
  const { db } = call
  const delivery = findDelivery(db, token)
  // Any status but 'CREATED' blocks the renewal, as answers belong to the questions they were
  // given to. resetStudent sets a student back to 'CREATED', so a delivery can become renewable
  // again.
  const isBegun = db.one("SELECT 1 FROM student_delivery WHERE delivery_token = ? AND status <> 'CREATED'", token)
  if (!delivery || delivery.status === 'ENDED' || isBegun) return
  const { assessmentId, assessmentSectionId, settings, outline } = delivery
  const what = { assessmentId, assessmentSectionId: assessmentSectionId ?? undefined }
  const { assessment: _, section: __, ...content } = readContent(call, what)
  const before: Content = { settings, outline, questions: listQuestions(db, token) }
  // The round trip through JSON drops keys that are undefined, such as `level` or `passage`. The
  // stored side has lost them already, and a strict comparison would otherwise see a change every
  // time.
  if (isDeepStrictEqual(JSON.parse(JSON.stringify(content)), before)) return
  db.together(() => storeContent(call, token, content))
}

interface Content {
  settings: DeliverySettings
  outline: Outline
  /** In the order of the outline. */
  questions: Question[]
}

function readContent(call: Actor, wish: Omit<DeliveryWish, 'kind'>) {
  const { assessmentSectionId } = wish
  const open = requireAssessment(call, wish.assessmentId, 'answers')
  const assessment = readWholeAssessment(call, open, assessmentSectionId)
  const sections = assessment.assessmentSections
  // The section's id was passed on when reading, so the first section is the one that was asked
  // for.
  const section = assessmentSectionId ? sections[0] : undefined
  if (assessmentSectionId && !section) throw denied()

  const outline = toOutline(sections)
  const order = orderOf(outline.stages)
  if (order.length === 0) throw refusal(409, ENGINE_REFUSALS.noQuestions)
  // A section brings its own settings. For a whole assessment, allowedTime steps in where
  // allottedTime is missing or 0.
  const stored = section ?? { ...assessment, allottedTime: assessment.allottedTime || assessment.allowedTime }
  // Each question carries its section and its passage, so it can be shown without the assessment.
  // A level left over in a section that isn't leveled is dropped.
  const questions = sections.flatMap(({ id, leveled, activities }) =>
    activities.map((question) => ({
      ...question,
      assessmentSectionId: id,
      level: leveled ? question.level : undefined,
      passage: question.passageId ? findPassage(call.db, question.passageId) : undefined,
    })),
  )
  // The outline groups by level, so its order can differ from the section's: a second-level
  // question A listed before a first-level B is asked after it. Each question is in exactly one
  // stage, so indexOf finds them all.
  questions.sort((a, b) => order.indexOf(a.id) - order.indexOf(b.id))
  return {
    assessment,
    section,
    settings: withUsedRetries(wish.settings ?? toSettings(stored), outline),
    outline,
    questions,
  }
}

/** Where nobody stays at a question or comes back to it, the first answer is the last. */
function withUsedRetries(settings: DeliverySettings, { stages }: Outline): DeliverySettings {
  const { allowNavigateQuestionSet, showFeedback, showIncorrectFeedback } = settings
  // A threshold of 0 still marks a level; only undefined means that the stage has none.
  const isLeveled = stages.some(({ threshold }) => threshold !== undefined)
  const comesBack = allowNavigateQuestionSet || showFeedback || showIncorrectFeedback || isLeveled
  return { ...settings, allowResubmitResponse: settings.allowResubmitResponse && comesBack }
}

/**
 * Replaces the whole content, so it serves a new delivery and a renewal alike. Callers wrap it in
 * a transaction, because between the deletes and the inserts the delivery has no questions.
 */
function storeContent(call: Actor, token: string, { settings, outline, questions }: Content): void {
  const { db } = call
  const values = [JSON.stringify(settings), JSON.stringify(outline), token]
  db.run('UPDATE delivery SET settings = ?, outline = ? WHERE token = ?', ...values)
  for (const table of ['delivery_question', 'delivery_file', 'delivery_activity'])
    db.run(`DELETE FROM ${table} WHERE delivery_token = ?`, token)
  for (const [position, question] of questions.entries())
    db.run('INSERT INTO delivery_question VALUES (?, ?, ?, ?)', token, question.id, position, JSON.stringify(question))
  const texts = questions.flatMap(textsOf)
  // These rows let students open the pictures, through mayOpenDeliveryFile. A file that the caller
  // may not use gets none, so delivering can't widen access. The Set keeps a picture used in two
  // questions to one row.
  for (const fileId of new Set(texts.flatMap(findFileIds)))
    if (mayUseFile(call, fileId)) db.run('INSERT INTO delivery_file VALUES (?, ?)', token, fileId)
  // The same for games, which playedInDelivery looks up.
  for (const { objectId } of findReadableActivities(call, texts.flatMap(findActivityIds)))
    db.run('INSERT INTO delivery_activity VALUES (?, ?)', token, objectId)
}

/** The form has one switch for both kinds of feedback and ties two to navigating; stored settings may differ. */
function toSettings(flags: DeliveryFlags): DeliverySettings {
  // Going through the form and back applies its ties between switches, with navigating left on so
  // that it switches nothing off. The form can't hold showIncorrectFeedback apart, so the stored
  // value is put back last.
  return {
    ...fromDeliveryForm({ ...toDeliveryForm(flags), navigateDisable: false }),
    showIncorrectFeedback: Boolean(flags.showIncorrectFeedback),
  }
}

/** All that names what a question shows; a card stands in it as a text. */
function textsOf(question: Question): string[] {
  // Stringifying the question escapes the quotes inside a card's JSON, so the cards are added as
  // they are for the searches for ids.
  return [JSON.stringify(question), ...optionsOf(question).map(({ cardJson }) => cardJson ?? '')]
}
