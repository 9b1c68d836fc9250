import type { PresenterSessionManager } from '#presenter/session/manager/PresenterSessionManager.ts'

type Service<Operations extends string> = Record<Operations, (...values: unknown[]) => unknown>

/** The shell raises it on the whiteboard's window when the teacher has come there to write. */
export const WHITEBOARD_START_EVENT = 'ovd-whiteboard-start'

/** How the page that holds a class session hands it to the shell, and how other pages follow it. */
export interface SessionCallbacks {
  /** `explain` turns the manager's refusals into words for the teacher. */
  setManager(manager: PresenterSessionManager, explain: (reason: unknown) => string): void
  handleReady(isReady: boolean, reason?: string): unknown
  handleStateChange(state: object): unknown
  getSessionState(): { sessionToken?: string; studentEntrance?: string }
  bindToSessionState(listener: (state: object | null) => void): void
  unbindToSessionState(listener: (state: object | null) => void): void
}

/** What the desktop shell puts on the windows that host the web application; no window has every member. */
export interface ShellDesktop {
  lessonService: Service<
    | 'getFullyLoadedLesson'
    | 'saveLessonLocal'
    | 'saveToLeave'
    | 'hasUnsavedChanges'
    | 'exitBuilder'
    | 'saveLesson'
    | 'uploadLesson'
    | 'setLessonManager'
    | 'fetchCurrentCard'
    | 'onCardSelect'
    | 'onPreviewDidToggle'
    | 'handleLessonLoadError'
    | 'handleLocalInsert'
    | 'handleLocalDropFile'
    | 'handleLocalBackgroundChange'
    | 'handleBase64Insert'
    | 'handleAudioFileSelect'
    | 'requestPollData'
    | 'requestPollResponse'
    | 'drawPage'
  >
  activityService: Service<
    | 'getActivityById'
    | 'setCurrentActivity'
    | 'saveBuilder'
    | 'exitBuilder'
    | 'uploadActivity'
    | 'handleLocalInsert'
    | 'imageUrlFromObjectId'
    | 'thumbUrlFromObjectId'
    | 'recordPlay'
  >
  assessmentService: Service<
    | 'getFullyLoadedAssessment'
    | 'getFullyLoadedActivity'
    | 'previewWillStart'
    | 'isDirty'
    | 'cancelAssessmentExit'
    | 'setStore'
    | 'handleUpdate'
    | 'getPassages'
    | 'saveAssessment'
    | 'uploadAssessment'
    | 'deliverAssessment'
    | 'startAssessment'
    | 'pauseAssessment'
    | 'resumeAssessment'
    | 'stopAssessment'
    | 'showResults'
    | 'exitBuilder'
    | 'printAssessment'
    | 'getAttachment'
  >
  loginService: {
    isAuthenticated(): boolean
    onOAuthLoginComplete(code: unknown, error?: unknown): void
    onPasswordRestoreComplete?(): void
    onSignUpComplete?(): void
    /** Signs in whose sign-in has ended, and tells whether that has worked. */
    signInAgain?(): Promise<boolean>
  }
  refCodeService: { query(referenceTypeId: string): Promise<{ id: string; name: string; shortName?: string }[]> }
  tenantService: { isCloudEnabled(): boolean }
  userService: object
  logService: object
  presenterSessionCallbackService: SessionCallbacks
  recognitionService: Service<'recognizeShapes' | 'recognizeText'>
  DataHandler: new (config: object) => object
  DataTransmitter: new () => object
  deviceId: string
  exitWhiteboard(): Promise<unknown>
  exportWhiteboardAsLesson(): Promise<unknown>
  showLessonForWhiteboard(...values: unknown[]): unknown
  openLessonForWhiteboard(...values: unknown[]): unknown
  addPollCardForWhiteboard(...values: unknown[]): unknown
  startPollFromWhiteboard(...values: unknown[]): unknown
  bindPollCardToSessionFromWhiteboard(...values: unknown[]): unknown
  isActivityInProgressFromWhiteboard(...values: unknown[]): unknown
  stopActivityFromWhiteboard(...values: unknown[]): unknown
  onlineOV: true
  exitOrvanta(): void
  playYoukuVideo(url: string): void
  hideResultsViewer(): void
  exitBuilder<Value>(value: Value): Promise<Value>
  isAuthenticated(): boolean
}
