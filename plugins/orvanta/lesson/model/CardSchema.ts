// Kept for its names: nothing in the product uses this file.

import { build, IdSchema } from '#foundation/records/Schema.ts'
import { AuditableSchema } from '#foundation/records/SharedSchemas.ts'
import { ComponentSchema } from './ComponentSchema.ts'

/**
 * Part of the student card's schema and, through it, of `CardSchema`, so a field added here counts
 * for both.
 */
export const CardStylesSchema = build({
  backgroundColor: String,
  backgroundImage: String,
  backgroundSize: String,
  height: Number,
  width: Number,
  targetId: String,
})

/**
 * Serves `CardSchema` twice, as its base and as the form of its tracks. Tracks have no `tracks`
 * field themselves, so nesting ends after one level.
 */
export const StudentCardSchema = build(
  AuditableSchema.extend({
    active: Boolean,
    annotationData: String,
    assessmentSection: IdSchema,
    autoSend: Boolean,
    components: [ComponentSchema],
    isTeacherCard: Boolean,
    layoutType: String,
    name: String,
    notes: String,
    ordinal: Number,
    segment: IdSchema,
    styles: CardStylesSchema,
    type: String,
    visible: Boolean,
    teacherCard: IdSchema,
  }),
)

/** Reads a card of any kind. */
export const CardSchema = build(StudentCardSchema.extend({ activityCount: Number, tracks: [StudentCardSchema] }))
