export interface RefCode {
  id: string
  name?: string
}

/** What the drive and the question search file a record by. */
export interface Catalogued {
  subject?: RefCode
  language?: RefCode
  gradeLevels?: RefCode[]
  educationLevels?: RefCode[]
  learningStandardItems?: { id: string; code?: string; standardText?: string }[]
  /** Joined by commas. */
  tags?: string
}

export interface Passage {
  id: string
  /** As for a question. */
  draftId?: string
  title?: string
  /** Rich text. */
  passageText?: string
  isProtected?: boolean
  assessmentId?: string
  activityBankId?: string
  lastUpdatedOn?: number
}

export interface QuestionMetadata {
  clozeText?: string
  clozeId?: string
  /** The picture to label, or the place of a marker on it. */
  styles?: { backgroundImage?: string; left?: string; top?: string }
  /** The attached picture. */
  resourceUrl?: string
  randomActivities?: boolean
  randomOptions?: boolean
}

export interface TaxonomyCategory {
  id?: string
  taxonomyId?: string
  taxonomyCategoryId?: string
  taxonomyCategorySubCategories?: RefCode[]
}

export interface QuestionOption {
  id: string
  activityId?: string
  /** Rich text. */
  optionText?: string
  /** From 1. */
  displaySeqNumber?: number
  correct?: boolean
  correctOptionScore?: number
  inCorrectOptionScore?: number
  feedback?: string
  matchingContainerName?: string
  tolerance?: number
  /** The card of a creative question, as JSON. */
  cardJson?: string
  math?: boolean
  /** Of the page on which an accepted answer with a number was written: 1,500 isn't the same number everywhere. */
  language?: string
  metadata?: QuestionMetadata
}

/** A question, or a row or slot of one. On the wire a question is an activity. */
export interface Question extends Catalogued {
  id: string
  /** Its id on the page that made it, until it was stored. */
  draftId?: string
  assessmentId?: string
  assessmentSectionId?: string
  activityBankId?: string
  /** From 0. */
  sortSeq?: number
  activityType?: RefCode
  /** The question's text, as rich text. */
  instructions?: string
  activityOptions?: QuestionOption[]
  /** The rows or slots of a compound question; they have none of their own. */
  activities?: Question[]
  metadata?: QuestionMetadata
  /** How a slot is filled: by dragging, choosing or typing. */
  answerOptionCode?: RefCode & { code?: string }
  /** The preset of a scale, or how many options may be chosen. */
  optionSourceCode?: RefCode
  optionSourceType?: RefCode
  scoringOptionCode?: RefCode
  score?: number
  maxScore?: number
  level?: RefCode
  correctAnswer?: string
  assignCorrectAnswer?: boolean
  caseSensitiveScoring?: boolean
  maxLength?: number
  noOfDecimals?: number
  math?: boolean
  /** Minutes. */
  allowedTime?: number
  randomizeOptions?: boolean
  randomizeMatchingContainerNames?: boolean
  showFeedback?: boolean
  showIncorrectFeedback?: boolean
  correctFeedback?: string
  incorrectFeedback?: string
  passageId?: string
  passage?: Passage
  taxonomyCategories?: TaxonomyCategory[]
  ccrs?: string
  /** Copied from a protected source: only place, level and feedback can be changed. */
  isProtected?: boolean
  lastUpdatedOn?: number
}
