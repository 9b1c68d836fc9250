import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { Question } from '../../model/Question.ts'
import type { CopyTarget, RandomDraw } from '../../services/ActivityController.ts'
import { tellGone } from '../../services/tellGone.ts'
import type { ActivityBank, FoundQuestion } from './ActivityBank.ts'

export interface QuestionFilter {
  /** These, too, are ids. */
  gradeLevels?: string[]
  learningStandardItems?: string[]
  itemBanks?: string[]
  language?: string[]
  passageIds?: string[]
  subjectId?: string
  tags?: string[]
  includedAssessments?: boolean
  includedItemBanks?: boolean
}

/** Without an id it is a new one; a second save with the same `draftId` makes no second bank. */
export type BankToSave = Partial<ActivityBank> & { draftId?: string }

type Copies = { activities?: Question[] }

const post = <Data>(url: string, body: object) => RestClient.handle<Data>({ url, data: JSON.stringify(body) })
const postForEnvelope = <Data>(url: string, body: object) =>
  RestClient.handle<Data>({ url, data: JSON.stringify(body) }, true)

/** Item banks, and the search for their questions. Lists and copies come in their whole envelope. */
export const ItemBankService = {
  getActivityBank: (id: string) => RestClient.get<ActivityBank>({ url: `/activityBank/${encodeURIComponent(id)}` }),

  saveActivityBank: (bank: string | BankToSave, parentCategoryObjectId?: string) =>
    post<ActivityBank>('/activityBank/', {
      ...(typeof bank === 'string' ? { name: bank } : bank),
      parentCategoryObjectId,
    }),

  getSearchActivityBanks(
    searchString?: string,
    sourceType?: string,
    pageNumber?: number,
    pageSize?: number,
    filter?: QuestionFilter,
  ) {
    return postForEnvelope<FoundQuestion[]>('/activity/findItemByCriteria', {
      pageNumber: pageNumber || 0,
      pageSize: pageSize || 30,
      searchString,
      searchSourceType: (sourceType || SOURCE_TYPES.USER_DRIVE).toUpperCase(),
      ...(filter && {
        gradeLevelIds: filter.gradeLevels ?? [],
        standardIds: filter.learningStandardItems ?? [],
        itemBankIds: filter.itemBanks ?? [],
        languageIds: filter.language ?? [],
        passageIds: filter.passageIds ?? [],
        subjectId: filter.subjectId || undefined,
        tags: filter.tags ?? [],
        includedAssessments: filter.includedAssessments || undefined,
        includedItemBanks: filter.includedItemBanks || undefined,
      }),
    })
  },

  async insertActivityToAssessment(copy: { activityIds: string[] } & CopyTarget) {
    const answer = await postForEnvelope<Copies>('/activity/cloneAndSave', copy)
    tellGone(copy.activityIds, answer.data?.activities)
    return answer
  },

  importRandomByCriteria: (draw: RandomDraw & CopyTarget) =>
    postForEnvelope<Copies>('/activity/importRandomByCriteria', draw),
}
