/** Where the school's REST calls live on its server. */
export const REST_ROOT = '/fundara'

/** Where a server that is started for development can be made to fail. */
export const DEVELOPMENT_ROOT = '/__dev'

/** Where pages go to work together with others: the sign-in for it and the event bus. */
export const COLLABORATION_ROOT = `${REST_ROOT}/collaboration`

/** The event bus below the collaboration root, and the address on it to which a page proves whom it speaks for. */
export const EVENT_BUS = { path: '/eventbus', login: 'bus.login' } as const

/** Where the web application lives. */
export const WEB_ROOT = '/orvanta/'

/** What every page asks as soon as it starts, and the element in which its document brings the answers. */
export const START_ANSWERS = {
  element: 'orvanta-start-answers',
  questions: ['POST /login/user', 'POST /config/findTenantFeatureDetails', 'GET /request/headers'],
} as const

/** The short address that a teacher writes on the board, and the page that it leads to. */
export const STUDENT_ENTRANCE = { path: '/student', page: `${WEB_ROOT}#!/roster` }

/** As students type it. */
export const entranceOf = (schoolUrl: string) => schoolUrl.replace(/^https?:\/\//, '') + STUDENT_ENTRANCE.path

/** The form that the school draws there, in which a student types before the application has come. */
export const DRAWN_ENTRANCE = 'orvanta-drawn-entrance'

/** Holds what was typed there when the page has to load once more. */
export const TYPED_CODE = 'orvanta.typedCode'

/** The bytes that an uploaded file may have. */
export const LARGEST_UPLOAD = 100 * 1024 * 1024

/** Those of a lesson's, an activity's or an assessment's file, which brings along all the films that it shows. */
export const LARGEST_ARCHIVE = 2000 * 1024 * 1024

/**
 * What pages tell of a request: a key by which it is known when it comes again, the user for whom they were opened, and
 * the time of the save that the user has agreed to replace.
 */
export const REQUEST_HEADERS = {
  key: 'Idempotency-Key',
  user: 'Orvanta-User',
  replaced: 'Replaced-Save',
  /** How many milliseconds ago a change was wished that had to wait, or goes out again. */
  age: 'Request-Age',
} as const

/** In place of a user: the page is a guest's, whoever has signed in at the device since. */
export const NOBODY = 'nobody'

/** In which every answer tells the school's time, and the element of the start answers too. */
export const SCHOOL_TIME = { header: 'School-Time', attribute: 'data-school-time' } as const

/** Of a refusal by `savedMeanwhile`: the save that would have been undone. */
export interface LaterSave {
  lastUpdatedOn: number
  /** Nobody, when their account is gone. */
  lastUpdatedBy?: string
}

/** Keys of refusals on which the clients act by themselves instead of showing a text. */
export const MESSAGE_KEYS = {
  notLoggedIn: 'NOT_LOGGED_IN',
  sessionInvalid: 'SESSION_INVALID',
  accessDenied: 'error.access.denied',
  fileTooLarge: 'error.file.size',
  fileOfWrongType: 'error.file.type',
  notImplemented: 'error.not.implemented',
  badCredentials: 'error.login.bad.credentials',
  accountInactive: 'error.login.account.inactive',
  wrongRole: 'error.login.wrong.role',
  termsNotAccepted: 'error.login.terms.conditions',
  savedMeanwhile: 'error.saved.meanwhile',
  /** The disk of the school is full. */
  noRoom: 'error.no.room',
  /** What was to be deleted has something in it that its deleter hasn't seen. */
  changedSince: 'lesson.error.changedSince',
  folderExists: 'drive.errors.duplicateFolderName',
} as const
