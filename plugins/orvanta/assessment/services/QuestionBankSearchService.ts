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

/** The older screens' search in the teacher's banks. It answers with the whole envelope. */
export const QuestionBankSearchService = {
  getSearchActivityBanks,
  getBankActivity: (bankId: string, sourceType?: string, pageNumber?: number) =>
    getSearchActivityBanks('', sourceType, pageNumber, 1, { itemBanks: [bankId] }),
}

function getSearchActivityBanks(
  searchString?: string,
  sourceType: string = SOURCE_TYPES.USER_DRIVE,
  pageNumber = 0,
  pageSize = 30,
  filters?: BankFilters,
) {
  const criteria = filters && {
    gradeLevelIds: filters.gradeLevels ?? [],
    standardIds: filters.learningStandardItems ?? [],
    itemBankIds: filters.itemBanks ?? [],
    languageIds: filters.language ?? [],
  }
  const body = { pageNumber, pageSize, searchString, searchSourceType: sourceType.toUpperCase(), ...criteria }
  return RestClient.handle<Question[]>({ url: '/activity/findItemByCriteria', data: JSON.stringify(body) }, true)
}
