/*
 * Prepares an assessment for upload by changing the object it is given, so callers pass a copy.
 * Passages, sections and questions lose their ids, and local picture addresses become download
 * paths. One address function, built from `idsByAddress`, serves questions and passages alike.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { type AssessmentDocument, allQuestions, type Passage, type Question, sectionsOf } from './AssessmentDocument.ts'
import { changePassagePictures, changePictureAddresses } from './changePictureAddresses.ts'

const defaultScoring = { id: '7f188503e945400aab3d42910dac9207' }

/** Turns a copy of an open assessment into the form that schools take. `idsByAddress` knows the local pictures. */
export function formatAssessmentForUpload(
  assessment: AssessmentDocument,
  idsByAddress: ReadonlyMap<string, string> = new Map(),
): AssessmentDocument {
  Object.assign(assessment, { id: null, version: '3.5', name: assessment.title, mode: 'STANDALONE' })
  // A file is passed on, and who edited it is nobody's business.
  delete assessment.accessingUser
  const toBackEnd = (address: string) => {
    // An address that the map doesn't know comes back unchanged, and its tag or style is then left
    // as it was.
    const id = idsByAddress.get(address)
    return id ? downloadPath(id) : address
  }
  for (const passage of assessment.passages ?? []) formatPassage(passage, toBackEnd)
  for (const section of sectionsOf(assessment)) {
    section.id = null
    section.assessmentId = null
    for (const question of allQuestions(section.activities)) formatQuestion(question, toBackEnd)
  }
  return assessment
}

function formatQuestion(question: Question, toBackEnd: (address: string) => string): void {
  changePictureAddresses(question, toBackEnd)
  // A scoring option counts only if it has an id; otherwise the default takes its place. Education
  // levels and learning standards are emptied.
  Object.assign(question, {
    id: null,
    assessmentId: null,
    assessmentSectionId: null,
    scoringOptionCode: question.scoringOptionCode?.id ? question.scoringOptionCode : defaultScoring,
    activityTypeCode: question.activityType?.id,
    educationLevels: [],
    learningStandardItems: [],
  })
  for (const option of question.activityOptions ?? []) option.id = null
  // A question can carry a passage of its own, besides those listed on the assessment.
  if (question.passage) formatPassage(question.passage, toBackEnd)
}

function formatPassage(passage: Passage, toBackEnd: (address: string) => string): void {
  changePassagePictures(passage, toBackEnd)
  // The old id has to be copied before the next line clears it.
  passage.clonedSourcePassageId = passage.id
  passage.id = null
}
