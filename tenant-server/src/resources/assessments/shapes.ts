/*
 * Describes with zod what requests may send for assessments, sections, questions and passages, and
 * derives the types from that. The two settings schemas say what is stored as `content`: the save
 * functions parse a whole request with them, and zod drops the other fields, such as ids. The
 * `SAVED_` shapes for assessments and sections spread the same settings, so a new setting is
 * accepted and stored from one place.
 */
import { z } from 'zod'
import { id, line, loadedOn } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { PROPERTY_FIELDS } from '../drive/core/properties.ts'

/**
 * No default on purpose of merging: a setting that isn't sent stays absent, so it doesn't
 * overwrite the stored one. A default would reset it with each partial save.
 */
const flag = z.boolean().optional()
const minutes = z.number().min(0).max(100_000).optional()
/**
 * Has no upper bound; `insertSection` and `merge` cut a place that is too high down to the end.
 */
export const position = z.number().int().min(0)
/** New records come with none, or an empty one. */
export const optionalId = z.string().max(100).optional()
const refCode = z.object({ id: optionalId, name: line.optional() })

const DELIVERY_FIELDS = {
  allowSkipQuestion: flag,
  allowNavigateQuestionSet: flag,
  allowResubmitResponse: flag,
  showSummaryOnAssessmentCompletion: flag,
  showAnswerOnIncorrectResponse: flag,
  showFeedback: flag,
  showIncorrectFeedback: flag,
  randomizeQuestion: flag,
  scored: flag,
  allottedTime: minutes,
}

/** What an assessment keeps itself. */
export const ASSESSMENT_SETTINGS = z.object({
  ...DELIVERY_FIELDS,
  allowedTime: minutes,
  assessmentType: refCode.optional(),
})

export const SAVED_ASSESSMENT = {
  ...PROPERTY_FIELDS,
  ...ASSESSMENT_SETTINGS.shape,
  id: optionalId,
  draftId: optionalId,
  title: line.optional(),
  name: line.optional(),
  parentCategoryObjectId: optionalId,
  lessonId: optionalId,
}

/**
 * The default inside `levels` is harmless to a merge, as the list is replaced as a whole.
 */
export const SECTION_SETTINGS = z.object({
  ...DELIVERY_FIELDS,
  title: line.optional(),
  description: z.string().max(20_000).optional(),
  leveled: flag,
  levels: z
    .array(z.object({ id: optionalId, level: refCode, correctAnswersForNextLevel: position.default(0) }))
    .max(20)
    .optional(),
})

export const SAVED_SECTION = {
  ...SECTION_SETTINGS.shape,
  id: optionalId,
  draftId: optionalId,
  assessmentId: optionalId,
  cardId: optionalId,
  sortSeq: position.optional(),
}

export const SAVED_PROPERTY = { id, property: line, value: z.unknown() }

/**
 * Unlike the settings, missing fields come out as empty text.
 */
export const SAVED_PASSAGE = z.object({
  title: line.default(''),
  passageText: z.string().max(500_000).default(''),
})

/** A section, or a bank. */
export const TARGET = { assessmentSectionId: optionalId, activityBankId: optionalId }

/**
 * Loose, so that the question's other fields get through to `readQuestion`, which gives them their
 * kinds and cleans them. A plain `z.object` would drop them.
 */
export const SAVED_QUESTION = z.looseObject({
  ...TARGET,
  id: optionalId,
  draftId: optionalId,
  lastUpdatedOn: loadedOn,
  sortSeq: position.optional(),
  passageId: optionalId,
  passage: z.looseObject({ id: optionalId }).optional(),
})

/**
 * The output types are those after defaults, so `correctAnswersForNextLevel` is a number in each
 * level, even if it wasn't sent.
 */
export type AssessmentSettings = z.output<typeof ASSESSMENT_SETTINGS>
export type SectionSettings = z.output<typeof SECTION_SETTINGS>
export type SavedAssessment = Read<typeof SAVED_ASSESSMENT>
export type SavedSection = Read<typeof SAVED_SECTION>
export type SavedQuestion = z.output<typeof SAVED_QUESTION>
export type Target = Read<typeof TARGET>
