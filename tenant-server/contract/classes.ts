/** The `externalProvider` of a class that comes from Google Classroom. */
export const GOOGLE_PROVIDER = 'Google'

export const LONGEST_TITLE = 100
export const LONGEST_NAME = 60
/** In one request. */
export const MOST_NEW_STUDENTS = 200
export const MOST_INVITATIONS = 100

export const CLASS_REFUSALS = {
  unknownCode: 'class.refusals.unknownCode',
  noEnrolment: 'class.refusals.noEnrolment',
  notEditable: 'class.refusals.notEditable',
  rosterType: 'class.refusals.rosterType',
  dates: 'class.refusals.dates',
  groups: 'class.refusals.groups',
  /** Some of the names are those of students whom the teacher knows: each comes as a `DoubtfulName`, in `names`. */
  knownNames: 'class.refusals.knownNames',
  /** The class has got other teachers, or lost them, since the caller was asked whether to delete or to leave it. */
  otherTeachers: 'class.refusals.otherTeachers',
  googleEnrolment: 'error.student.google.classroom.enrollment.not.allowed',
  sharedStudent: 'class.refusals.sharedStudent',
  nameTaken: 'user.username.already.taken',
  parentLinked: 'error.parent.student.link.exist',
  parentAddress: 'error.parent.email.invalid',
  /** The mail server has refused these, or has stopped before them. */
  parentUnreached: 'error.parent.email.unreached',
} as const

export const GOOGLE_REFUSALS = {
  notImported: 'error.section.not.google.classroom.imported',
  /** Of one class; an import of all that finds none says `noneActive`. */
  notActive: 'error.google.classroom.section.not.active',
  noneActive: 'error.google.classroom.session.not.active',
  apiOff: 'error.google.classroom.api.not.enabled',
  notAUser: 'error.not.google.classroom.user',
  noToken: 'error.no.google.classroom.access.token',
  unknown: 'error.unknown.google.classroom.error',
} as const

export interface StudentRecord {
  id: string
  firstName: string
  lastName: string
  userName?: string
  /** The same, only of a student who shares the full name with a classmate. */
  namesakeLogin?: string | null
  displayName?: string
  /** False for an account of an outside provider, whose name and password no teacher changes. */
  editable?: boolean
  /** Joins sessions as a guest only, and never gets what is there for those who sign in. */
  hasNoSignIn?: boolean
  parentCount?: number
  profile?: { id: string; firstName: string; lastName: string; avatarPath?: string }
}

/** A student whom the teacher has listed before, or who is in the class. */
export interface KnownStudent {
  id: string
  userName: string
  /** The names of those that the teacher teaches. */
  classes: string[]
  /** In the class to which the name is to be added. */
  isHere: boolean
}

/** A typed name that students have whom the teacher knows. */
export interface DoubtfulName {
  /** Its place in the list. */
  place: number
  name: string
  /** The likeliest first. */
  students: KnownStudent[]
  /** Whom the name probably means; nobody of them when it is empty. */
  proposal: string
}

/** A typed name, and in `sameAs` the id of the student whom it means: empty for a new one, absent until the teacher is asked. */
export interface ListedName {
  firstName: string
  lastName: string
  sameAs?: string
}

/** A class; the paths call it a section. Students get it without `studentDTOs` and `inviteCode`. */
export interface SectionRecord {
  id: string
  title: string
  /** The same, with the code where another of the reader's classes has that title too. Lists show it. */
  displayName: string
  nickname?: string
  /** For a co-teacher, their own code. */
  classCode: string
  inviteCode?: string
  editable: boolean
  subject: { id?: string; title?: string }
  educationLevel: { id?: string; name?: string }
  school: { id?: string }
  rosterType: { id: string; name?: string }
  /** Days, as `formatDay` writes them. */
  startDate: string
  endDate: string
  studentsCount: number
  coTeacherClass: boolean
  externalProvider?: { name: string }
  studentDTOs?: StudentRecord[]
  /** The reader first, who alone has an address here. */
  staffDTOs?: { person: { id: string; displayName: string; email?: string } }[]
}

/** A top-level entry of the class tree. */
export interface ClassFolder {
  id: string
  type: string
  name: string
  title?: string
  sessionActive?: boolean
  classCode?: string
  sessionCodes?: string[]
  coTeacherClass?: boolean
  /** After its code was typed: the student wasn't in the class before. */
  isNew?: boolean
}

export interface ClassTree {
  folders: ClassFolder[]
  googleClassroomEnabled: boolean
  googleClassroomConnected: boolean
}

