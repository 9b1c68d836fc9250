import { AssessmentSchema } from '#assessment/model/AssessmentSchema.ts'
import { formatAssessmentForUpload } from '#renderer-process/services/assessment/formatAssessmentForUpload.ts'
import type { FileAnswer } from '../../http/FileAnswer.ts'
import type { Means } from '../../http/resource.ts'
import { packEntity } from '../archives/packEntity.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { listPassages } from './passageRecords.ts'
import { denied, isProtectedFrom, requireAssessment } from './rights.ts'
import { readWholeAssessment } from './toWire.ts'

/** A file that the desktop application opens. Nothing protects a file, so only its author gets what is protected. */
export function exportAssessment(call: Actor & Pick<Means, 'files'>, id: string): FileAnswer {
  const open = requireAssessment(call, id, 'copy')
  if (isProtectedFrom(call, open.entry)) throw denied()
  const { assessmentSections, ...own } = readWholeAssessment(call, open)
  const { objectId: _, thumbnailResource: __, ...properties } = AssessmentSchema.optimize(own)
  const passages = listPassages(call.db, open)
  const document = formatAssessmentForUpload({ ...properties, assessmentSections, passages })
  return packEntity(call, 'assessment', own.title ?? '', document)
}
