import { Failures } from '../../work/Failures.ts'
import { inWorker } from '../../work/inWorker.ts'
import type { MostSides } from './shrinkPicture.ts'

const failures = new Failures()

/**
 * A picture, by its path or its bytes, turned as it was taken and shrunk to have no longer sides, without its camera's notes.
 * Of one that was cut off it shows what there is, as browsers do. Nothing for what is no picture or takes too much.
 */
export async function scalePicture(
  picture: string | Buffer,
  sides: MostSides,
  format: 'webp' | 'jpeg' = 'webp',
): Promise<{ bytes: Buffer; type: string } | undefined> {
  const path = typeof picture === 'string' ? picture : undefined
  if (path && failures.has(path)) return undefined
  const bytes = await inWorker('shrinkPicture', picture, sides, format).catch((error: Error) => {
    if (error.name !== 'AbortError') throw error
    if (path) failures.add(path)
    return undefined
  })
  return bytes && { bytes: Buffer.from(bytes), type: `image/${format}` }
}
