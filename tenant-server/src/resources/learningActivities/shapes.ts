/*
 * Says what a sent activity must look like and derives the types from those same fields, so that
 * check and type cannot drift apart. The name and the other fields of the drive entry are left out
 * of the content.
 */
import { z } from 'zod'
import { ACTIVITY_CONSTANTS } from '#activities/ACTIVITY_CONSTANTS.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { loadedOn } from '../../http/fields.ts'
import { PROPERTY_FIELDS } from '../drive/core/properties.ts'
import { entryName } from '../drive/fields.ts'

const { ROWS, COLUMNS } = ACTIVITY_CONSTANTS.TABLE

const pictureId = z.string().max(100).nullish()

/**
 * Rows and columns count from 0, so the table's sizes themselves are already out of range.
 */
const ITEM = z.object({
  sortSeq: z.int().min(0).lt(ROWS),
  columnNumber: z.int().min(0).lt(COLUMNS),
  text: z.string().max(2000).nullish(),
  resourceId: pictureId,
})

/** An activity as builders send it and files hold it. */
export const ACTIVITY_FIELDS = {
  ...PROPERTY_FIELDS,
  lastUpdatedOn: loadedOn,
  name: entryName,
  activityType: z.enum(ACTIVITY_CONSTANTS.GAME_TYPES),
  activityItemDTOs: z.array(ITEM).max(10_000).default([]),
  theme: z.string().max(50).nullish(),
  metadata: z.string().max(500_000).refine(isObjectText).nullish(),
  backgroundResourceId: pictureId,
}

export type SentActivity = z.output<z.ZodObject<typeof ACTIVITY_FIELDS>>

/** What an activity holds beside that of its entry. */
export type Content = Pick<
  SentActivity,
  'activityType' | 'activityItemDTOs' | 'theme' | 'metadata' | 'backgroundResourceId'
>

/**
 * Text that does not parse would throw, which counts as refused here, so zod reports it like any
 * other bad field.
 */
function isObjectText(text: string): boolean {
  try {
    return isPlainObject(JSON.parse(text))
  } catch {
    return false
  }
}
