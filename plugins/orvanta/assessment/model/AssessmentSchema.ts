/*
 * Declares the records of an assessment from the inside out: levels and level configurations, then
 * sections that hold questions, then the assessment that holds sections. The delivery flags appear
 * at both levels but not alike: a section's have defaults, while those of the assessment declare
 * none. The assessment and its delivery configuration also extend the drive's resource item.
 */
import { build } from '#foundation/records/Schema.ts'
import { RefcodeTypeSchema, ResourceItemSchema } from '#foundation/records/SharedSchemas.ts'
import { QuestionSchema, ZERO } from './QuestionSchema.ts'

/**
 * One descriptor shared by the section's flags that are off unless set.
 */
const OFF = { type: Boolean, default: false } as const

export const AssessmentLevelSchema = build({ id: String, level: RefcodeTypeSchema, correctAnswersForNextLevel: Number })

/**
 * The questions of one level, for a section that is split into levels.
 */
export const SectionLevelConfigurationSchema = build({
  activities: [QuestionSchema],
  levelNumber: Number,
  questionCount: Number,
})

/**
 * Of the flags here only `scored` defaults to true: a section that says nothing about scoring is
 * scored, but shows no feedback and allows no skipping. Order and minutes default to 0.
 */
export const AssessmentSectionSchema = build({
  id: String,
  assessmentId: String,
  sortSeq: ZERO,
  allottedTime: ZERO,
  allowSkipQuestion: OFF,
  allowNavigateQuestionSet: OFF,
  allowResubmitResponse: OFF,
  assessmentSectionLevelConfigurations: [SectionLevelConfigurationSchema],
  showSummaryOnAssessmentCompletion: OFF,
  showAnswerOnIncorrectResponse: OFF,
  showFeedback: OFF,
  showIncorrectFeedback: OFF,
  randomizeQuestion: OFF,
  cardId: String,
  questionCount: Number,
  title: String,
  description: { type: String, default: '' },
  leveled: OFF,
  scored: { type: Boolean, default: true },
  levels: [AssessmentLevelSchema],
  activities: [QuestionSchema],
})

/**
 * Plain fields rather than a built schema, so that they can be passed to `extend`. The flags have
 * no default here, unlike those of a section; only the minutes and the order fall back to 0.
 */
export const ASSESSMENT_FIELDS = {
  id: String,
  allowSkipQuestion: Boolean,
  allowNavigateQuestionSet: Boolean,
  allowResubmitResponse: Boolean,
  showSummaryOnAssessmentCompletion: Boolean,
  showAnswerOnIncorrectResponse: Boolean,
  showFeedback: Boolean,
  showIncorrectFeedback: Boolean,
  randomizeQuestion: Boolean,
  assessmentType: RefcodeTypeSchema,
  allowedTime: ZERO,
  allottedTime: ZERO,
  scored: Boolean,
  title: String,
  questionCount: Number,
  sortSeq: ZERO,
  assessmentSections: [AssessmentSectionSchema],
} as const

/**
 * The fields are laid over those of the resource item, so the plain `id` here takes the place of
 * the drive's own, which QuestionSchema by contrast puts back.
 */
export const AssessmentSchema = build(ResourceItemSchema.extend(ASSESSMENT_FIELDS))

/** How an assessment is delivered. @public */
export const AssessmentConfigurationSchema = build(
  ResourceItemSchema.extend({
    allowNavigateQuestionSet: Boolean,
    allowResubmitResponse: Boolean,
    allowSkipQuestion: Boolean,
    allowedTime: ZERO,
    assessmentSectionConfigurations: [AssessmentSectionSchema],
    currentAssessmentSectionId: String,
    questionCount: Number,
    scored: Boolean,
    showAnswerOnIncorrectResponse: Boolean,
    showFeedback: Boolean,
    showIncorrectFeedback: Boolean,
    showSummaryOnAssessmentCompletion: Boolean,
    title: String,
  }),
)
