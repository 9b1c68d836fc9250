import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { countFrames } from '#foundation/richText/countFrames.ts'
import { inPieces, LARGEST_PICTURE, type Read } from '#foundation/richText/pictureData.ts'
import { Lanes } from '../../work/Lanes.ts'

/** With 8 bits for each colour. One that is stored in several passes, or turned, lies in the memory as a whole. */
const MOST_BYTES = 4 * LARGEST_PICTURE
/** Of one colour of a pixel, by its name; all others take more. */
const BYTES: Record<string, number> = { uchar: 1, ushort: 2 }
/** An AVIF lies there several times over, and its reading can't be stopped. Photos of 50 million pixels fit. */
const TIMES: Record<string, number> = { heif: 5 }
/** Bytes of a PNG's packed notes, which may hold a thousand times as many. */
const MOST_PACKED = 128 * 1024

/** Scaling shares its threads with reading files and checking passwords, which must go on. */
const lanes = new Lanes()

/**
 * A picture, by its path or its bytes, turned as it was taken and shrunk to fit into a box, without its camera's notes.
 * Of one that was cut off it shows what there is, as browsers do. Nothing for what is no picture or has too many pixels.
 */
export async function scalePicture(
  picture: string | Buffer,
  box: { width: number; height: number },
  format: 'webp' | 'jpeg' = 'webp',
): Promise<{ bytes: Buffer; type: string } | undefined> {
  const { default: sharp } = await import('sharp')
  // Its cache would hold files open that are to be deleted.
  sharp.cache(false)
  // A drawing could take it for ever; `drawDrawing` can be stopped.
  sharp.block({ operation: ['VipsForeignLoadSvg'] })
  const bytes = await lanes
    .take(async () => {
      if (await isFullOfNotes(picture)) return undefined
      const read = sharp(picture, { limitInputPixels: LARGEST_PICTURE, autoOrient: true, failOn: 'none' })
      const { width, height, channels, depth, format: given } = await read.metadata()
      if (width * height * channels * (BYTES[depth] ?? 4) * (TIMES[given] ?? 1) > MOST_BYTES) return undefined
      return read
        .resize({ ...box, fit: 'inside', withoutEnlargement: true })
        .toFormat(format)
        .timeout({ seconds: 30 })
        .toBuffer()
    })
    .catch(() => undefined)
  return bytes && { bytes, type: `image/${format}` }
}

/** A PNG may bring a note in each of its parts. All are unpacked and listed in one go, in which the server answers nobody. */
function isFullOfNotes(picture: string | Buffer): boolean | Promise<boolean> {
  const judge = (read: Read) =>
    nameAt(read, 0) === '\x89PNG' && (countFrames(read, 1e9) > 1e9 || countPacked(read) > MOST_PACKED)
  if (typeof picture === 'string') return lookIntoFile(picture, (read) => judge(inPieces(read)))
  return judge((at, length) => picture.subarray(at, at + length))
}

/** The bytes of a PNG's packed notes. */
function countPacked(read: Read): number {
  let packed = 0
  for (let at = 8; ; ) {
    const head = Buffer.from(read(at, 100))
    if (head.length < 8) return packed
    const name = nameAt(read, at + 4)
    const length = head.readUInt32BE()
    // After its keyword, a note for all languages says whether it is packed.
    if (name === 'zTXt' || (name === 'iTXt' && head[head.indexOf(0, 8) + 1] === 1)) packed += length
    at += 12 + length
  }
}

const nameAt = (read: Read, at: number) => Buffer.from(read(at, 4)).toString('latin1')
