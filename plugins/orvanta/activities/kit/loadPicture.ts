import { retryMedia } from '#foundation/rest/retryMedia.ts'

/** A game doesn't wait longer than this many milliseconds for one picture. */
const PATIENCE = 20_000

export function loadPicture(address: string): Promise<HTMLImageElement | undefined> {
  return new Promise((resolve) => {
    const image = new Image()
    retryMedia(image)
    const timer = setTimeout(() => resolve(undefined), PATIENCE)
    const end = (loaded?: HTMLImageElement) => {
      clearTimeout(timer)
      resolve(loaded)
    }
    image.onload = () => end(image)
    image.onerror = () => end()
    image.src = address
  })
}
