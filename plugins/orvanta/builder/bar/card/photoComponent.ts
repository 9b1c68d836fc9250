import { ImageUriUploadService } from '#drive/uploads/ImageUriUploadService.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { addMedia, resourceAddress } from '#lesson/commands/addMedia.ts'
import type { NewComponent } from '#lesson/model/Component.ts'

/** Uploads the camera's data, and gives a picture that fills a card. Nothing where the desktop shell inserts it itself. */
export async function photoComponent(photo: string): Promise<NewComponent | undefined> {
  const data = photo.includes(':image/') ? photo : `data:image/png;base64,${photo}`
  const resource = await ImageUriUploadService._createResourceFromBase64(data)
  const styles = { height: '100%', width: '100%', left: 0, top: 0 }
  return resource && addMedia(resourceAddress(resource.id), COMPONENT_TYPE.IMAGE, styles, resource)
}
