import { ensureSignedIn } from './ensureSignedIn.ts'
import { untilAnswering } from './untilAnswering.ts'

type Media = HTMLImageElement | HTMLMediaElement

/** The addresses that have failed once. The next time, it is told: the file may be broken, or not for this user. */
const failed = new WeakMap<Media, string>()
/** All wait together for a network that is gone, or for the user's sign-in that has ended. */
let waiting: Promise<unknown> | undefined

/**
 * Has the pictures, sounds and films of a page, or one that stands on none, asked for again when a bad network has lost
 * them, or the user's sign-in had ended. A browser asks only once, and a question would stay without its picture.
 */
export function retryMedia(place: EventTarget): void {
  place.addEventListener('error', handleError, true)
}

function handleError(event: Event): void {
  const { target: media } = event
  if (!(media instanceof HTMLImageElement || media instanceof HTMLMediaElement)) return
  const { src } = media
  const isOfSchool = location.protocol !== 'file:' && src.startsWith(`${location.origin}/`)
  // What has played breaks off for other reasons, and would begin anew.
  const hasBegun = media instanceof HTMLMediaElement && media.readyState > 0
  if (!isOfSchool || hasBegun || failed.get(media) === src) return
  failed.set(media, src)
  event.stopImmediatePropagation()
  waiting ??= untilAnswering()
    .then(ensureSignedIn)
    .finally(() => {
      waiting = undefined
    })
  // It may show another one by then.
  void waiting.then(() => media.src === src && reload(media, src))
}

function reload(media: Media, src: string): void {
  if (media instanceof HTMLImageElement) {
    media.src = src
    return
  }
  const { paused } = media
  media.load()
  // A failure is heard as the element's own.
  if (!paused) media.play().catch(() => undefined)
}
