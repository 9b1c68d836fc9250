import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import type { UserType } from './users.ts'

/** What the roles "Teacher" and "Student" begin with. */
export const DEFAULT_PERMISSIONS: Readonly<Record<UserType, readonly PermissionCode[]>> = {
  STAFF: [
    'LESSON_ACCESS',
    'ASSESSMENT_ACCESS',
    'CLASS_MANAGE',
    'TEACHER_ASSIGNMENT_ACCESS',
    'ITEM_BANK_ACCESS',
    'RUBRIC_ACCESS',
    'BADGE_ACCESS',
    'COMMUNITY_SHARE',
    'MICRO_COMMUNITY_MANAGE',
    'PERFORMANCE_BAND_REPORT',
    'ITEM_ANALYSIS_REPORT',
    'USAGE_REPORT',
    'REPORT_FILTER_CLASS',
  ],
  STUDENT: ['LESSON_ACCESS', 'STUDENT_CLASS_JOIN', 'STUDENT_ASSIGNMENT_ACCESS', 'NOTES_ACCESS'],
}
