/** What is said in a class session, by pages and by the server. */
export const SESSION_MESSAGE_TYPES = {
  ASSESSMENT_END: 'assessmentEnd',
  ASSESSMENT_START: 'assessmentStart',
  ASSESSMENT_STARTED: 'assessmentStarted',
  ASSESSMENT_STOP: 'assessmentStop',
  CURRENT_QUESTION: 'currentQuestion',
  DEVICE_HIDE_CARD: 'DEVICE_HIDE_CARD',
  DEVICE_JOIN: 'join',
  DIALOG_SHOW: 'dialogShow',
  END_STUDENT_ASSESSMENT: 'endStudentAssessment',
  GROUPS_UPDATED: 'groupsUpdated',
  HEAVY: 'heavy',
  POLL_RESPONSE_SAVED: 'pollResponseSaved',
  POLL_STOP: 'pollStop',
  POLL_UNRESPONDED_USERS: 'pollUnRespondedUsers',
  QUESTION_GET: 'questionGet',
  QUESTION_RESPONSE: 'questionResponse',
  QUESTION_SET_REVIEW: 'questionSetReview',
  QUESTION_START: 'questionStart',
  QUESTION_STOP: 'questionStop',
  SESSION_DISCONNECT: 'disconnect',
  SESSION_PAUSE: 'pause',
  SESSION_RESUME: 'resume',
  SESSION_SYNC: 'sessionSync',
  SHOW_CARD: 'showCard',
  STUDENT_RESPONSE: 'studentResponse',
  USERS_UPDATED: 'usersUpdated',
} as const

export type SessionMessageType = (typeof SESSION_MESSAGE_TYPES)[keyof typeof SESSION_MESSAGE_TYPES]

/** How the server tells presenters that a learner has come or gone. */
export const SESSION_ACTIONS = { REGISTER: 'register', UNREGISTER: 'unregister' } as const

/** Why somebody isn't let into a session, or can't start one. */
export const SESSION_REFUSALS = {
  notActive: 'error.sessionCode.notActive',
  nameInUse: 'username.already.inuse',
  badName: 'error.session.name',
  full: 'error.session.full',
  needsSignIn: 'error.class.requires.authentication',
  removed: 'error.session.removed',
  tooMany: 'error.concurrent.sessions.exceeded',
} as const

/** The most characters of a name that a learner types. */
export const LONGEST_LEARNER_NAME = 40

/** What a code leads to, as everybody may know it. */
export interface SessionRoster {
  sessionCode: string
  /** None for a session without a class. */
  className: string | null
  /** The classmates who can't sign in, and so choose their name from a list. */
  students: { id: string; name: string }[]
  /** Joining puts the signed-in student on the class's list. */
  isNewcomer?: boolean
}

/** What a page needs to take part. */
export interface JoinResult {
  sessionToken: string
  sessionCode: string
  /** Names the member, also to teachers and in records. It proves nobody. */
  userToken: string
  /** Proves a learner's device to the event bus, whose connections bring no cookie. */
  collaborationToken?: string
  userName: string
  mode: string
  userGroups: string[]
  section: { id: string | null; title: string | null; rosterType: string | null }
  lessonName?: string
  sourceSystem: string
  /** A guest of this name has been there before at this device: it may have been another child. */
  isBack?: boolean
}

/** Another teacher's session with the same class, and what runs in it. */
export interface ColleagueSession {
  sessionToken: string
  sectionId: string | null
  sectionName: string | null
  teacherName: string
  assessmentName?: string
  isPolling?: boolean
}

/** A class before which a lesson was presented earlier. */
export interface EarlierSession {
  id: string
  /** None for a session without a class. */
  className: string | null
  /** When its first poll on this lesson was asked. */
  startedAt: number
}

export interface Joining {
  userName: string
  sessionCode: string
  mode?: string
  deviceName?: string
  deviceType?: string
  sourceSystemUserId?: string
  /** Not the guest of the same name who has been there before at this device. */
  isNewcomer?: boolean
}

export interface ConnectedUser {
  userToken: string
  userName: string
  mode?: string
  deviceName?: string
  deviceType?: string
  userId?: string | null
  /** The student's id in the class list, or a guest's own. */
  sourceSystemUserId?: string | null
  /** The device has gone, and somebody asks for the name at another one. */
  isAway?: boolean
}

/** The class of a session, as its presenters read it. Without a class the lists are empty. */
export interface SectionInfo {
  id?: string
  title?: string
  description?: string
  roster: { id: string; firstname?: string; middlename?: string; lastname?: string }[]
  grouping: { id: string; name?: string; groups: { id: string; name?: string; students: { id: string }[] }[] }[]
}

export interface UserAssessmentState {
  assessmentId?: string
  assessmentToken?: string
  assessmentTokenStatus?: string
  studentAssessmentToken?: string
  studentAssessmentTokenStatus?: string
}

/** What a page that comes later has missed: the running poll, else the running assessment, else the last card. */
export interface UserSessionStatus {
  paused: boolean
  /** The poll's JSON in packed pieces; the empty text while none runs. */
  compressedPollData: string[] | ''
  userAssessmentStateDTO: UserAssessmentState
  lastCard?: { clientMsgId?: string; data: unknown }
}

/** A poll or an answer without a presenter's version travels whole; any other is looked up by its id. */
export function isLegacyPoll(record: object | undefined): boolean {
  return !(record && 'presenterVersion' in record && record.presenterVersion)
}
