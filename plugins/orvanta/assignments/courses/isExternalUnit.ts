import type { PathElement } from '#drive/services/DriveResource.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { Member } from '../packs/packRecords.ts'

/** Whether a unit lies elsewhere than the course. What it holds must then be copied, as links would break or be shut. */
export function isExternalUnit(unit: { sourceType?: string; path?: PathElement[] }, course: Member): boolean {
  const [theirs, ours] = [unit.path?.[0], course.drivePath?.[0]]
  if (unit.sourceType === SOURCE_TYPES.USER_COMMUNITY || theirs?.objectType !== ours?.objectType) return true
  return ours?.objectType === 'MICRO_COMMUNITY' && theirs?.id !== ours.id
}