export interface ClassNode {
  folders: {
    parentCategory: string
    type: string
    name?: string
    objectId?: string
    categoryObjectId?: string
    rosterType?: string
  }[]
  showAssessments: boolean
  showAssignments: boolean
  showLessons: boolean
  showPolls: boolean
  showBadges: boolean
}

export interface TeacherSessionState {
  teacherDisplayName: string
  active: boolean
  classCode: string
}

/** One record for each teacher of a class that has several. */
export type LiveSessionState = boolean | TeacherSessionState[]

export interface Group {
  /** None until it is saved. */
  id?: string
  name: string
  description?: string
  active?: boolean
  studentGroupingId?: string
  students: StudentRecord[]
}

export interface Grouping {
  id: string
  lastUpdatedOn?: number
  name: string
  description: string
  sectionId: string
  studentGroups: Group[]
}

export interface DeliveredLesson {
  id: string
  name: string
  hasAssessment: boolean
  /** The lesson itself is gone, so that only its history is left. */
  isDeleted: boolean
  sessionTracker?: { startDate?: number }
}

export interface DeliveryDate {
  id: string
  deliveredDate: number
  teacherDisplayName: string
}

export interface PollSession {
  id: string
  /** When its first poll was asked. */
  startDate: number
  lessons?: { name: string }[]
}

export interface PollSessions {
  sessionTrackers: PollSession[]
  /** Given without a class, where none was asked for. */
  assessments?: DeliveredAssessment[]
}

export interface DeliveredAssessment {
  assessmentToken: string
  assessmentName: string
  sectionId?: string
  deliveredDate: number
  standAlone: boolean
  /** In a class session. */
  isRunning: boolean
}

export interface AssessmentCounts {
  numStudentsStartedAssessment: number
  numStudentsDeliveredAssessment: number
  /** With and without retries. */
  numCorrect: number
  numCorrectWithRetries?: number
  numToBeManuallyScored: number
  numPartlyCorrect: number
  numIncorrect: number
  numSkippedOrNotAnswered: number
  numTotalQuestions: number
}

export type AssessmentStatus = DeliveredAssessment & AssessmentCounts & { id?: string; sectionName?: string }

/** An assignment's delivery to one class. */
export interface DeliveredAssignment {
  id: string
  title: string
  sectionId: string
  dueDate?: number | null
  isClosed: boolean
  /** Somebody has turned in what has no score yet. */
  isToScore: boolean
  scorable: boolean
  groupAssignment: boolean
}

export interface AssignmentCounts {
  groupsCount: number
  studentsCount: number
  submittedScoredCount: number
  submittedNotScoredCount: number
  inProgressCount: number
  notStartedCount: number
}

export type AssignmentStatus = DeliveredAssignment & AssignmentCounts & { sectionName?: string }

/** A student's own copy of a delivered assignment. */
export interface OwnAssignment {
  id: string
  assignmentTrackerId: string
  title: string
  sectionId: string
  dueDate?: number | null
  /** "CREATED", "OPENED", "COMPLETED" or "REVIEWED". */
  status: string
  /** It was turned in, and its student has it again. */
  isGivenBack: boolean
  /** The teacher takes nothing more. */
  isClosed: boolean
  /** Once the teacher shows it. */
  score?: { given: number; most: number }
}

export interface GoogleClassroomSummary {
  importedIntoOv: number
  newGoogleClassesNotImported: number
  importedGoogleClassesNotActive: number
}

export interface Family {
  registeredParents: { globalId: string; displayName: string; email: string }[]
  pendingParents: { email: string; studentGlobalId: string }[]
}

export interface InvitationResult {
  errors: { errorMsgKeys: string[]; data: { emails: string[] } }[]
}

/** A local day as class records write it: "MM/dd/yyyy". */
export function formatDay(time: number | Date): string {
  const day = new Date(time)
  const [month, date] = [day.getMonth() + 1, day.getDate()].map((part) => String(part).padStart(2, '0'))
  return `${month}/${date}/${day.getFullYear()}`
}

/** Its local midnight; null for a text that names no day. */
export function parseDay(text = ''): number | null {
  const [month = 0, date = 0, year = 0] = text.split('/').map(Number)
  const time = new Date(year, month - 1, date).getTime()
  return formatDay(time) === text ? time : null
}

/** A new class runs for a year. */
export function yearFrom(time: number): { startDate: string; endDate: string } {
  const end = new Date(time)
  end.setFullYear(end.getFullYear() + 1)
  return { startDate: formatDay(time), endDate: formatDay(end) }
}
