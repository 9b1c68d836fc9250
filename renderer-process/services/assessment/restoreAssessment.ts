import {
  type AssessmentDocument,
  activityTypeOf,
  allQuestions,
  type Passage,
  type Question,
  sectionsOf,
} from '#common/entities/AssessmentDocument.ts'
import { changePassagePictures, changePictureAddresses } from '#common/entities/changePictureAddresses.ts'
import { resourceIdIn } from '#common/entities/resourceAddress.ts'

/**
 * Gives an assessment from a file the ids that it lacks, and its pictures their addresses on this computer. One that the
 * file lacks, as it was copied from a page of the school, keeps its own.
 */
export function restoreAssessment(
  assessment: AssessmentDocument,
  addressesById: ReadonlyMap<string, string>,
): AssessmentDocument {
  const toLocal = (address: string) =>
    (address.includes('/fundara/') && addressesById.get(resourceIdIn(address) ?? '')) || address
  assessment.id ||= crypto.randomUUID()
  assessment.passages ??= []
  for (const passage of assessment.passages) restorePassage(passage, toLocal)
  for (const section of sectionsOf(assessment)) {
    section.id ||= crypto.randomUUID()
    for (const question of allQuestions(section.activities)) restoreQuestion(question, toLocal)
  }
  return assessment
}

function restoreQuestion(question: Question, toLocal: (address: string) => string): void {
  question.id ||= crypto.randomUUID()
  for (const option of question.activityOptions ?? []) {
    option.id ||= crypto.randomUUID()
    option.activityId = question.id
  }
  question.activityType = activityTypeOf(question)
  changePictureAddresses(question, toLocal)
  if (question.passage) restorePassage(question.passage, toLocal)
}

function restorePassage(passage: Passage, toLocal: (address: string) => string): void {
  changePassagePictures(passage, toLocal)
  if (passage.clonedSourcePassageId) passage.id = passage.clonedSourcePassageId
}
