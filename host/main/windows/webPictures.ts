import type { Protocol } from 'devtools-protocol'
import type { DevToolsSession } from '../browser/DevTools.ts'

/** Gives what a page shows of a picture of the web: the whole, a smaller one, or nothing. */
export type PictureJudge = (picture: Buffer, isDrawing: boolean) => Promise<Buffer | undefined>

type PausedRequest = Protocol.Fetch.RequestPausedEvent

/** Bytes. Detailed maps have fewer, and so have photos of any camera. */
const LONGEST = { drawing: 10_000_000, photo: 100_000_000 }
/** Of all that are on their way. A lesson may name hundreds, and main has to hold each. */
const MOST_HELD = 500_000_000
let held = 0
/** Bytes. What else main and the browser tell each other passes between two. */
const PIECE = 256 * 1024

/** Whether a picture has just come, and not only the way to it. */
export function isPicture({ resourceType, responseStatusCode, responseHeaders }: PausedRequest): boolean {
  if (resourceType !== 'Image' || responseStatusCode === undefined) return false
  return !/^3/.test(`${responseStatusCode}`) || read('location', responseHeaders) === undefined
}

/** Gives it to its page in a form that this can show at once: a few kilobytes may be gigabytes of pixels, or circles without end. */
export async function passPicture(session: DevToolsSession, paused: PausedRequest, judge: PictureJudge): Promise<void> {
  const { requestId, responseStatusCode = 200, responseHeaders = [] } = paused
  // Browsers go by its type alone.
  const isDrawing = /image\/svg/i.test(read('content-type', responseHeaders) ?? '')
  const pieces: Buffer[] = []
  try {
    await readBody(session, requestId, pieces, isDrawing ? LONGEST.drawing : LONGEST.photo)
    const picture = await judge(Buffer.concat(pieces), isDrawing)
    if (!picture) throw new Error(`${paused.request.url} can't be shown in time`)
    session.tell('Fetch.fulfillRequest', {
      requestId,
      responseCode: responseStatusCode,
      // It has been unpacked.
      responseHeaders: responseHeaders.filter(({ name }) => !/^content-(encoding|length)$/i.test(name)),
      body: picture.toString('base64'),
    })
  } catch (error) {
    console.warn('webPictures -> passPicture', error)
    session.tell('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' })
  } finally {
    held -= lengthOf(pieces)
  }
}

async function readBody(session: DevToolsSession, requestId: string, pieces: Buffer[], longest: number): Promise<void> {
  const { stream: handle } = await session.send('Fetch.takeResponseBodyAsStream', { requestId })
  try {
    while (lengthOf(pieces) <= longest && held <= MOST_HELD) {
      const { data, base64Encoded, eof } = await session.send('IO.read', { handle, size: PIECE })
      const piece = Buffer.from(data, base64Encoded ? 'base64' : 'utf8')
      pieces.push(piece)
      held += piece.length
      if (eof) return
    }
  } finally {
    session.tell('IO.close', { handle })
  }
  throw new Error('It is too long')
}

const lengthOf = (pieces: Buffer[]) => pieces.reduce((sum, { length }) => sum + length, 0)

const read = (header: string, headers: Protocol.Fetch.HeaderEntry[] = []) =>
  headers.find(({ name }) => name.toLowerCase() === header)?.value
