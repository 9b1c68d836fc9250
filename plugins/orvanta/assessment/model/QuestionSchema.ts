/*
 * Declares the records of a question and of what it contains: options, passage, taxonomy
 * categories and metadata. The field lists are kept apart from the built schemas so that others
 * can reuse them. One list of fields serves both a question and its rows or slots, and only the
 * outer schema adds `activities`, so the nesting ends after one step.
 */
import { QUESTION_LEVELS } from '#foundation/constants/QUESTION_CODES.ts'
import { build, IdSchema } from '#foundation/records/Schema.ts'
import { RefcodeTypeSchema, ResourceItemSchema } from '#foundation/records/SharedSchemas.ts'

/**
 * The first level is the default one. The list must not be empty, or this line would throw while
 * the module loads.
 */
export const { id: DEFAULT_LEVEL_ID, name: DEFAULT_LEVEL_NAME } = QUESTION_LEVELS[0]

/**
 * Shared by texts that are to be an empty string rather than missing.
 */
const EMPTY_TEXT = { type: String, default: '' } as const
export const ZERO = { type: Number, default: 0 } as const

/**
 * `styles` is a schema of its own, as it serves both the picture's background and the position of
 * a marker on it.
 */
export const QuestionMetadataSchema = build({
  clozeText: String,
  clozeId: String,
  styles: build({ backgroundImage: String, left: String, top: String }),
  resourceUrl: String,
  randomActivities: Boolean,
  randomOptions: Boolean,
})

/** An option as the older screens know it: without a picture. */
export const OPTION_FIELDS = {
  id: String,
  activityId: String,
  matchingContainerName: String,
  optionText: EMPTY_TEXT,
  correctOptionScore: ZERO,
  inCorrectOptionScore: ZERO,
  feedback: String,
  displaySeqNumber: Number,
  tolerance: Number,
  cardJson: String,
  correct: Boolean,
  math: Boolean,
} as const

/**
 * Adds the two fields that OPTION_FIELDS leaves out, so a new field that the older screens
 * shouldn't get belongs here and not there.
 */
export const QuestionOptionSchema = build({ ...OPTION_FIELDS, language: String, metadata: QuestionMetadataSchema })

export const PassageSchema = build({ id: String, title: String, isProtected: Boolean, passageText: String })

export const TaxonomyCategorySchema = build({
  id: String,
  taxonomyCategoryId: String,
  taxonomyCategorySubCategories: [IdSchema],
  taxonomyId: String,
})

/**
 * The defaults matter to whoever reads a sparse record: a question without a score is worth 1, one
 * without a level gets the first level, and `maxLength` becomes 0. Most other fields, `maxScore`
 * among them, declare no default. Anything added here applies to sub-questions too.
 */
export const QUESTION_FIELDS = {
  id: String,
  assessmentSectionId: String,
  assessmentId: String,
  activityBankId: String,
  allowedTime: Number,
  randomizeOptions: Boolean,
  instructions: EMPTY_TEXT,
  correctAnswer: String,
  maxLength: ZERO,
  showFeedback: Boolean,
  showIncorrectFeedback: Boolean,
  assignCorrectAnswer: Boolean,
  noOfDecimals: Number,
  correctFeedback: String,
  incorrectFeedback: EMPTY_TEXT,
  sortSeq: Number,
  score: { type: Number, default: 1 },
  caseSensitiveScoring: Boolean,
  metadata: QuestionMetadataSchema,
  randomizeMatchingContainerNames: Boolean,
  ccrs: String,
  activityOptions: [QuestionOptionSchema],
  activityType: RefcodeTypeSchema,
  answerOptionCode: RefcodeTypeSchema,
  level: { type: RefcodeTypeSchema, default: { id: DEFAULT_LEVEL_ID, name: DEFAULT_LEVEL_NAME } },
  taxonomyCategories: [TaxonomyCategorySchema],
  scoringOptionCode: RefcodeTypeSchema,
  optionSourceType: RefcodeTypeSchema,
  optionSourceCode: RefcodeTypeSchema,
  maxScore: Number,
  passageId: String,
  passage: PassageSchema,
  math: Boolean,
} as const

/**
 * Has no `activities`, which is what keeps a row or slot from holding further ones.
 */
const SubQuestionSchema = build(ResourceItemSchema.extend(QUESTION_FIELDS))

/** Unlike its sub-questions, it takes `categoryObjectId` for its id, as every item of the drive does. */
export const QuestionSchema = build(
  SubQuestionSchema.extend({ activities: [SubQuestionSchema], id: ResourceItemSchema.config.id }),
)

/** @public */
export const ActivityOrderingSchema = build({
  id: String,
  sortSeq: Number,
  assessmentSectionId: String,
  levelId: String,
})
