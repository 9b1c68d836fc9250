import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { build } from '#foundation/records/Schema.ts'
import { ContentItemSchema } from '#foundation/records/SharedSchemas.ts'
import type { Catalogued, Question, RefCode } from '../../model/Question.ts'

export const ActivityBankSchema = build(
  ContentItemSchema.extend({
    objectType: { type: String, default: OBJECT_TYPES.ACTIVITYBANK },
    parentCategoryObjectId: String,
  }),
)

export interface ActivityBank extends Catalogued {
  /** Temporary until the bank is saved. */
  id: string
  objectId?: string
  /** Its entry in the drive. */
  categoryObjectId?: string
  parentCategoryObjectId?: string
  name?: string
  description?: string
  regions?: RefCode[]
  activityCount?: number
  editAccess?: boolean
  isProtected?: boolean
}

/** A question as the search finds it. */
export interface FoundQuestion extends Question {
  /** Of the bank or the assessment that holds it. */
  activityBankName?: string
}
