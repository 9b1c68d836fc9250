/*
 * Turns loose search arguments into the request that the item search expects, and posts it as
 * JSON. Both searches share one builder, which fills in the defaults.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { Question } from '../model/Question.ts'

/** Each a list of ids. */
export interface BankFilters {
  gradeLevels?: string[]
  learningStandardItems?: string[]
  itemBanks?: string[]
  language?: string[]
}

/** The older screens' search in the teacher's banks. It answers with the whole envelope. @public */
export const QuestionBankSearchService = {
  getSearchActivityBanks,
  // The page size is 1, so `pageNumber` counts single questions: with 'b7' and 2 it asks for page
  // 2 of size 1, with `itemBankIds` ['b7'] and the other three lists empty.
  getBankActivity: (bankId: string, sourceType?: string, pageNumber?: number) =>
    getSearchActivityBanks('', sourceType, pageNumber, 1, { itemBanks: [bankId] }),
}

function getSearchActivityBanks(...search: Parameters<typeof toSearchRequest>) {
  const data = JSON.stringify(toSearchRequest(...search))
  return RestClient.handle<Question[]>({ url: '/activity/findItemByCriteria', data }, true)
}

export function toSearchRequest(
  searchString?: string,
  sourceType?: string,
  pageNumber?: number,
  pageSize?: number,
  filters?: BankFilters,
) {
  // With `||` a page size of 0 also becomes 30. Without filters the four lists are left out
  // altogether.
  return {
    pageNumber: pageNumber || 0,
    pageSize: pageSize || 30,
    searchString,
    searchSourceType: (sourceType || SOURCE_TYPES.USER_DRIVE).toUpperCase(),
    ...(filters && {
      gradeLevelIds: filters.gradeLevels ?? [],
      standardIds: filters.learningStandardItems ?? [],
      itemBankIds: filters.itemBanks ?? [],
      languageIds: filters.language ?? [],
    }),
  }
}
