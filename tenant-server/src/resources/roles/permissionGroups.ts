/*
 * Sorts permission codes into named groups and turns stored codes into permissions with names. The
 * groups and their order come from the English configuration, while the table here says which
 * codes belong to each. The flat list made from the groups then serves every lookup, so a code
 * that is in no group can't be returned.
 */
import {
  type PermissionCode,
  POSSIBLE_PERMISSIONS,
  STUDENT_PERMISSIONS,
} from '#foundation/constants/PERMISSION_CODES.ts'
import config from '#strings/en-US/config.json' with { type: 'json' }
import type { Permission, PermissionGroup } from '../../../contract/setup.ts'

const { groups, names } = config.permissions

/**
 * The keys must equal the group ids in the configuration. A group there without an entry here
 * receives the leftover codes.
 */
const GROUPED: Record<string, readonly PermissionCode[]> = {
  teaching: [
    'LESSON_ACCESS',
    'ASSESSMENT_ACCESS',
    'CLASS_MANAGE',
    'TEACHER_ASSIGNMENT_ACCESS',
    'ITEM_BANK_ACCESS',
    'RUBRIC_ACCESS',
    'BADGE_ACCESS',
  ],
  sharing: ['COMMUNITY_SHARE', 'MICRO_COMMUNITY_MANAGE', 'COMMUNITY_ADMIN', 'WIDGET_UPLOAD'],
  learning: Object.values(STUDENT_PERMISSIONS),
  reports: [
    'PERFORMANCE_BAND_REPORT',
    'ITEM_ANALYSIS_REPORT',
    'USAGE_REPORT',
    'REPORT_FILTER_CLASS',
    'REPORT_FILTER_TEACHER',
    'REPORT_FILTER_TEACHERS',
    'REPORT_FILTER_SCHOOL',
  ],
  people: ['USER_READ', 'USER_MANAGE', 'ROLE_CRUD', 'ROSTER_VIEW_READ', 'MARKETING_REGISTRATION_MANAGE'],
  school: [
    'PERFORMANCE_BANDS_READ',
    'PERFORMANCE_BANDS_CRUD',
    'STANDARDS_ADMIN',
    'AUTHENTICATION_PROVIDER_MANAGE',
    'TENANT_CONFIGURATION_ADMIN',
  ],
}

/**
 * Staff codes that no list above names. A newly added code shows up here until it is given a
 * group.
 */
const other = POSSIBLE_PERMISSIONS.STAFF.filter((code) => !Object.values(GROUPED).flat().includes(code))

/** With their English names; pages look up their own by the ids. */
export const PERMISSION_GROUPS: PermissionGroup[] = Object.entries(groups).map(([id, name]) => ({
  id,
  name,
  permissions: (GROUPED[id] ?? other).map((code) => ({ id: code, name: names[code] })),
}))

const ALL = PERMISSION_GROUPS.flatMap(({ permissions }) => permissions)

/**
 * The result follows the order of the groups, not of the codes passed in. Unknown codes are
 * dropped without an error, and a repeated code adds nothing.
 */
export function toPermissions(codes: readonly string[]): Permission[] {
  return ALL.filter(({ id }) => codes.includes(id))
}
