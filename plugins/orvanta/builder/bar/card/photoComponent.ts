import { downloadPath } from '#drive/services/fileAddresses.ts'
import { ImageUriUploadService } from '#drive/uploads/ImageUriUploadService.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { addMedia } from '#lesson/commands/addMedia.ts'
import type { ComponentStyles, NewComponent } from '#lesson/model/Component.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { scaleToFit } from '#lesson/stage/card/placeCard.ts'

/** Uploads the camera's data, and gives a picture that fills a card. Nothing where the desktop shell inserts it itself. */
export async function photoComponent(photo: string, card?: Card): Promise<NewComponent | undefined> {
  const resource = await ImageUriUploadService._createResourceFromBase64(photoAddress(photo))
  if (!resource) return undefined
  return addMedia(downloadPath(resource.id), COMPONENT_TYPE.IMAGE, await filling(card, photo), resource)
}

/** The same for a photo that is no file of the drive, but lies at the given address. */
export async function photoAt(url: string, photo: string, card?: Card): Promise<NewComponent> {
  return { type: COMPONENT_TYPE.IMAGE, styles: await filling(card, photo), blob: { url }, _focusOnCreate: true }
}

/** Some cameras give bare data. */
export const photoAddress = (photo: string): string =>
  photo.includes(':image/') ? photo : `data:image/png;base64,${photo}`

/** As large as the card takes it undistorted. In pixels: the stage would show a picture of "100%" at its own size. */
async function filling(card: Card | undefined, photo: string): Promise<ComponentStyles> {
  const image = Object.assign(new Image(), { src: photoAddress(photo) })
  await image.decode()
  const room = getCardSize(card)
  const scale = scaleToFit({ width: image.naturalWidth, height: image.naturalHeight }, room)
  const [width, height] = [image.naturalWidth * scale, image.naturalHeight * scale]
  return { left: (room.width - width) / 2, top: (room.height - height) / 2, width, height }
}
