/*
 * Sends the list, search and detail requests through `FetchClient` and turns the answered rows
 * into schema-built items. Drive searches go straight from `searchDrive` to the server, while the
 * image, video and page searches fill in their defaults in `searchWebFor` and then share
 * `searchWeb`. Giving pictures an address is a separate step that callers run on items they
 * already hold, through `sanitizeResource`. No state is kept between calls.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { RecordOf } from '#foundation/records/Schema.ts'
import { ResourceItemSchema } from '#foundation/records/SharedSchemas.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { isOfKind } from './componentTypes.ts'
import type { DriveEntry, DriveFilter, RawResource } from './DriveResource.ts'
import { WebItemSchema } from './ResourceConstants.ts'

/** A row of the drive's list, with its stored entry once that has been read. */
export type ResourceItem = RecordOf<typeof ResourceItemSchema> &
  Pick<RawResource, 'drivePath'> & { url?: string; driveEntry?: DriveEntry }

/**
 * The defaults further down replace only undefined. A null page number or size passes through them
 * and is sent as null.
 */
interface Paging {
  pageNumber?: number | null
  pageSize?: number | null
  sortField?: string
  sortDirection?: string
  sourceType?: string
}

export interface DriveSearch extends Paging {
  searchString?: string
  tagSearch?: boolean
  categoryObjectId?: string
  filter?: DriveFilter
}

export interface WebSearch extends Paging {
  contentType?: string
  keywords?: string
}

/**
 * The order matters: `named` destructures these by position, so both must change together.
 */
type WebArguments = [
  contentType?: string,
  keywords?: string,
  pageNumber?: number,
  pageSize?: number,
  sortDirection?: string,
  sortField?: string,
  sourceType?: string,
]

interface Addressable {
  id?: string
  objectId?: string
  objectType?: string
  url?: string
  driveEntry?: DriveEntry
}

export const isImage = (objectType?: string): boolean => isOfKind(objectType, 'IMAGE')

/** The requests of the newer screens that list and pick resources. */
export const ResourceListService = {
  isImage,

  async searchDrive({
    pageNumber = 0,
    pageSize = 20,
    sortField = 'lastUpdatedOn',
    sortDirection = 'ASC',
    searchString = '',
    sourceType = SOURCE_TYPES.USER_DRIVE,
    tagSearch = false,
    categoryObjectId = '',
    filter,
  }: DriveSearch = {}) {
    const body = {
      pageNumber,
      pageSize,
      sortField,
      sortDirection,
      searchString,
      sourceType,
      tagSearch,
      categoryObjectId,
      filter,
    }
    const answer = await FetchClient.post<RawResource[]>('drive/list', body)
    // An answer without data becomes an empty list, while the other fields of the answer stay as
    // they came.
    return { ...answer, data: (answer.data ?? []).map(toItem) }
  },

  searchWebImage: (search: WebSearch) => searchWebFor('image', SOURCE_TYPES.WEB_IMAGE, search),
  searchWebVideo: (...search: WebArguments) => searchWebFor('video', SOURCE_TYPES.WEB_VIDEO, named(search)),
  searchWebPage: (...search: WebArguments) => searchWebFor('web', SOURCE_TYPES.WEB_PAGE, named(search)),
  searchWeb,

  async fetchItemDetails(body: { categoryObjectId?: string; sourceType?: string; repoId?: string }) {
    const { data } = await FetchClient.post<{ driveEntry: DriveEntry }>('drive/item/details', body)
    if (!data) throw new Error('The details of the item are missing')
    return { data: data.driveEntry }
  },

  /** The items as a list, each picture with its address. */
  sanitizeResource<Item extends Addressable>(items: Item | Item[], thumbnail = false): (Item & { url?: string })[] {
    return (Array.isArray(items) ? items : [items]).map((item) => {
      // An address that is already there wins, even for items that aren't pictures.
      if (item.url) return { ...item }
      // A stored entry takes precedence over the row for all three fields. They aren't mixed, so
      // an entry without an `objectType` isn't treated as a picture even if its row has one.
      const { id, objectId, objectType } = item.driveEntry ?? item
      if (!isImage(objectType)) return item
      if (item.driveEntry?.external && item.driveEntry.url) return { ...item, url: item.driveEntry.url }
      const size = thumbnail ? '&resourceFileType=THUMBNAIL' : ''
      // `objectId` goes before `id`: with objectId 'a1', id '7' and `thumbnail` set, the query is
      // `resourceId=a1&resourceFileType=THUMBNAIL`.
      return { ...item, url: `${FetchClient.env}/resource/downloadResourceFile?resourceId=${objectId || id}${size}` }
    })
  },
}

const toItem = (row: RawResource): ResourceItem => ({ ...ResourceItemSchema(row), drivePath: row.drivePath })

/**
 * Sends the body as given. Called directly, it adds none of the defaults of `searchWebFor`.
 */
async function searchWeb(body: WebSearch) {
  const answer = await FetchClient.post<object[]>('content/search', body)
  return { ...answer, data: (answer.data ?? []).map((row) => WebItemSchema(row)) }
}

/**
 * `content` and `source` are only fallbacks, so a search that names its own `contentType` or
 * `sourceType` overrides them.
 */
function searchWebFor(content: string, source: string, search: WebSearch) {
  const { contentType = content, keywords = '', pageNumber = 0, pageSize = 20 } = search
  const { sortDirection = 'DESC', sortField = 'lastUpdatedOn', sourceType = source } = search
  return searchWeb({ contentType, keywords, pageNumber, pageSize, sortDirection, sortField, sourceType })
}

/**
 * Arguments left out become undefined properties, which lets the defaults in `searchWebFor` apply.
 */
function named([contentType, keywords, pageNumber, pageSize, sortDirection, sortField, sourceType]: WebArguments) {
  return { contentType, keywords, pageNumber, pageSize, sortDirection, sortField, sourceType }
}
