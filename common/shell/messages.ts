import type { CaptureSource } from '#host/main/types.ts'
import type { Point, SignInChallenge } from '#host/types.ts'
import type { ConnectedUser, SectionInfo } from '#tenant-server/contract/sessions.ts'

/** What the shell's processes send each other, with the arguments of each message. */
export type Messages = {
  /** Start-up page → main: the first-run pages are done. */
  'startup-finish': []
  /** Start-up page → main: a first-run page must be seen. */
  'startup-show': []
  /** Main → wheel page: the teacher closes the wheel's window. */
  'quit-wish': []
  /** Wheel page → main. */
  'app-quit': []
  /** Main → wheel page: a file to open, "" when there is none. */
  'user-selected-file': [path: string]

  /** Main → wheel page. */
  'update-downloaded': []
  /** A page that reached its tenant → main. */
  'update-address': [address: string, automaticUpdates: boolean]

  /** Wheel page → main, answered by `wheel-setbound-done`. */
  'wheel-setbound': [size?: WindowSize, position?: Partial<Point>, animate?: boolean]
  'wheel-setbound-done': []
  /** Wheel page → main, without an answer. */
  'wheel-move': [size?: WindowSize, position?: Partial<Point>]

  /** Wheel or builder page → main. */
  'entity-open': [request: EntityOpenRequest]
  /** A web-app page → main: close my window. */
  'web-app-close': [reason: { type?: 'builder' | 'password-reset' | 'signup' }]
  /** Web-app page → main: how a provider's sign-in ended. */
  'provider-login-result': [result: ProviderLoginResult]
  /** Main → wheel page. */
  'provider-login-finish': [result: ProviderLoginResult & { providerId?: string }]
  /** Online web-app page → main. */
  'video-play': [video: { url: string }]
  /** Builder page → main. */
  'assessment-print': [page: { hash: string }]
  /** Wheel page → main → builder page. */
  'builder-command': [command: { commandType: string; commandOptions: object }]
  /** Builder page → main → the page that sent the command. */
  'builder-answer': [answer: { eventType: string; eventData: unknown }]
  /** Builder or whiteboard page → main: it begins to store a lesson, which may keep it from answering, or has ended. */
  'work-storing': [isStoring: boolean]

  /** Wheel page → whiteboard page. */
  'recognition-language': [locale: string]
  /** Whiteboard page → main. */
  'whiteboard-exit': []
  /** Main → wheel page. */
  'whiteboard-exited': []
  /** Whiteboard page → wheel page. */
  'whiteboard-ready': []
  /** Main → wheel page: the teacher has closed the whiteboard's window. */
  'whiteboard-closed': []
  /** A lesson's page → wheel page: the teacher wants to present a file. */
  'whiteboard-lesson-choose': []
  /** Whiteboard controller → whiteboard page, answered by the event `whiteboard-route-done`. */
  'whiteboard-route': [hash: string]
  /** Whiteboard controller → whiteboard page: the capture as a style's background. */
  'whiteboard-desktop-start': [background: string]
  'whiteboard-start': []
  'whiteboard-poll-results-start': []
  'polling-card-add': [card: Card]
  /** Main → wheel page: how much of a language's pack has come, from 0 to 1. */
  'language-pack-progress': [locale: string, share: number]
  /** Builder or whiteboard page → wheel page. */
  'active-card': [active: { card: Card; index: number; sender: string }]
  /** Main → wheel page: the teacher closes the builder's window, which stands until its work is settled. */
  'builder-closing': []
  /** Main → wheel page. */
  'builder-closed': []
  /** Main → wheel page: what these windows hold is to be put away, for it isn't the next teacher's. */
  'desk-clearing': [windowIds: string[]]
  /** Main → wheel page: the school's web application has opened or closed. */
  'web-app-changed': []
  /** Wheel page → main: the teacher is signed in. */
  'signed-in': []
  /** Wheel page → main: whether it can sign the last teacher in again, as far as the school has told. */
  'sign-in-kept': [isKept: boolean]

  /** A page → main: the presenter-session window is about to change its address. */
  'session-url-change': []
  /** Presenter-session page → main → the same page. */
  'results-viewer-hide': [nothing: object]
  /** A page → main → the same page. */
  'login-expired': [detail: unknown]
  /** Main → wheel page: a window's page needs an HTTP sign-in; answered by `login-challenge-answer`. */
  'login-challenge': [challenge: SignInChallenge]
  /** Sign-in pop-up → wheel page. */
  'login-popup-answer': [challengeId: string, credentials: Credentials]
  /** Sign-in pop-up, or main when the pop-up was closed → wheel page. */
  'login-popup-cancel': [challengeId: string]
  /** Wheel page → main: the user's answer to a sign-in challenge, null to give it up. */
  'login-challenge-answer': [challengeId: string, credentials: Credentials | null]

  /** Wheel page → main: PNG data URL to keep. */
  'capture-store': [dataUrl: string]
  /** Wheel page → main, answered by `capture-cropped`. */
  'capture-crop': [dataUrl: string, crop: CropRect]
  'capture-cropped': [dataUrl: string]
  /** Main → wheel page. */
  'capture-stored': []
  /** Wheel page → main, answered by `filmstrip`. */
  'filmstrip-request': [limit?: number, type?: FilmstripEntry['type']]
  filmstrip: [entries: FilmstripEntry[]]

  /** Main → wheel page: a recorder waits to begin, or to begin anew. */
  'recorder-mode': []
  /** Main → wheel page: what was recorded is gone, such as a window that was closed. */
  'recorder-mode-ended': []
  /** Wheel page → main: what the teacher asks of the recorder. */
  'recorder-start': []
  'recorder-pause': []
  'recorder-resume': []
  'recorder-stop': []
  'recorder-mode-end': []
  /** Recording timer → main, answered by ticks. */
  'recording-timer': []
  'recording-tick': [seconds: number]

  /** Any page → main: an event to count. */
  'usage-entry': [entry: UsageEntry]
  /** A page → main, answered by `serial-number`. */
  'serial-number-request': []
  'serial-number': [serialNumber: string]
}

