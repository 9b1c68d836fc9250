/** What the shell reads and writes of an assessment. Everything else passes through untouched. */
export interface AssessmentDocument {
  id?: string | null
  title?: string
  name?: string
  assessmentSections?: AssessmentSection[]
  passages?: Passage[]
  uploadStatus?: { objectId?: string; userId?: string; uploadType?: 'DRIVE' | 'DELIVERY' }
  [member: string]: unknown
}

export interface AssessmentSection {
  id?: string | null
  assessmentId?: string | null
  activities?: Question[]
}

export interface Question {
  id?: string | null
  assessmentId?: string | null
  assessmentSectionId?: string | null
  activityType?: { id: string }
  /**
   * Comes as a plain string or as an object with an id, so a reader must tell the two apart.
   */
  activityTypeCode?: string | { id: string }
  scoringOptionCode?: { id?: string }
  educationLevels?: unknown[]
  learningStandardItems?: unknown[]
  metadata?: { resourceUrl?: string; styles?: { backgroundImage?: string } } | null
  activityOptions?: Array<{ id?: string | null; optionText?: string; metadata?: { resourceUrl?: string } | null }>
  /** HTML. */
  instructions?: string
  passage?: Passage | null
  activities?: Question[]
}

export interface Passage {
  id?: string | null
  clonedSourcePassageId?: string | null
}

/**
 * Gives the document's own list, not a copy. For a document without sections it is a new empty
 * list that is not attached to it.
 */
export function sectionsOf({ assessmentSections }: AssessmentDocument): AssessmentSection[] {
  return assessmentSections ?? []
}

/** The questions with those inside them, to any depth. */
export function allQuestions(questions: Question[] = []): Question[] {
  // A question comes right before those inside it: with a and b inside q1, followed by q2, the
  // result is q1, a, b, q2. A question without any ends the descent through the default empty
  // list.
  return questions.flatMap((question) => [question, ...allQuestions(question.activities)])
}
