/*
 * Answers requests to find a rubric, to list the rated work tied to it and to save it. The first
 * two check the caller's right to the entry before they read anything more, while saving leaves
 * that to saveRubric.
 */
import { id } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { requireOfType } from '../assignments/rights.ts'
import { realEntry } from '../drive/core/findEntry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { describeEntry } from '../drive/core/toWire.ts'
import { listRatedWork } from './records.ts'
import { SAVED_RUBRIC, saveRubric } from './saveRubric.ts'

export const rubrics = resource({
  'POST /rubric/find': {
    access: 'signed-in',
    body: { id },
    answer: (call) => describeEntry(call, requireOfType(call, call.body.id, 'RUBRIC', 'read')),
  },
  /** What loses its ratings when this rubric is unlocked, or this assignment gets another. */
  'POST /rubric/findRatedWork': {
    access: 'signed-in',
    body: { id },
    answer: (call) => {
      // The id may name a rubric or an assignment. The type of the entry found picks the column by
      // which listRatedWork searches.
      const { objectType, objectId } = realEntry(call.db, requireRight(call, call.body.id, 'edit'))
      return listRatedWork(call, objectType === 'RUBRIC' ? 'rubric_id' : 'assignment.id', objectId)
    },
  },
  'POST /rubric/save': {
    access: 'RUBRIC_ACCESS',
    body: SAVED_RUBRIC,
    answer: (call) => describeEntry(call, saveRubric(call, call.body)),
  },
})
