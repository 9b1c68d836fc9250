/*
 * Assigns questions to levels by name and cuts a section's thresholds down to what its questions
 * allow.
 */
import { ACTIVITY_LEVEL_REF_CODES } from '../../model/ASSESSMENT_CONSTANTS.ts'
import type { AssessmentLevel, AssessmentSection } from '../../model/AssessmentSection.ts'
import type { Question } from '../../model/Question.ts'
import { DEFAULT_LEVEL_NAME } from '../../model/QuestionSchema.ts'

/**
 * An empty name falls back to the default too, as a missing level does.
 */
export const levelNameOf = ({ level }: Question) => level?.name || DEFAULT_LEVEL_NAME

export function countAtLevel({ activities }: AssessmentSection, { level }: AssessmentLevel): number {
  return activities.filter((question) => levelNameOf(question) === level.name).length
}

/** The section's levels, or all with a threshold of 0. No threshold asks for more answers than there are questions. */
export function validateSectionLevels(section: AssessmentSection): AssessmentLevel[] {
  const fresh = ACTIVITY_LEVEL_REF_CODES.map((level) => ({ id: level.id, level, correctAnswersForNextLevel: 0 }))
  // With 3 questions at a level, a threshold of 5 becomes 3, and one of 2 stays.
  return (section.levels?.length ? section.levels : fresh).map((entry) => ({
    ...entry,
    correctAnswersForNextLevel: Math.min(entry.correctAnswersForNextLevel, countAtLevel(section, entry)),
  }))
}
