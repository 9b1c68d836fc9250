import type { AssessmentSection } from './AssessmentSection.ts'
import type { Catalogued, Passage, RefCode } from './Question.ts'

/** How a delivery runs. An assessment has these, and so has each section of a lesson's assessment. */
export interface DeliveryFlags {
  allowSkipQuestion?: boolean
  allowNavigateQuestionSet?: boolean
  allowResubmitResponse?: boolean
  showSummaryOnAssessmentCompletion?: boolean
  showAnswerOnIncorrectResponse?: boolean
  showFeedback?: boolean
  showIncorrectFeedback?: boolean
  randomizeQuestion?: boolean
  scored?: boolean
  /** Minutes; 0 is no limit. */
  allottedTime?: number
}

/** Empty once the assessment has changed since its upload. */
export interface UploadStatus {
  objectId?: string
  userId?: string
  uploadType?: 'DRIVE' | 'DELIVERY'
}

export interface AssessmentProperties extends Catalogued, DeliveryFlags {
  title?: string
  name?: string
  description?: string
  regions?: RefCode[]
  assessmentType?: RefCode
  /** Minutes; 0 is no limit. */
  allowedTime?: number
  /** Its delivery settings have been saved, and so what is off was switched off. */
  isDeliveryChosen?: boolean
}

export interface Assessment extends AssessmentProperties {
  id: string
  assessmentSections: AssessmentSection[]
  questionCount?: number
  isProtected?: boolean
  /** False for somebody who may only read it. */
  editAccess?: boolean
  /** The lesson whose cards its sections belong to. */
  lessonId?: string
  /** The folder in which a new assessment is to be made. */
  categoryObjectId?: string
  /** This and the three below: only in an assessment file. */
  passages?: Passage[]
  canUpload?: boolean
  accessingUser?: { userId?: string }
  uploadStatus?: UploadStatus
}
