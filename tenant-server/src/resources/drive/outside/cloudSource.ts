/*
 * Presents a cloud drive as an OutsideSource, on top of the provider's CloudApi. Ids that go out
 * are wrapped by toItem and come back through unwrap before the provider sees them. Listing reads
 * the provider's pages one after another, then sorts, filters and cuts out the asked page here, so
 * each page that a user opens reads the folder again.
 */
import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { PROVIDER_IDS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { compareNames } from '../../../http/compareNames.ts'
import { page } from '../../../http/envelope.ts'
import { askedTypes } from '../listFilter.ts'
import { askerFor } from './cloudAccess.ts'
import { CLOUD_APIS, type CloudFile } from './cloudApis.ts'
import type { CloudDrive } from './DriveSources.ts'
import { fileAddress, LIMITS, type OutsideSource, type UserCall } from './OutsideSource.ts'

/** A folder is read whole, as the providers neither filter by type nor put folders first. */
const MOST_REQUESTS = 25

/** The user's account at a cloud drive. Ids are wrapped, so that they can stand in a page's address. */
export function cloudSource(call: UserCall, drive: CloudDrive): OutsideSource {
  const api = CLOUD_APIS[drive.provider]
  const start = PROVIDER_IDS[drive.provider]
  const ask = askerFor(call, drive)
  // An id without the provider's prefix unwraps to the empty id, which means the top folder. That
  // is how the drive itself is opened.
  const unwrap = (id: string) =>
    id.startsWith(start) ? Buffer.from(id.slice(start.length), 'base64url').toString() : ''
  const toItem = ({ id: own, name, isFolder, changedAt }: CloudFile) => {
    const id = start + Buffer.from(own).toString('base64url')
    const file = !isFolder && {
      fileId: id,
      url: fileAddress(call, { sourceType: SOURCE_TYPES[drive.provider], id, name }),
    }
    const objectType = isFolder ? 'CATEGORY' : ResourceConstants.fileToObjectType(name)
    return {
      id,
      name,
      objectType,
      external: true as const,
      lastUpdatedOn: Date.parse(changedAt ?? '') || undefined,
      ...file,
    }
  }
  return {
    async list(asked) {
      const where = { id: unwrap(asked.categoryObjectId), words: asked.searchString.trim() }
      const files: CloudFile[] = []
      let cursor: string | undefined
      // The first request needs no cursor, later ones do. After 25 requests the rest is left out,
      // and the total then counts only what was read.
      for (let requests = 0; requests === 0 || (cursor && requests < MOST_REQUESTS); requests++) {
        const read = await api.list(ask, { ...where, cursor })
        files.push(...read.files)
        cursor = read.cursor
      }
      const types = askedTypes(asked.filter)
      // Sorting comes before mapping because it needs isFolder, filtering after it because it
      // needs objectType. No asked types means no filter.
      const items = files
        .sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || compareNames(a.name, b.name))
        .map(toItem)
        .filter(({ objectType }) => types.length === 0 || types.includes(objectType))
      // Pages count from zero: page 2 with 20 items each takes items 40 to 59.
      const first = asked.pageNumber * asked.pageSize
      return page(items.slice(first, first + asked.pageSize), asked, items.length)
    },
    details: async (id) => toItem(await api.find(ask, unwrap(id))),
    // A file gets an asker of its own, with the limit meant for files.
    download: (id) => api.download(askerFor(call, drive, LIMITS.file), unwrap(id)),
  }
}
