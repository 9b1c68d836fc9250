/*
 * Turns calls for learning standards into requests to the back-end, mostly with a JSON body built
 * by `request`. Callers count pages from 1 and the bodies from 0; pageRequest and fromZero
 * translate between them. Only the sets from getJurisdictions are kept, in a variable of the
 * module; the other methods ask anew at each call.
 */
import type {
  JurisdictionRecord,
  LearningStandardRecord,
  StandardItem,
  StandardItemDetail,
  StandardsSearchFilter,
} from '../records/Standard.ts'
import { RestClient } from '../rest/RestClient.ts'

/** Pages are counted from 1. */
type Paging = [page?: number, pageSize?: number, sortField?: string, sortDirection?: string]

let jurisdictions: JurisdictionRecord[] | undefined

/** The school's learning standards: sets (jurisdictions), their subsets, and the single items. */
export const StandardsService = {
  getStandard: (id: string) =>
    RestClient.handle<StandardItemDetail | undefined>(
      request('/standards/jurisdiction/standard/item/findById', { id }),
    ),

  /** The first answer is kept until the page is loaded again, whatever later calls ask. */
  async getJurisdictions(...paging: Paging): Promise<JurisdictionRecord[]> {
    // Assigned only once the answer is there, so a failure leaves it undefined and the next call
    // asks again. An empty list counts as an answer and is kept. Calls made before the first
    // answer each send their own request.
    jurisdictions ??= await RestClient.handle<JurisdictionRecord[]>(
      request('/tenantstandard/jurisdiction/findAll', pageRequest(...paging)),
    )
    // Callers share this one array, so a change made in it shows for the others.
    return jurisdictions
  },

  getAllAdminJurisdictions: <Row = JurisdictionRecord>(...paging: Paging) =>
    RestClient.handle<Row[]>(request('/tenantstandard/admin/jurisdiction/findAll', pageRequest(...paging)), true),

  getStandards: (jurisdictionId: string, ...paging: Paging) =>
    RestClient.handle<LearningStandardRecord[]>(
      request('/tenantstandard/jurisdiction/standard/findAll', { jurisdictionId, ...pageRequest(...paging) }),
    ),

  getAdminStandards: <Row = LearningStandardRecord>(jurisdictionId: string) =>
    RestClient.get<Row[]>(
      { url: `/tenantstandard/admin/jurisdiction/standard/findAll/${encodeURIComponent(jurisdictionId)}` },
      true,
    ),

  // Has defaults of its own: 10 to a page, no sort field and a lower-case "asc", where the lists
  // send 100, "name" and "ASC". An empty text or a page size of 0 falls back to them too.
  getStandardsSearch: (
    filter: StandardsSearchFilter,
    sort?: { field?: string; dir?: string },
    paging?: { pageNumber?: number; pageSize?: number },
    searchText?: string,
  ) =>
    RestClient.handle<StandardItem[]>(
      request('/tenantstandard/jurisdiction/standard/item/search', {
        searchString: searchText || '',
        sortField: sort?.field || '',
        sortDirection: sort?.dir || 'asc',
        pageNumber: fromZero(paging?.pageNumber),
        pageSize: paging?.pageSize || 10,
        filter,
      }),
      true,
    ),

  /** What a colleague has changed since `loaded` stays so. */
  saveAdminStandards: (jurisdictionId: string, standardIds: string[], loaded: string[]) =>
    RestClient.handle(request('/tenantstandard/admin/selected', { jurisdictionId, standardIds, loaded })),
}

const request = (url: string, body: object) => ({ url, data: JSON.stringify(body) })

/**
 * Page 3 is sent as 2, page 1 as 0. A missing page and page 0 both give the first one.
 */
const fromZero = (page?: number) => (page ? page - 1 : 0)

function pageRequest(...[page, pageSize = 100, sortField = 'name', sortDirection = 'ASC']: Paging) {
  return { pageNumber: fromZero(page), pageSize, sortDirection, sortField }
}
