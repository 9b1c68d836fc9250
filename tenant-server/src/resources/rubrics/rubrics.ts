import { id } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { requireOfType } from '../assignments/rights.ts'
import { describeEntry } from '../drive/core/toWire.ts'
import { SAVED_RUBRIC, saveRubric } from './saveRubric.ts'

export const rubrics = resource({
  'POST /rubric/find': {
    access: 'signed-in',
    body: { id },
    answer: (call) => describeEntry(call, requireOfType(call, call.body.id, 'RUBRIC', 'read')),
  },
  'POST /rubric/save': {
    access: 'RUBRIC_ACCESS',
    body: SAVED_RUBRIC,
    answer: (call) => describeEntry(call, saveRubric(call, call.body)),
  },
})
