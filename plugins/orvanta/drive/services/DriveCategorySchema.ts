import { build } from '#foundation/records/Schema.ts'
import { ContentItemSchema } from '#foundation/records/SharedSchemas.ts'

export const DrivePathElementSchema = build({ id: String, name: String, objectType: String })

/** An item of the drive with the folders that it lies in. Packs and courses extend it. */
export const DriveCategorySchema = build(
  ContentItemSchema.extend({ drivePath: [DrivePathElementSchema], sharedCategoryId: String }),
)
