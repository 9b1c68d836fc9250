import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'

/** What somebody needs to make and change things of a kind. Kinds that aren't named need no permission of their own. */
export const BUILDER_PERMISSIONS: Readonly<Partial<Record<string, PermissionCode>>> = {
  LESSON: 'LESSON_ACCESS',
  ASSIGNMENT: 'TEACHER_ASSIGNMENT_ACCESS',
  ASSESSMENT: 'ASSESSMENT_ACCESS',
  ACTIVITYBANK: 'ITEM_BANK_ACCESS',
  RUBRIC: 'RUBRIC_ACCESS',
  BEHAVIORAL_BADGE: 'BADGE_ACCESS',
}
