/*
 * Builds the schemas of the older screens from the field tables of the current ones, each under
 * its own "ui-assessment." name. Small records come first and are then nested into questions,
 * sections and the assessment. That order matters, because each constant is read while the module
 * loads.
 */
import { build } from '#foundation/records/Schema.ts'
import { ContentItemSchema, RefcodeTypeSchema } from '#foundation/records/SharedSchemas.ts'
import { ASSESSMENT_FIELDS, AssessmentLevelSchema, AssessmentSectionSchema } from './AssessmentSchema.ts'
import {
  OPTION_FIELDS,
  PassageSchema,
  QUESTION_FIELDS,
  QuestionMetadataSchema,
  TaxonomyCategorySchema,
} from './QuestionSchema.ts'

export const activityOptionSchema = build(OPTION_FIELDS, 'ui-assessment.activityOptionSchema')
export const activityMetadataSchema = build(QuestionMetadataSchema.config, 'ui-assessment.activityMetadataSchema')
export const passageSchema = build(PassageSchema.config, 'ui-assessment.passageSchema')
export const assessmentLevelSchema = build(AssessmentLevelSchema.config, 'ui-assessment.assessmentLevelSchema')

export const taxonomyCategorySubCategoriesSchema = build(
  RefcodeTypeSchema.config,
  'ui-assessment.taxonomyCategorySubCategoriesSchema',
)

/**
 * Only the type of the nested list is replaced; the other fields follow TaxonomyCategorySchema.
 */
export const taxonomyCategoriesSchema = build(
  TaxonomyCategorySchema.extend({ taxonomyCategorySubCategories: [taxonomyCategorySubCategoriesSchema] }),
  'ui-assessment.taxonomyCategoriesSchema',
)

/**
 * Serves twice: as the base of activitySchema and as the type of its parts. The id field of
 * ContentItemSchema is added back only in activitySchema, so a part doesn't take the id of a drive
 * entry.
 */
const subActivitySchema = build(
  ContentItemSchema.extend(QUESTION_FIELDS, {
    metadata: activityMetadataSchema,
    activityOptions: [activityOptionSchema],
    taxonomyCategories: [taxonomyCategoriesSchema],
    passage: passageSchema,
  }),
)

/** A question as the older screens know it. Its options have no pictures. */
export const activitySchema = build(
  subActivitySchema.extend({ activities: [subActivitySchema], id: ContentItemSchema.config.id }),
  'ui-assessment.activitySchema',
)

/**
 * Takes the level configurations out of the section's fields, since the older section lists its
 * levels under `levels` instead.
 */
const { assessmentSectionLevelConfigurations: _, ...SECTION_FIELDS } = AssessmentSectionSchema.config

export const assessmentSectionSchema = build(
  { ...SECTION_FIELDS, levels: [assessmentLevelSchema], activities: [activitySchema] },
  'ui-assessment.assessmentSectionSchema',
)

/** @public */
export const assessmentSchema = build(
  ContentItemSchema.extend(ASSESSMENT_FIELDS, {
    learningStandardItems: Array,
    assessmentSections: [assessmentSectionSchema],
  }),
  'ui-assessment.assessmentSchema',
)
