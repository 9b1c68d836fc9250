import sharp from 'sharp'
import { LARGEST_PICTURE } from '#foundation/richText/pictureData.ts'

/** In pixels. */
export interface MostSides {
  longer: number
  shorter?: number
}

/** The work of `scalePicture`, for a process of its own: how long a picture takes and how much memory, only its reading tells. */
export async function shrinkPicture(
  picture: string | Uint8Array,
  { longer, shorter = longer }: MostSides,
  format: 'webp' | 'jpeg',
): Promise<Uint8Array | undefined> {
  // Its cache would hold files open that are to be deleted.
  sharp.cache(false)
  // They are for `drawDrawing`: from a path, they could name other files.
  sharp.block({ operation: ['VipsForeignLoadSvg'] })
  const source = sharp(picture, { limitInputPixels: LARGEST_PICTURE, autoOrient: true, failOn: 'none' })
  try {
    const { autoOrient: shown } = await source.metadata()
    const [width, height] = shown.width > shown.height ? [longer, shorter] : [shorter, longer]
    return await source.resize({ width, height, fit: 'inside', withoutEnlargement: true }).toFormat(format).toBuffer()
  } catch {
    return undefined
  }
}
