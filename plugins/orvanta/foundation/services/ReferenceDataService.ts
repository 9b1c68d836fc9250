import { sortByBuiltInName } from '../locale/builtInName.ts'
import { RestClient } from '../rest/RestClient.ts'
import { type RefCode, refCodeService } from './RefCodeService.ts'

export interface Subject {
  id: string
  title: string
}

/** Whole lists that many pickers offer, each asked for once. After a failure the next call tries again. */
export const ReferenceDataService = {
  reallyGetAllEducationLevels: once(() =>
    RestClient.handle<RefCode[]>({ url: '/educationLevel/findAllEducationLevels' }),
  ),
  getAllSubjects: once(() => RestClient.handle<Subject[]>({ url: '/subject/findAllSubjects' }).then(sortByBuiltInName)),
  getAllSchoolsByUserId: (userId?: string) =>
    RestClient.post<{ id: string; name: string }[]>({ url: '/school/getAllSchoolsByUserId', data: { userId } }),
  getAllCountries: once(refCodeService.getCountries),
}

function once<Entry extends object>(ask: () => Promise<Entry[]>): () => Promise<Entry[]> {
  let answer: Promise<Entry[]> | undefined
  return async () => {
    answer ??= ask()
    try {
      // Pickers write into the entries that they get.
      return structuredClone(await answer)
    } catch (error) {
      answer = undefined
      throw error
    }
  }
}
