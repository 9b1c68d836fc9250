import { PageUser } from '#foundation/rest/PageUser.ts'
import { retryMedia } from '#foundation/rest/retryMedia.ts'

/** A game doesn't wait longer than this many seconds for one picture, beside those in which its user signs in again. */
const PATIENCE = 20

export function loadPicture(address: string): Promise<HTMLImageElement | undefined> {
  return new Promise((resolve) => {
    const image = new Image()
    retryMedia(image)
    let patience = PATIENCE
    const timer = setInterval(() => {
      if (!PageUser.isAsked) patience -= 1
      if (patience === 0) end()
    }, 1000)
    const end = (loaded?: HTMLImageElement) => {
      clearInterval(timer)
      resolve(loaded)
    }
    image.onload = () => end(image)
    image.onerror = () => end()
    image.src = address
  })
}
