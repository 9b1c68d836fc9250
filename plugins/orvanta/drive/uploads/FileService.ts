import { namesOf } from '#foundation/constants/namesOf.ts'
import { build, type RecordOf } from '#foundation/records/Schema.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'

export const UploadedFileRecord = build({ url: String, type: String, id: String })
export type UploadedFile = RecordOf<typeof UploadedFileRecord>

const FILE_BASE_TYPES = namesOf('FILE_GROUP', 'USER', 'PLAY_BY_MP', 'POLL', 'PUBLISHER_BANNER')
const OF_ACTIVITY_STREAM: string[] = [FILE_BASE_TYPES.FILE_GROUP, FILE_BASE_TYPES.PUBLISHER_BANNER]

interface Upload {
  imageData: Blob
  baseType: string
  baseId: string
  scaledImage?: Blob
}

/** Files that belong to something other than a folder, such as a post: their base. A failure is a message key. */
export const FileService = {
  FILE_BASE_TYPES,

  async uploadFile({ imageData, baseType, baseId, scaledImage }: Upload): Promise<UploadedFile> {
    const form = new FormData()
    form.append('baseId', baseId)
    form.append('baseType', baseType)
    form.append('file', imageData)
    if (scaledImage && imageData.size > scaledImage.size) form.append('scaledImage', scaledImage)
    const path = OF_ACTIVITY_STREAM.includes(baseType) ? 'activitystream/file/upload' : 'file'
    return UploadedFileRecord(await FetchClient.upload(`${path}?${new URLSearchParams({ baseId })}`, form))
  },

  async fileDownload(file: { id: string; name: string; baseId: string; imgSize?: string }): Promise<UploadedFile> {
    const place = [file.name, file.baseId, file.id].map(encodeURIComponent).join('/')
    // The second question mark is part of the id.
    return UploadedFileRecord(await FetchClient.get(`file?id=${place}?imageScale=${file.imgSize ?? 'small'}`))
  },

  async resourceCopy({ resourceId, baseId }: { resourceId: string; baseId: string }): Promise<UploadedFile> {
    const path = `activitystream/file/copy?${new URLSearchParams({ resourceId, baseId })}`
    return UploadedFileRecord(await FetchClient.factory('POST', path, undefined))
  },

  /** Null without the parameter, and the empty text for one without a value. */
  getParameterByName(name: string, address: string = location.href): string | null {
    const found = new RegExp(`[?&]${name.replace(/\W/g, '\\$&')}(?:=([^&#]*)|&|#|$)`).exec(address)
    return found && decodeURIComponent((found[1] ?? '').replaceAll('+', ' '))
  },
}
