/*
 * Decides what the user may do with a class, from permissions, the enabled features and the
 * section's own record. The rules are functions, so each call reads the current user and
 * configuration.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { GOOGLE_PROVIDER, type SectionRecord } from '#tenant-server/contract/classes.ts'

/**
 * Any field may be absent. A missing provider, roster type or editable flag simply makes the
 * checks on it false.
 */
type Section = Partial<SectionRecord>

export const mayManageClasses = () => UserStore.hasPermission('CLASS_MANAGE')

export const mayCreateClass = () => mayManageClasses() && !takesOnlySystemLists()

export const mayJoinClass = () => UserStore.hasPermission('STUDENT_CLASS_JOIN') && !takesOnlySystemLists()

/**
 * True when SIS is enabled and the student roster is not; creating and joining are then both
 * refused, whatever the permissions.
 */
export const takesOnlySystemLists = () => AppConfig.isSISEnabled() && !AppConfig.isStudentRosterEnabled()

export const isGoogleClass = ({ externalProvider }: Section) => externalProvider?.name === GOOGLE_PROVIDER

export const isStudentGenerated = ({ rosterType }: Section) => rosterType?.id === ROSTER_TYPES.STUDENT

export const isTeacherGenerated = ({ rosterType }: Section) => rosterType?.id === ROSTER_TYPES.TEACHER

/** No other system keeps it. */
export const isHandKept = (section: Section) => Boolean(section.editable) && !isGoogleClass(section)

export const mayAddStudents = (section: Section) =>
  mayManageClasses() && AppConfig.isTeacherRosterEnabled() && isTeacherGenerated(section) && isHandKept(section)

export const mayInviteParents = (section: Section) =>
  mayManageClasses() &&
  AppConfig.isParentServiceEnabled() &&
  AppConfig.isCloudEnabled() &&
  !AppConfig.isSISEnabled() &&
  isStudentGenerated(section)

/**
 * An empty list falls through to the stored count, too: no studentDTOs and a studentsCount of 12
 * give 12, and with both missing the result is 0.
 */
export const countStudents = ({ studentDTOs, studentsCount = 0 }: Section) => studentDTOs?.length || studentsCount
