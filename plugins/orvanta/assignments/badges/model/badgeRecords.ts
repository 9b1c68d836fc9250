/*
 * Defines how raw badge data becomes records with their defaults filled in. The look is a schema
 * of its own inside the badge's, and the types are derived from both, so a field added to a schema
 * reaches its type too.
 */
import { build, type RecordOf } from '#foundation/records/Schema.ts'
import { ContentItemSchema } from '#foundation/records/SharedSchemas.ts'

const fraction = { type: Number, default: 0.5 }

/** The look of a badge. Its numbers are fractions from 0 to 1, which bend the shape. */
export const BadgeMetadataSchema = build(
  {
    badgeText: String,
    badgeShape: { type: String, default: 'SHIELD' },
    imageSize: fraction,
    imageId: String,
    base: fraction,
    topBend: fraction,
    inset: fraction,
    numberOfPoints: fraction,
    smoothness: fraction,
    pointiness: fraction,
    lightColor: { type: String, default: '#4FC1E9' },
    darkColor: { type: String, default: '#3BAFDA' },
  },
  'ui-badge.BadgeMetadataSchema',
)

/**
 * The look's default is text, as stored looks are: '{}' is parsed, and the inner schema then fills
 * in every default.
 */
export const BadgeSchema = build(
  ContentItemSchema.extend({
    id: String,
    lastUpdatedOn: Number,
    badgeAssigned: Boolean,
    badgeImageData: String,
    badgeText: String,
    points: { type: Number, default: 0 },
    parentCategoryObjectId: String,
    badgeMetadata: { type: BadgeMetadataSchema, default: '{}' },
  }),
  'ui-badge.BadgeSchema',
)

export type BadgeMetadata = RecordOf<typeof BadgeMetadataSchema>
export type Badge = RecordOf<typeof BadgeSchema>
