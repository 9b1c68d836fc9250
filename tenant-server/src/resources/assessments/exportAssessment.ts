import { AssessmentSchema } from '#assessment/model/AssessmentSchema.ts'
import type { AssessmentDocument } from '#common/entities/AssessmentDocument.ts'
import { formatAssessmentForUpload } from '#common/entities/formatAssessmentForUpload.ts'
import type { FileAnswer } from '../../http/FileAnswer.ts'
import type { Means } from '../../http/resource.ts'
import { type PackedEntity, packEntity, toPackedEntity } from '../archives/packEntity.ts'
import type { Actor, Entry, Reader } from '../drive/core/Entry.ts'
import { listPassages } from './passageRecords.ts'
import {
  denied,
  isProtectedFrom,
  mayUseQuestions,
  type OpenAssessment,
  openAssessment,
  requireAssessment,
} from './rights.ts'
import { readWholeAssessment } from './toWire.ts'

type Exporter = Actor & Pick<Means, 'files'>

/** The folder of a lesson's questions in its file, beside those that the file lists. */
export const LESSON_QUESTIONS = 'questions'

/** A file that the desktop application opens. Nothing protects a file, so only its author gets what is protected. */
export function exportAssessment(call: Exporter, id: string): FileAnswer {
  const open = requireAssessment(call, id, 'copy')
  if (isProtectedFrom(call, open.entry)) throw denied()
  const document = toDocument(call, open)
  return packEntity(call, 'assessment', document.title ?? '', document)
}

/** The lesson's questions as they lie in its file, for whoever may take them along. */
export function packLessonQuestions(call: Exporter, lesson: Entry): PackedEntity | undefined {
  const open = mayUseQuestions(call, lesson, 'copy') ? openAssessment(call.db, lesson.objectId) : undefined
  return open && toPackedEntity(call, 'assessment', LESSON_QUESTIONS, toDocument(call, open))
}

function toDocument(reader: Reader, open: OpenAssessment): AssessmentDocument {
  const { assessmentSections, ...own } = readWholeAssessment(reader, open)
  const { objectId: _, thumbnailResource: __, ...properties } = AssessmentSchema.optimize(own)
  const passages = listPassages(reader.db, open)
  const questions = assessmentSections.flatMap(({ activities }) => activities)
  const standards = questions.map(({ learningStandardItems }) => ({ learningStandardItems }))
  const document = formatAssessmentForUpload({ ...properties, assessmentSections, passages })
  // The desktop application leaves them out, but a school has them to find its questions by.
  for (const [index, question] of questions.entries()) Object.assign(question, standards[index])
  return document
}
