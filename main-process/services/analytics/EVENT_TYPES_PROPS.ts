import type { EventType } from '#renderer-process/constants/EVENT_TYPES.ts'

/** The counters file's column for each kind of event; a kind without one isn't counted. */
export const EVENT_TYPES_PROPS: Readonly<Partial<Record<EventType, string>> & { TENANT: string }> = {
  CAPTURE_SNAPSHOT: 'captureSnapshotCount',
  CAPTURE_VIDEO: 'captureVideoCount',
  CAPTURE_AUDIO: 'captureAudioCount',
  OPEN_LESSON_BUILDER: 'lessonBuilderCount',
  OPEN_LESSON_PREVIEW: 'lessonPreviewCount',
  LESSON_UPLOADED: 'lessonUploadCount',
  OPEN_ASSESSMENT_BUILDER: 'assessmentBuilderCount',
  OPEN_ASSESSMENT_PREVIEW: 'assessmentPreviewCount',
  ASSESSMENT_UPLOADED: 'assessmentUploadCount',
  ASSESSMENT_DELIVERED: 'assessmentDeliverCount',
  WHITEBOARD_PEN_CAPTURE: 'penCaptureCount',
  OPEN_WHITEBOARD: 'whiteBoardCount',
  OPEN_ACTIVITY_BUILDER: 'activityBuilderCount',
  PLAY_ACTIVITY: 'playActivityCount',
  RECOGNIZE_TEXT: 'recognizeTextCount',
  RECOGNIZE_SHAPE: 'recognizeShapeCount',
  SHARE_CONTENT: 'shareContentCount',
  START_POLL: 'pollStartCount',
  TENANT: 'tenant',
}
