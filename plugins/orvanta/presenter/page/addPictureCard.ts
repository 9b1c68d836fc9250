import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { addMedia } from '#lesson/commands/addMedia.ts'
import type { EditHandler } from '#lesson/commands/sendEdit.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { findPlaceAfter } from './findPlaceAfter.ts'

const PICTURE_WIDTH = 320
const PICTURE_QUALITY = 0.49

/** Puts a picture on a new card after the current one; the controller goes there. */
export function addPictureCard(onCardEvent: EditHandler, lesson: Lesson, current: Card | undefined, picture: string) {
  const address = picture.includes(':image/') ? picture : `data:image/png;base64,${picture}`
  const renderingFlags = { centerVertically: true, centerHorizontally: true }
  const component = addMedia(address, COMPONENT_TYPE.IMAGE, { renderingFlags })!
  const data = { cardType: CARD_TYPE.TEACHER, ...findPlaceAfter(lesson, current), card: { components: [component] } }
  return onCardEvent({ type: CARD_EVENT.ADD, data })
}

/** Small enough to travel in its card. */
export async function scalePicture(file: Blob): Promise<string> {
  const picture = await createImageBitmap(file)
  const height = Math.max(1, Math.round((PICTURE_WIDTH * picture.height) / picture.width))
  const canvas = Object.assign(document.createElement('canvas'), { width: PICTURE_WIDTH, height })
  const context = canvas.getContext('2d')!
  // What is transparent would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, PICTURE_WIDTH, height)
  context.drawImage(picture, 0, 0, PICTURE_WIDTH, height)
  picture.close()
  return canvas.toDataURL('image/jpeg', PICTURE_QUALITY)
}
