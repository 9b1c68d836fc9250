import type { Question } from '../../model/Question.ts'

/** The short form in which a back-end may report an imported question. */
interface NestedRecord {
  id: { id: string }
  instruction?: string
  activityTypeId: { id: string }
  activityTypeName?: string
}

export type ImportedRecord = Question | NestedRecord

/** As much of an imported question as the list shows. */
export function readImported(record: ImportedRecord): Question {
  if (!('activityTypeId' in record)) return record
  const { id, instruction, activityTypeId, activityTypeName } = record
  return { id: id.id, instructions: instruction, activityType: { id: activityTypeId.id, name: activityTypeName } }
}
