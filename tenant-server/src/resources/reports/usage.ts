/*
 * Counts what teachers have done in a period, as totals compared with another period, as series
 * for a chart or as ranked tables. The three exported functions start from openUsage, which checks
 * the filter once and returns a function that lists uses by type and period. That function reads
 * rows through a query shared by all types, drops those the caller may not see, attaches their
 * school, teacher, course and class, and then applies the filter. Rights are thus settled before
 * anything is counted, and a new report should take its uses from there too.
 */
import { REPORT_CONSTANTS } from '#reports/model/REPORT_CONSTANTS.ts'
import type {
  Dimension,
  Named,
  Unit,
  UsageDetailRow,
  UsageDetails,
  UsageHeader,
  UsageSeries,
  UsageType,
} from '../../../contract/reports.ts'
import { compareNames } from '../../http/compareNames.ts'
import type { Asking } from '../classes/rights.ts'
import { findSchoolsOf, listSchools } from '../schools/records.ts'
import { delta } from './figures.ts'
import { type Calendar, listIntervals } from './intervals.ts'
import { type Period, soFar } from './period.ts'
import { listOpenClasses, listStaff, readsAll, requireNamed } from './rights.ts'

/** One session, lesson, assessment, poll or assignment, and whose it is. */
interface Use extends Record<Dimension, Named[]> {
  /**
   * In milliseconds, as the bounds of periods and intervals are; the chart divides by 1000 for its
   * labels.
   */
  at: number
}

/**
 * The ids are all of the one dimension, so a filter can't mix classes with teachers.
 */
export interface UsageFilter {
  dimension: Dimension
  /** None: all that are open to the caller. */
  ids: readonly string[]
}

type Call = Asking & { now: number }

/**
 * Each query must give the same four columns, at, teacherId, former and classId, because listUses
 * wraps it as a subquery and reads them by name. Idle sessions and previews of assessments are
 * left out here, so they count nowhere.
 */
const SOURCES: Record<UsageType, string> = {
  SESSION:
    'SELECT started_at AS at, teacher_id AS teacherId, former_teacher AS former, class_id AS classId FROM session_tracker WHERE NOT is_idle',
  LESSON: `SELECT delivered_at AS at, teacher_id AS teacherId, former_teacher AS former, class_id AS classId
    FROM delivered_lesson JOIN session_tracker ON id = tracker_id`,
  ASSESSMENT:
    "SELECT delivered_at AS at, owner_id AS teacherId, former_teacher AS former, class_id AS classId FROM delivery WHERE kind != 'PREVIEW'",
  POLL: 'SELECT started_at AS at, teacher_id AS teacherId, former_teacher AS former, class_id AS classId FROM poll',
  ASSIGNMENT:
    'SELECT start_date AS at, teacher_id AS teacherId, former_teacher AS former, class_id AS classId FROM assignment_tracker',
}

/**
 * Both periods go through the same filter and rights, so the difference comes from the uses alone.
 * The rights are read once for all five types.
 */
export function compareUsage(call: Call, filter: UsageFilter, period: Period, comparison: Period): UsageHeader {
  const { listUses } = openUsage(call, filter)
  const compare = (type: UsageType) => {
    const [count, comparisonCount] = [listUses(type, period).length, listUses(type, comparison).length]
    return { count, comparisonCount, delta: delta(count, comparisonCount) }
  }
  return {
    sessions: compare('SESSION'),
    lessons: compare('LESSON'),
    assessments: compare('ASSESSMENT'),
    polls: compare('POLL'),
    assignments: compare('ASSIGNMENT'),
  }
}

/**
 * Gives one series for each named id, also when it has no uses and its values are all zero, or a
 * single series for everything when none is named.
 */
export function chartUsage(
  call: Call,
  filter: UsageFilter,
  type: UsageType,
  period: Period,
  { unit, ...calendar }: Calendar & { unit: Unit },
): UsageSeries[] {
  const { named, listUses } = openUsage(call, filter)
  const uses = listUses(type, period)
  const intervals = listIntervals(period, unit, calendar)
  // Intervals include their start and exclude their end, so a use on a boundary counts once. A
  // week is labelled by its first and last second: from 7000 until 12000 gives "7,11". Other units
  // are labelled by the start alone.
  const toSeries = (id: string, own: readonly Use[]) => ({
    id,
    values: intervals.map(({ from, until }) => ({
      x: unit === 'WEEK' ? `${from / 1000},${until / 1000 - 1}` : String(from / 1000),
      y: own.filter(({ at }) => at >= from && at < until).length,
    })),
  })
  if (named.length === 0) return [toSeries(REPORT_CONSTANTS.FILTER_ALL, uses)]
  const usesOf = (id: string) => uses.filter((use) => use[filter.dimension].some((owner) => owner.id === id))
  return named.map(({ id }) => toSeries(id, usesOf(id)))
}

