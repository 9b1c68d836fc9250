import type { ImportSourceType } from '../model/Constants.ts'
import type { Question } from '../model/Question.ts'
import { findQuestionMeta, type QuestionMeta } from '../model/QuestionTypes.ts'
import { type Answer, config, sendRequest } from './sendRequest.ts'
import { tellGone } from './tellGone.ts'

/** Where copies go: to the end of a section, or into a bank. */
export type CopyTarget = { assessmentSectionId: string } | { activityBankId: string }

export interface RandomDraw {
  sourceId: string
  sourceType: ImportSourceType
  count: number
}

type Copies = { activities?: Question[] }

/** Questions that are taken from elsewhere. */
export const ActivityController = {
  config,

  findItemByCriteria: (criteria: object) => sendRequest<Question[]>('activity/findItemByCriteria', criteria),

  /** All questions of an assessment, a bank or a lesson, in their order. */
  findBySource: (source: Omit<RandomDraw, 'count'>) => sendRequest<Question[]>('activity/findBySource', source),

  async cloneAndSave(copy: { activityIds: string[] } & CopyTarget): Answer<Copies> {
    const answer = await sendRequest<Copies>('activity/cloneAndSave', copy)
    tellGone(copy.activityIds, answer.data.activities)
    return answer
  },

  importRandomByCriteria: (draw: RandomDraw & CopyTarget) =>
    sendRequest<Copies>('activity/importRandomByCriteria', draw),

  getPropFromQuestionMetaById: <Name extends keyof QuestionMeta>(typeId: string | undefined, property: Name) =>
    findQuestionMeta(typeId)?.[property],
}
