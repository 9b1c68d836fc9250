/*
 * Turns calls about item banks and their questions into requests to the server. Listing calls
 * accept either positional arguments or one options record, fill the gaps with defaults and return
 * the envelope, so callers can read paging details beside the data. Copying questions also reports
 * on the outcome through `tellGone` before the answer is handed on.
 */
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { Question } from '../../model/Question.ts'
import type { CopyTarget, RandomDraw } from '../../services/ActivityController.ts'
import { type BankFilters, toSearchRequest } from '../../services/QuestionBankSearchService.ts'
import { tellGone } from '../../services/tellGone.ts'
import type { ActivityBank, FoundQuestion } from './ActivityBank.ts'

export interface QuestionFilter extends BankFilters {
  passageIds?: string[]
  subjectId?: string
  tags?: string[]
  includedAssessments?: boolean
  includedItemBanks?: boolean
}

interface BankListOptions {
  sortField?: string
  sortDirection?: string
  pageSize?: number
  pageNumber?: number
  searchString?: string
}

/** Without an id it is a new one; a second save with the same `draftId` makes no second bank. */
export type BankToSave = Partial<ActivityBank> & { draftId?: string }

type Copies = { activities?: Question[] }

/**
 * Resolves to the data alone; `postForEnvelope` passes `true` to keep what surrounds it.
 */
const post = <Data>(url: string, body: object) => RestClient.handle<Data>({ url, data: JSON.stringify(body) })
const postForEnvelope = <Data>(url: string, body: object) =>
  RestClient.handle<Data>({ url, data: JSON.stringify(body) }, true)

/** Item banks, and the search for their questions. Lists and copies come in their whole envelope. */
export const ItemBankService = {
  /** A record in the place of the sort field replaces the other arguments. */
  getActivityBanks(pageNumber?: number, pageSize?: number, sortDirection?: string, sort?: string | BankListOptions) {
    // With a record, the positional page, size and direction are ignored altogether, not merged
    // with it.
    const asked = typeof sort === 'object' ? sort : { pageNumber, pageSize, sortDirection, sortField: sort }
    return postForEnvelope<ActivityBank[]>('/activityBank/findUserActivityBanks', withDefaults(asked))
  },

  getActivityBanksFiltered(
    searchString?: string,
    pageNumber?: number,
    pageSize?: number,
    sortDirection?: string,
    sort?: string | BankListOptions,
  ) {
    const asked =
      typeof sort === 'object' ? sort : { searchString, pageNumber, pageSize, sortDirection, sortField: sort }
    // `withDefaults` returns just the four paging and sorting fields, so the search text has to be
    // put back beside them. When it is undefined, `JSON.stringify` leaves the key out.
    const body = { ...withDefaults(asked), searchString: asked.searchString }
    return postForEnvelope<ActivityBank[]>('/activityBank/searchUserActivityBanks', body)
  },

  getActivityBank: (id: string) => RestClient.get<ActivityBank>({ url: `/activityBank/${encodeURIComponent(id)}` }),

  // A bare string is taken as the name of a new bank.
  saveActivityBank: (bank: string | BankToSave, parentCategoryObjectId?: string) =>
    post<ActivityBank>('/activityBank/', {
      ...(typeof bank === 'string' ? { name: bank } : bank),
      parentCategoryObjectId,
    }),

  deleteActivityBank: (id: string) => post('/activityBank/delete', { id }),

  getSearchActivityBanks(
    searchString?: string,
    sourceType?: string,
    pageNumber?: number,
    pageSize?: number,
    filter?: QuestionFilter,
  ) {
    // The filter's own fields are spread last, so they win over equal keys from `toSearchRequest`.
    // Without a filter none of them is sent. With one, missing lists become empty arrays, while an
    // empty subject or a false flag becomes undefined and so drops out of the JSON.
    return postForEnvelope<FoundQuestion[]>('/activity/findItemByCriteria', {
      ...toSearchRequest(searchString, sourceType, pageNumber, pageSize, filter),
      ...(filter && {
        passageIds: filter.passageIds ?? [],
        subjectId: filter.subjectId || undefined,
        tags: filter.tags ?? [],
        includedAssessments: filter.includedAssessments || undefined,
        includedItemBanks: filter.includedItemBanks || undefined,
      }),
    })
  },

  // The ids that were asked for are passed to `tellGone` together with the copies that came back,
  // which is why the envelope is awaited here rather than returned at once.
  async insertActivityToAssessment(copy: { activityIds: string[] } & CopyTarget) {
    const answer = await postForEnvelope<Copies>('/activity/cloneAndSave', copy)
    tellGone(copy.activityIds, answer.data?.activities)
    return answer
  },

  importRandomByCriteria: (draw: RandomDraw & CopyTarget) =>
    postForEnvelope<Copies>('/activity/importRandomByCriteria', draw),
}

/**
 * `||` replaces empty strings and zeros too: a page size of 0 becomes 20, while page number 0
 * stays 0, the first page.
 */
function withDefaults({ sortField, sortDirection, pageSize, pageNumber }: BankListOptions) {
  return {
    sortField: sortField || 'name',
    sortDirection: sortDirection || 'DESC',
    pageSize: pageSize || 20,
    pageNumber: pageNumber || 0,
  }
}