/** Events of the window manager: every listener of every process hears them. */
export type WindowEvents = { [Name in keyof SessionRequests]: [requestId: string, ...SessionRequests[Name]] } & {
  /** Session callback service → every page that shows the session; null when it has ended. */
  'session-state': [state: SessionState | null]
  /** Session callback service → session window controller: the session is open, or there is none to be had. */
  'session-window-ready': [outcome: SessionOutcome]
  'session-answer': [requestId: string, outcome: SessionOutcome]
  /** Session window controller → session callback service: nobody waits for the answer any more. */
  'session-request-drop': [requestId: string]
  /** Main → session callback service. */
  'session-url-changing': []
  /** Main → strip: in which half of the screen it has come to stand. */
  'strip-side': [side: 'left' | 'right']

  /** A page that can't ask for a sign-in → wheel → that page. */
  'sign-in-ended': []
  'sign-in-renewed': [isSignedIn: boolean]

  'whiteboard-route-done': [hash: string, outcome: RouteOutcome]
  'whiteboard-leave': []
  'polling-cards-query': []
  'polling-cards-answer': [hasPollingCards: boolean]
  'current-card-request': []
  /** Builder and whiteboard controllers → lesson service of the named window. */
  'local-image-insert': [image: { filePath: string; windowId: string }]

  /**
   * Capture pages → their controllers; an empty record when the teacher cancelled. The controller has the picture
   * already, and every page hears events.
   */
  'area-capture-answer': [answer: { crop?: CropRect }]
  'source-choice-answer': [answer: { source?: CaptureSource }]
}

/** Session window controller → session callback service. Each goes with an id, and gets a `session-answer` with it. */
export type SessionRequests = {
  'session-stop': []
  'session-pause': [questionSetMode?: string]
  'session-resume': []
  'session-student-disconnect': [student: ConnectedStudent]
  'session-results-toggle': []
  'session-poll-start': [poll: { pollType: string; pollOptions?: unknown }, card: Card, index: number]
  'session-assessment-start': [assessmentId: string, settings: { assessmentDeliveryOptions: unknown }]
  'session-activity-stop': []
  'session-activity-pause': []
  'session-activity-resume': []
  'session-card-share': [card: Card, groups: { id: string }[], users: ConnectedStudent[]]
  'session-poll-card-bind': [card: Card]
  'session-activity-query': []
}

/** The reason is in words for the teacher. */
export type SessionOutcome = { ok: true; value?: unknown } | { ok: false; reason?: string }

export type RouteOutcome = 'same' | 'changed' | 'refused'

export type WindowSize = [width: number, height: number]

export interface Credentials {
  username: string
  password: string
}

export interface EntityOpenRequest {
  isOnline: boolean
  /** "assessment", "play-assessment", "activity" or a lesson's type. */
  type?: string
  containerFolder?: string
  tenant?: string
  /** A web application that is open comes to the front. Without this it would be hidden when it is seen. */
  staysShown?: boolean
}

export interface ProviderLoginResult {
  code?: unknown
  error?: unknown
  /** What the provider has brought back of the question. */
  state?: string
}

export interface CropRect {
  top: number
  left: number
  width: number
  height: number
}

/** One saved picture or recording. */
export interface FilmstripEntry {
  path: string
  filename: string
  type: 'png' | 'webm'
  /** Base64 of the picture, without the data URL's prefix. */
  data: string
  time: string
  date: string
  recovered: string
}

export interface UsageEntry {
  eventType: string
  userId?: string
  boardSerialNumber?: string
  tenant?: string
}

/** A lesson's card as the web application hands it over. */
export type Card = Record<string, unknown>

export type ConnectedStudent = ConnectedUser

/** What the shell reads of the running class session. */
export interface SessionState {
  sessionToken?: string
  sessionCode?: string
  sectionId?: string
  sectionInfo?: Partial<SectionInfo>
  paused?: boolean
  /** The session's page has lost the school, and is on its way back. */
  isReconnecting?: boolean
  /** Where students enter the code; empty where no other device reaches the school. */
  studentEntrance?: string
  connectedStudents?: ConnectedStudent[]
  sessionActivity?: SessionActivity | null
  /** The running assessment's. */
  assessmentName?: string
}

interface PollCard {
  components?: { type?: string; blob?: { url?: string } }[]
}

/** The running poll or assessment. */
export interface SessionActivity {
  status: 'STARTED' | 'PAUSED' | 'RESUMED'
  /** What a poll asks about. */
  card?: PollCard
  responses?: {
    from?: string
    userIdentifier?: string
    jsonAnswer?: PollCard
  }[]
  assessmentToken?: string
  unrespondedUsers?: Record<string, object>
}
