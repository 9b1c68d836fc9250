/*
 * Sends the class page's requests, with the operation's name as the last part of the path. Methods
 * built on `bare` give what `post` gives, while those built on `whole` give an envelope whose
 * content is under `data`, so a caller has to know which kind it uses. Lists that take
 * `ListOptions` pass through `toPageQuery`, which turns the page and sort of a list into the
 * fields of the request.
 */
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import type {
  AssessmentStatus,
  AssignmentStatus,
  ClassFolder,
  ClassNode,
  ClassTree,
  DeliveredLesson,
  DeliveryDate,
  GoogleClassroomSummary,
  LiveSessionState,
  PollSessions,
  SectionRecord,
} from '#tenant-server/contract/classes.ts'
import type { Sort } from '#ui-kit/legacy/lists/ListSource.ts'

/** As a paged list asks; its pages count from 1. */
export interface ListOptions {
  /**
   * Left out, this counts as the first page.
   */
  page?: number
  pageSize?: number
  /**
   * Only the first entry is used.
   */
  sort?: Sort[]
  /**
   * Wins over the field named in `sort`.
   */
  sortField?: string
  sortDirection?: string
}

const bare = <Data>(operation: string, body: object = {}) => post<Data>(`/class/${operation}`, body)

/** The whole answer, which has its data. */
async function whole<Data>(operation: string, body: object = {}) {
  const envelope = await postForEnvelope<Data>(`/class/${operation}`, body)
  // The cast is for the compiler only and checks nothing at run time.
  return { ...envelope, data: envelope.data as Data }
}

/** What the class page and its tabs ask of the school. */
export const ClassService = {
  getClassTree: () => whole<ClassTree>('getClassTree'),
  getClassNode: (classId: string) => whole<ClassNode>('getClassNode', { classId }),
  getClassDetails: (classId: string) => whole<SectionRecord>('getClassDetails', { classId }),
  getClassCode: (classId: string) => whole<{ sessionCode: string }>('getClassCode', { classId }),
  // `ClassAddEditView` shows the answer in place of the old code, after asking the user to
  // confirm.
  getNewClassCode: (classId: string) => whole<{ sessionCode: string }>('getNewClassCode', { classId }),
  saveClassDetails: (section: Partial<SectionRecord>) => bare<SectionRecord>('saveClassDetails', section),
  duplicateClass: (classId: string, title: string) => whole<SectionRecord>('duplicateClass', { classId, title }),
  /** Refused when the class has got or lost other teachers, by which it is left or deleted. */
  deleteClass: (classId: string, coTeacherClass: boolean) => bare('deleteClass', { classId, coTeacherClass }),
  studentEnroll: (classCode: string) => bare<ClassFolder>('studentEnroll', { classCode }),
  getSessionActiveByClassId: (classId: string) => whole<LiveSessionState>('getSessionActiveByClassId', { classId }),

  getAssessmentStatusList: (count: string, classId?: string) =>
    bare<AssessmentStatus[]>('getAssessmentStatusList', { count, classId }),
  // `false` stands for no filter by class or status and is turned into undefined, as an empty
  // string is.
  getAssignmentStatusList: (
    classId: string | false,
    status: string | false,
    firstIndex: number,
    count: number,
    sortDirection: string,
    sortField: string,
  ) =>
    bare<AssignmentStatus[]>('getAssignmentStatusList', {
      classId: classId || undefined,
      status: status || undefined,
      firstIndex,
      count,
      sortDirection,
      sortField,
    }),
  getClassAssessments: (classId: string, studentId = '', options: ListOptions = {}) =>
    whole<{ assessments?: AssessmentStatus[] }>('getClassAssessments', { classId, studentId, ...toPageQuery(options) }),
  getClassAssignments: (classId: string, options: ListOptions = {}) =>
    whole<AssignmentStatus[]>('getClassAssignments', { classId, ...toPageQuery(options) }),

  // Of the sort, only the direction is sent; the field has no effect here.
  getDeliveredLessons: (classId: string, sort?: Sort) =>
    bare<DeliveredLesson[]>('getDeliveredLessons', { classId, sortDirection: sort?.dir }),
  getDeliveredDatesForLesson: (classId: string, lessonId: string) =>
    bare<DeliveryDate[]>('getDeliveredDatesForLesson', { classId, lessonId }),
  deleteDeliveredLesson: (classId: string, lessonId: string) => bare('deleteDeliveredLesson', { classId, lessonId }),
  /** The sessions with polls: of a class, or the teacher's own without one, with the assessments given without a class. */
  getSessions: (classId?: string, sort?: Sort) =>
    bare<PollSessions>('getSessions', { classId, sortDirection: sort?.dir }),
  deletePolls: (sessionId: string) => bare('deletePolls', { sessionId }),
  /** Its pages count from 0. */
  getNotebooks: (classId: string, pageNumber: number, pageSize: number) =>
    whole<object[]>('getNotebooks', { classId, pageNumber, pageSize }),

  importGoogleClassrooms: (classIds?: string[]) => bare<string>('importGoogleClassrooms', { classIds }),
  getGoogleClassroomSummary: () => bare<GoogleClassroomSummary>('getGoogleClassroomSummary'),
  // `whenJobComplete` asks this again three seconds after each answer until it reads COMPLETED or
  // FAILED; any other text counts as still running.
  getGoogleClassroomImportStatus: (jobId: string) => bare<string>('getGoogleClassroomImportStatus', { jobId }),
}

/**
 * Lists count pages from 1 and the request from 0, so page 3 is sent as 2 and a missing page as 0.
 * Field and direction are settled separately: `sortField: 'title'` with a sort of `{ field:
 * 'date', dir: 'desc' }` asks for `title` in the direction `desc`. Without either source they stay
 * undefined.
 */
function toPageQuery({ page = 1, pageSize, sort: [first] = [], sortField, sortDirection }: ListOptions) {
  return {
    pageNumber: page - 1,
    pageSize,
    sortField: sortField ?? first?.field,
    sortDirection: sortDirection ?? first?.dir,
  }
}
