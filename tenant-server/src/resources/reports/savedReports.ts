/*
 * Stores, lists and deletes report filters for the user who saved them. On saving, the criteria
 * that belong to the report type are picked, their ids are checked against what the caller may
 * read and paired with names, and the result is kept as JSON text. Listing parses that text again
 * without a new check, so names stay as they were when saved. Ownership is enforced in the SQL
 * conditions of the list and the delete.
 */
import { z } from 'zod'
import { REPORT_CONSTANTS } from '#reports/model/REPORT_CONSTANTS.ts'
import {
  CRITERIA_KEYS,
  type Criteria,
  type Dimension,
  LONGEST_REPORT_NAME,
  type Named,
  type ReportKey,
  type SavedReport,
} from '../../../contract/reports.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, selectPage } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import { type Asking, denied } from '../classes/rights.ts'
import { time } from './period.ts'
import { requireNamed } from './rights.ts'

const { REPORTS, REPORT_NAMES } = REPORT_CONSTANTS
/**
 * This spans all report types, so saving still has to check the permission of the one type that
 * was sent.
 */
const ANY_REPORT = Object.values(REPORTS).map(({ PERMISSIONS }) => PERMISSIONS)

const one = z.object({ id: line }).optional()
const several = z.array(z.object({ id })).max(1000).optional()
const ofClass = z.object({ startDate: time, endDate: time, teacher: one, section: one })
const ofUsage = z.object({
  startDate: time,
  endDate: time,
  compareStartDate: time,
  compareEndDate: time,
  teachers: several,
  sections: several,
  courses: several,
})

/**
 * Criteria are still JSON text here; toWire parses them.
 */
interface Row extends Pick<SavedReport, 'id' | 'name' | 'reportType' | 'createdOn'> {
  criteria: string
}

/** Each is private to whoever saved it. */
export const savedReports = resource({
  'POST /report/saveFilters': {
    access: ANY_REPORT,
    body: {
      name: z.string().trim().min(1).max(LONGEST_REPORT_NAME),
      reportType: z.enum(['PERFORMANCE', 'ITEM_ANALYSIS', 'PLATFORM_USAGE']),
      performanceReportCriteria: ofClass.extend({ course: one }).optional(),
      itemAnalysisReportCriteria: ofClass.optional(),
      platformUsageReportCriteria: ofUsage.optional(),
    },
    answer: (call) => {
      const { db, user, body, now, newId } = call
      const { name, reportType } = body
      if (!user.permissions.includes(REPORTS[REPORT_NAMES[reportType]].PERMISSIONS)) throw denied()
      // All three criteria fields are optional in the body. Only the one matching the report type
      // is read: it must be present, and the others are ignored.
      const sent = body[CRITERIA_KEYS[reportType]]
      if (!sent) throw refusal(400, 'error.invalid.request').at(CRITERIA_KEYS[reportType])
      const criteria = JSON.stringify(withNames(call, reportType, sent))
      const row = { id: newId(), name, reportType, createdOn: now, criteria }
      db.run(
        'INSERT INTO saved_report (id, owner_id, name, report_type, criteria, created_at) VALUES (?, ?, ?, ?, ?, ?)',
        ...[row.id, user.id, name, reportType, criteria, now],
      )
      return toWire(row)
    },
  },
  'POST /report/findSavedReports': {
    access: ANY_REPORT,
    body: pageQuery,
    // Reports created at the same moment are ordered by position, which keeps the pages stable.
    answer: ({ db, user, body }) =>
      selectPage(db, body, {
        sql: `SELECT id, name, report_type AS reportType, created_at AS createdOn, criteria
          FROM saved_report WHERE owner_id = ?`,
        values: [user.id],
        sorts: { createdOn: 'created_at', name: 'name_key(name)' },
        direction: 'DESC',
        thenBy: 'position DESC',
        toWire,
      }),
  },
  'POST /report/deleteSavedReport': {
    access: ANY_REPORT,
    body: { id },
    answer: ({ db, user, body }) => {
      // A count of 0 means there is no such row or it belongs to somebody else. isGone tells these
      // apart, so deleting twice succeeds while another user's report is refused.
      const isDeleted = db.run('DELETE FROM saved_report WHERE id = ? AND owner_id = ?', body.id, user.id) > 0
      if (!isDeleted && !isGone(db, 'saved_report', body.id)) throw denied()
      return true
    },
  },
})

/** Only of what the caller may read: else saving would tell the names of the rest. */
function withNames(asking: Asking, reportType: ReportKey, sent: Criteria<{ id: string }>): Criteria<Named> {
  const matter = reportType === 'PLATFORM_USAGE' ? 'usage' : 'scores'
  // No list stays undefined and an empty one stays empty. Of three ids with one unreadable, two
  // are saved; if none is readable, requireNamed throws.
  const nameAll = (dimension: Dimension, list?: { id: string }[]) =>
    list &&
    requireNamed(
      asking,
      matter,
      dimension,
      list.map((entity) => entity.id),
    )
  // An empty id counts as no choice. Any other is looked up as a list of one, so an unreadable id
  // is refused rather than dropped.
  const nameOne = (dimension: Dimension, entity?: { id: string } | null) =>
    entity?.id ? nameAll(dimension, [entity])?.[0] : undefined
  // The spread comes first so that the named entities replace the bare ids while the dates stay.
  // Fields left undefined vanish in JSON.stringify, so a report gains no criteria it was not sent.
  return {
    ...sent,
    teacher: nameOne('TEACHER', sent.teacher),
    section: nameOne('CLASS', sent.section),
    course: nameOne('COURSE', sent.course),
    teachers: nameAll('TEACHER', sent.teachers),
    sections: nameAll('CLASS', sent.sections),
    courses: nameAll('COURSE', sent.courses),
  }
}

function toWire({ criteria, ...row }: Row): SavedReport {
  // Nothing here changes a saved report, so its creation time also serves as its last update.
  return { ...row, lastUpdatedOn: row.createdOn, [CRITERIA_KEYS[row.reportType]]: JSON.parse(criteria) }
}
