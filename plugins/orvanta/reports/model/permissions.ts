/*
 * Decides by the signed-in user's permissions which reports, filter fields and comparisons are
 * offered. Comparisons pass through the field check, so a dimension disappears along with the
 * field it maps to.
 */
import { UserStore } from '#foundation/users/UserStore.ts'
import type { Dimension } from '#tenant-server/contract/reports.ts'
import { type FilterField, REPORT_CONSTANTS, type ReportKind } from './REPORT_CONSTANTS.ts'

const { REPORTS, FIELD_NAMES, COMPARE_USAGE_BY } = REPORT_CONSTANTS

const FIELD_OF: Record<Dimension, FilterField['name']> = {
  SCHOOL: FIELD_NAMES.SCHOOLS,
  TEACHER: FIELD_NAMES.TEACHERS,
  COURSE: FIELD_NAMES.CLASS_CODE,
  CLASS: FIELD_NAMES.CLASS_CODE,
}

export function offeredKinds(): ReportKind[] {
  return (Object.keys(REPORTS) as ReportKind[]).filter((kind) => UserStore.hasPermission(REPORTS[kind].PERMISSIONS))
}

/**
 * A field without a permission of its own is offered to everyone, one that the kind doesn't list
 * to nobody.
 */
export function offersField(kind: ReportKind, name: FilterField['name']): boolean {
  const field = REPORTS[kind].fields.find((one) => one.name === name)
  return field !== undefined && (!field.permission || UserStore.hasPermission(field.permission))
}

export function offeredDimensions(): Dimension[] {
  return Object.values(COMPARE_USAGE_BY).filter((dimension) => offersField('platformUsage', FIELD_OF[dimension]))
}
