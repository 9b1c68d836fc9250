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

/**
 * An activity may hold further ones in `activities`, so code that must reach all of them goes
 * through `allQuestions`.
 */
export interface Question {
  id?: string | null
  assessmentId?: string | null
  assessmentSectionId?: string | null
  activityType?: { id: string }
  activityTypeCode?: string | { id: string }
  scoringOptionCode?: { id?: string }
  educationLevels?: unknown[]
  learningStandardItems?: unknown[]
  metadata?: { resourceUrl?: string; clozeText?: string; styles?: { backgroundImage?: string } } | null
  activityOptions?: Option[]
  /** HTML. */
  instructions?: string
  correctFeedback?: string
  incorrectFeedback?: string
  passage?: Passage | null
  activities?: Question[] | null
}

interface Option {
  id?: string | null
  activityId?: string | null
  optionText?: string
  feedback?: string
  metadata?: { resourceUrl?: string } | null
}

export interface Passage {
  passageText?: string
  id?: string | null
  clonedSourcePassageId?: string | null
}

/** Also of what the builder observes. */
export function plainCopy<Value>(value: Value): Value {
  // JSON has no text for undefined, and parsing that would throw. The copy drops members that are
  // undefined and turns dates into strings.
  return value === undefined ? value : JSON.parse(JSON.stringify(value))
}

/**
 * Without sections it gives a new array that isn't part of the document, so pushing to it changes
 * nothing there.
 */
export function sectionsOf({ assessmentSections }: AssessmentDocument): AssessmentSection[] {
  return assessmentSections ?? []
}

/** The questions with those inside them, to any depth. */
export function allQuestions(questions?: Question[] | null): Question[] {
  // A question comes before its own: A holding B, then C, gives A, B, C. They are the document's
  // own objects, so changing one changes the document.
  return (questions ?? []).flatMap((question) => [question, ...allQuestions(question.activities)])
}

/** Some files name it by its code alone. */
export function activityTypeOf({ activityType, activityTypeCode: code }: Question): Question['activityType'] {
  // `activityType` wins if both are there. A code 'X' becomes { id: 'X' }, an object is given as
  // it is, and with neither the result is undefined.
  return activityType ?? (typeof code === 'string' ? { id: code } : code)
}
