// Kept for its names: nothing in the product uses this file.

import type { RecordOf } from '#foundation/records/Schema.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { ActivityOrdering } from '../model/AssessmentSection.ts'
import { activitySchema } from '../model/olderSchemas.ts'
import type { Question } from '../model/Question.ts'

export type OlderQuestion = RecordOf<typeof activitySchema>

/**
 * Encodes the body itself and names no schema, so the answer is not tied to `activitySchema` as
 * those of the other calls are.
 */
const post = <Data>(url: string, body: object) => RestClient.handle<Data>({ url, data: JSON.stringify(body) })

/** The older screens' calls for single questions. */
export const QuestionService = {
  // Typed as a question that also carries its schema record under `items`.
  getActivity: (id: string, sourceType?: string, repoId?: string) =>
    RestClient.handle<Question & { items: OlderQuestion }>({
      url: '/activity/fullyLoaded',
      data: JSON.stringify({ id, sourceType, repoId }),
      schema: activitySchema,
    }),

  // The question is handed over as an object, whereas `getActivity` and `post` encode theirs
  // first.
  saveActivity: (question: object) =>
    RestClient.schema<OlderQuestion>({ url: '/activity/save', schema: activitySchema, data: question }),

  deleteActivity: (body: { id: string }) => post('/activity/delete', body),

  // The id travels in `params`, not in a body as for `deleteActivity`.
  cloneActivity: (id: string) =>
    RestClient.schema<OlderQuestion>({ url: '/activity/clone', schema: activitySchema, params: { id } }),

  updateItemOrdering: (order: ActivityOrdering[]) => post('/activity/updateActivityOrdering', order),
}
