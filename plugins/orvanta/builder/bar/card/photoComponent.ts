import { ImageUriUploadService } from '#drive/uploads/ImageUriUploadService.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { addMedia, resourceAddress } from '#lesson/commands/addMedia.ts'
import type { NewComponent } from '#lesson/model/Component.ts'

const WHOLE_CARD = { height: '100%', width: '100%', left: 0, top: 0 }

/** Uploads the camera's data, and gives a picture that fills a card. Nothing where the desktop shell inserts it itself. */
export async function photoComponent(photo: string): Promise<NewComponent | undefined> {
  const resource = await ImageUriUploadService._createResourceFromBase64(photoAddress(photo))
  return resource && addMedia(resourceAddress(resource.id), COMPONENT_TYPE.IMAGE, WHOLE_CARD, resource)
}

/** A picture that fills a card, and is no file of the drive. */
export function photoAt(url: string): NewComponent {
  return { type: COMPONENT_TYPE.IMAGE, styles: { ...WHOLE_CARD }, blob: { url }, _focusOnCreate: true }
}

/** Some cameras give bare data. */
export const photoAddress = (photo: string): string =>
  photo.includes(':image/') ? photo : `data:image/png;base64,${photo}`