/**
 * One list of uses feeds all four tables, whichever dimension the filter is of. A use without a
 * class adds nothing to the courses and classes, so the sums of the tables can differ.
 */
export function detailUsage(
  call: Call,
  filter: UsageFilter,
  type: UsageType,
  period: Period,
  { pageNumber, pageSize }: { pageNumber: number; pageSize: number },
): UsageDetails {
  const uses = openUsage(call, filter).listUses(type, period)
  const tallyOf = (dimension: Dimension) => tally(uses.flatMap((use) => use[dimension]))
  const [schools, courses, classes, teachers] = [
    tallyOf('SCHOOL'),
    tallyOf('COURSE'),
    tallyOf('CLASS'),
    tallyOf('TEACHER'),
  ]
  // Pages count from 0: page 1 of size 20 holds rows 20 to 39. The totals are taken from the full
  // tables, so they don't change with the page.
  const pageOf = (rows: UsageDetailRow[]) => rows.slice(pageNumber * pageSize, (pageNumber + 1) * pageSize)
  return {
    schools: pageOf(schools),
    courses: pageOf(courses),
    classes: pageOf(classes),
    teachers: pageOf(teachers),
    totals: { schools: schools.length, courses: courses.length, classes: classes.length, teachers: teachers.length },
  }
}

/** Checks the filter, and gives what it names and the way to the uses that pass it and are open to the caller. */
function openUsage(call: Call, { dimension, ids }: UsageFilter) {
  const { db, user, now } = call
  const named = requireNamed(call, 'usage', dimension, ids)
  // An empty set lets every owner pass. A use that has no owner in the filter's dimension still
  // drops out, since there is nobody to match: by CLASS, a session without a class isn't counted
  // even when no id is named.
  const wanted = new Set(named.map(({ id }) => id))
  const classes = new Map(listOpenClasses(call, 'usage').map((one) => [one.id, one]))
  const staff = new Map(listStaff(call).map((teacher) => [teacher.id, teacher]))
  const schools = new Map(listSchools(db).map(({ id, name }) => [id, { id, name }]))
  const ownSchools = new Map<string, Named | undefined>()
  // Remembers the school found for a teacher, so that many uses by one teacher don't repeat the
  // query.
  const ownSchoolOf = (id: string) => ownSchools.get(id) ?? ownSchools.set(id, findSchoolsOf(db, id)[0]).get(id)
  const isAll = readsAll(call, 'usage')

  const listUses = (type: UsageType, period: Period): Use[] => {
    const { from, until } = soFar(period, now)
    // A missing teacher becomes an empty string, so the lookups below get a string in any case.
    const sql = `SELECT at, coalesce(teacherId, '') AS teacherId, former, classId FROM (${SOURCES[type]}) WHERE at >= ? AND at < ?`
    // A use in a class is visible if that class is open to the caller, whoever taught it. One
    // without a class is visible to its own teacher and to those who read everything.
    return db
      .all<{ at: number; teacherId: string; former: string | null; classId: string | null }>(sql, from, until)
      .filter(({ teacherId, classId }) => (classId ? classes.has(classId) : isAll || teacherId === user.id))
      .map(({ at, teacherId, former, classId }) => {
        const section = classes.get(classId ?? '')
        // A former teacher is known by name alone, so the name serves as the id too; two of the
        // same name share a row.
        const TEACHER = listed(former ? { id: former, name: former } : staff.get(teacherId))
        // Each counts once, without a class for the first of the teacher's schools.
        const SCHOOL = listed(schools.get(section?.schoolId ?? '') ?? ownSchoolOf(teacherId))
        return { at, SCHOOL, TEACHER, COURSE: listed(section?.course), CLASS: listed(section) }
      })
      .filter((use) => use[dimension].some(({ id }) => wanted.size === 0 || wanted.has(id)))
  }
  return { named, listUses }
}

/**
 * Counts by id, so owners of the same name stay apart. The highest count comes first, and equal
 * counts are sorted by name.
 */
function tally(owners: readonly Named[]): UsageDetailRow[] {
  const rows = new Map<string, UsageDetailRow>()
  for (const { id, name } of owners) rows.set(id, { id, name, count: (rows.get(id)?.count ?? 0) + 1 })
  const byName = (a: Named, b: Named) => compareNames(a.name, b.name)
  return [...rows.values()].sort((a, b) => b.count - a.count || byName(a, b))
}

/**
 * Turns an owner that may be missing into a list of one or none, so callers can use flatMap and
 * some without testing for it.
 */
const listed = (owner?: Named) => (owner ? [owner] : [])
