/*
 * Searches the teachers, classes, schools and courses that a report can be filtered by, and saves,
 * lists and deletes the reports that keep such filters. The searches whose names end in Multi may
 * put an entry for all of a dimension before what was found. Most of the searches go through find,
 * which asks for one large page, so callers get the whole list at once.
 */
import { fold } from '#foundation/locale/fold.ts'
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { Dimension, Named, SavedReport } from '#tenant-server/contract/reports.ts'
import { courseName } from '../model/courseName.ts'
import { getDateRanges } from '../model/dateRanges.ts'
import { REPORT_CONSTANTS } from '../model/REPORT_CONSTANTS.ts'
import { allOption, type Entry } from '../model/ReportFilters.ts'
import { schoolSchema, slimCourseSchema, slimSectionSchema, teacherSchema } from '../model/reportSchemas.ts'
import type { SavedReportRecord } from '../model/savedReport.ts'

/**
 * One page meant to hold everything, as the searches here never ask for a second.
 */
const EVERYTHING = { pageNumber: 0, pageSize: 9999 }

export interface SavedReportsQuery {
  pageNumber: number
  pageSize: number
  sortField: string
  sortDirection: 'ASC' | 'DESC'
}

/** What the filters are chosen from, and the reports that keep them. */
export const ReportFilterService = {
  getDateRanges,

  findTeachers,
  findCourses: (searchString: string) => findCourses('/report/findCourses', searchString),
  findSectionsByCode: (searchString: string) => find('/report/findSectionsByCode', slimSectionSchema, { searchString }),
  // Gives its list inside an object, under data, unlike the searches beside it. It is asked with
  // the teacher as the schema shapes it, not with a text.
  findSectionsByTeacher: async (teacher: Entry) => ({
    data: await find('/report/findSectionsByTeacher', slimSectionSchema, teacherSchema(teacher)),
  }),

  findTeachersMulti: async (text: string) => withAllOption('TEACHER', text, await findTeachers(text)),

  async findSectionsByCodeMulti(searchString: string): Promise<Entry[]> {
    const data = { searchString, ...EVERYTHING }
    const found = await RestClient.get<Entry[]>({ url: '/report/section/slim', data, schema: [slimSectionSchema] })
    return withAllOption('CLASS', searchString, found)
  },

  async findSchoolsMulti(keywords: string): Promise<Entry[]> {
    // Without keywords there is no request and no entry for all schools either, whereas the other
    // Multi searches still run with an empty text.
    if (!keywords) return []
    const found = await find('/school/findSchoolsByKeywords', schoolSchema, { keywords, pageSize: 100 })
    return withAllOption('SCHOOL', keywords, found)
  },

  findCoursesMulti: async (searchString: string) =>
    withAllOption('COURSE', searchString, await findCourses('/report/findCoursesMulti', searchString)),

  /** The school's server knows a kind by its key. */
  saveFilters(record: SavedReportRecord): Promise<SavedReport> {
    // Looks up the key by its value, as the record holds the value that the client uses. A kind
    // that isn't among REPORT_NAMES would be sent with reportType undefined.
    const named = Object.entries(REPORT_CONSTANTS.REPORT_NAMES).find(([, kind]) => kind === record.reportType)
    return post('/report/saveFilters', { ...record, reportType: named?.[0] })
  },

  findSavedReports: (query: SavedReportsQuery) => postForEnvelope<SavedReport[]>('/report/findSavedReports', query),
  deleteSavedReport: (id: string) => post('/report/deleteSavedReport', { id }),
}

async function findTeachers(searchString: string): Promise<Entry[]> {
  const found = await find<{ id: string; firstName?: string }>('/staff/search', teacherSchema, { searchString })
  // The full name is put together here from the parts that the server sends.
  return found.map((teacher) => ({ ...teacher, fullName: formatUserFullname(teacher) }))
}

/** The school knows their English names alone. */
async function findCourses(url: string, searchString: string): Promise<Entry[]> {
  // The search text isn't sent: all courses are fetched, given their names in the user's language
  // and filtered here, so that the user can search by the names they see.
  const found = await find<Named>(url, slimCourseSchema, {})
  const named = found.map((course) => ({ ...course, name: courseName(course.name) }))
  // Each word must occur somewhere in the name, in any order: "5 math" finds "Math Grade 5". An
  // empty text leaves one empty word, which every name includes, so all courses are returned.
  const words = fold(searchString).split(/\s+/)
  return named.filter(({ name }) => words.every((word) => fold(name).includes(word)))
}

function find<Found = Entry>(
  url: string,
  schema: typeof schoolSchema | typeof slimSectionSchema | typeof teacherSchema,
  asked: object,
): Promise<Found[]> {
  // What is asked goes last and so can override the page: the search for schools sets its own
  // pageSize of 100.
  return RestClient.post<Found[]>({ url, data: JSON.stringify({ ...EVERYTHING, ...asked }), schema: [schema] })
}

function withAllOption(dimension: Dimension, text: string, found: Entry[]): Entry[] {
  // The entry for all is offered only if its label fits the text too, and then stands first. With
  // a label "All classes" the text "class" brings it up and "biology" doesn't; an empty text
  // always does.
  const all = allOption(dimension)
  return fold(all.label ?? '').includes(fold(text)) ? [all, ...found] : found
}
