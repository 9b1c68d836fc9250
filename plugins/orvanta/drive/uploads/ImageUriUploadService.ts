import { isLocalMode } from '#foundation/boot/isLocalMode.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'

export interface UploadedPicture {
  id: string
  thumbnailURL?: string
  contentType?: string
  resourceType?: string
}

let last: { data: string; resource: UploadedPicture } | undefined

/** Makes a file of the school's from a picture that was pasted, dropped or taken. */
export const ImageUriUploadService = {
  isDuplicatePaste: (data: string): boolean => last?.data === data,

  getConvertedResource: (): Partial<UploadedPicture> => last?.resource ?? {},

  /** On its offline pages the desktop shell puts the picture on the card by itself: there, nothing comes back. */
  async _createResourceFromBase64(data: string, type?: string): Promise<UploadedPicture | undefined> {
    if (!data) throw new Error('There is no picture to upload.')
    if (last?.data === data) return last.resource
    if (DesktopBridge.isDesktopApp() && isLocalMode()) {
      await DesktopBridge.lessonService?.handleBase64Insert(data)
      return undefined
    }
    const resource = await uploadPicture(data, type)
    last = { data, resource }
    return resource
  },
}

/** Stores the picture of a data address at the school. */
export function uploadPicture(data: string, type?: string): Promise<UploadedPicture> {
  const imageURI = data.replace(type ? `data:${type};base64,` : /^data:image\/[\w.+-]+;base64,/, '')
  const request = { type: 'POST', url: '/resource/upload/imageURI', data: JSON.stringify({ imageURI }) }
  return RestClient.handle<UploadedPicture>(request)
}
