import { drawPage } from '../conversions/drawPage.ts'
import { drawDrawing } from './drawDrawing.ts'
import type { FileStore } from './FileStore.ts'
import { DRAWING, isLight } from './isLight.ts'
import type { Content } from './records.ts'
import { scalePicture } from './scalePicture.ts'

const LONGER_SIDE = 480

/** A small picture of a file. That of a picture or a PDF is made when it is first asked for; other files have one if given one. */
export async function thumbnailOf(files: FileStore, file: Content): Promise<Content | undefined> {
  if (file.type === DRAWING && (await isLight(files, file))) return file
  const small = await files.variant(file, 'THUMBNAIL', async () => {
    if (file.type === 'application/pdf') return drawPage(files.pathOf(file), 1, 'thumbnail')
    if (file.type === DRAWING) return drawDrawing(files.pathOf(file), LONGER_SIDE)
    return file.type.startsWith('image/') ? scalePicture(files.pathOf(file), { longer: LONGER_SIDE }) : undefined
  })
  if (small || !['image/bmp', 'image/x-icon'].includes(file.type)) return small
  // Browsers show these by themselves.
  return (await isLight(files, file)) ? file : undefined
}
