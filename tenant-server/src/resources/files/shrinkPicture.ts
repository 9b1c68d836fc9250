import sharp from 'sharp'
import { LARGEST_PICTURE } from '#foundation/richText/pictureData.ts'

export type Box = Record<'width' | 'height', number>

/** The work of `scalePicture`, for a process of its own: how long a picture takes and how much memory, only its reading tells. */
export async function shrinkPicture(
  picture: string | Uint8Array,
  box: Box,
  format: 'webp' | 'jpeg',
): Promise<Uint8Array | undefined> {
  // Its cache would hold files open that are to be deleted.
  sharp.cache(false)
  // They are for `drawDrawing`: from a path, they could name other files.
  sharp.block({ operation: ['VipsForeignLoadSvg'] })
  return sharp(picture, { limitInputPixels: LARGEST_PICTURE, autoOrient: true, failOn: 'none' })
    .resize({ ...box, fit: 'inside', withoutEnlargement: true })
    .toFormat(format)
    .toBuffer()
    .catch(() => undefined)
}
