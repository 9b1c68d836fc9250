// Kept for its names: nothing in the product uses this file.

import { build, IdSchema } from '#foundation/records/Schema.ts'
import {
  AuditableSchema,
  LanguageSchema,
  StandardItemSchema,
  SubjectSchema,
} from '#foundation/records/SharedSchemas.ts'
import { CardSchema } from './CardSchema.ts'

/**
 * This and the next schema must stand before LessonSchema, which reads them as the module loads; a
 * constant used before its declaration throws.
 */
export const LessonStylesSchema = build({ cardAspectRatio: String })

/**
 * The content is marked as JSON instead of being given a schema, so its shape is not described
 * here.
 */
export const LessonThemeSchema = build({ id: String, name: String, content: { json: true } })

/**
 * The listed cards and the cover card share one schema, so a change to CardSchema reaches both.
 */
export const LessonSchema = build(
  AuditableSchema.extend({
    assessment: IdSchema,
    authorAndOwner: Boolean,
    authorId: String,
    cards: [CardSchema],
    collaborationAccess: Boolean,
    coverCard: CardSchema,
    description: String,
    editAccess: Boolean,
    gradeLevels: [IdSchema],
    language: LanguageSchema,
    learningStandardItems: [StandardItemSchema],
    name: String,
    notes: String,
    openCollaboration: Boolean,
    protectedObject: Boolean,
    regions: [IdSchema],
    sharedOn: Number,
    subject: SubjectSchema,
    tags: String,
    theme: LessonThemeSchema,
    styles: LessonStylesSchema,
    type: String,
    userFullName: String,
  }),
)
