import type { Protocol } from 'devtools-protocol'
import { Turns } from '../../Turns.ts'
import { ConnectionEnded, type DevToolsSession } from '../browser/DevTools.ts'

export interface PictureJudge {
  /** Gives what a page shows of a picture of the web: the whole, a smaller one, or nothing. */
  judge(picture: Buffer, isDrawing: boolean): Promise<Buffer | undefined>
  /** Whether the photos at an address are known to be harmless. To look at a large one takes a second. */
  trusts(address: string): boolean
}

type PausedRequest = Protocol.Fetch.RequestPausedEvent

/** Bytes. Detailed maps have fewer, and so have photos of any camera. */
const LONGEST = { drawing: 10_000_000, photo: 70_000_000 }
/** Of all that are on their way. A lesson may name hundreds, and main has to hold each. */
const MOST_HELD = 500_000_000
let held = 0
/** Bytes. What else main and the browser tell each other passes between two. */
const PIECE = 64 * 1024
/** For the same reason, one picture goes to the browser at a time. */
const answers = new Turns()
/** Of all other answers browsers show the picture, whatever way they name. */
const REDIRECTS = [301, 302, 303, 307, 308]

/** Whether a picture has just come that must be looked at, and not only the way to it. */
export function isUnsure(paused: PausedRequest, judge: PictureJudge): boolean {
  const { resourceType, responseStatusCode, responseHeaders, request } = paused
  if (resourceType !== 'Image' || responseStatusCode === undefined) return false
  if (REDIRECTS.includes(responseStatusCode) && read('location', responseHeaders)) return false
  return isDrawing(paused) || !judge.trusts(request.url)
}

/** Gives it to its page in a form that this can show at once: a few kilobytes may be gigabytes of pixels, or circles without end. */
export async function passPicture(session: DevToolsSession, paused: PausedRequest, judge: PictureJudge): Promise<void> {
  const { requestId, responseStatusCode = 200, responseHeaders = [] } = paused
  const isSvg = isDrawing(paused)
  const pieces: Buffer[] = []
  try {
    // Each of its parts would have a type of its own.
    if (/multipart/i.test(read('content-type', responseHeaders))) throw new Error('It has several pictures')
    await readBody(session, requestId, pieces, isSvg ? LONGEST.drawing : LONGEST.photo)
    const picture = await judge.judge(Buffer.concat(pieces), isSvg)
    if (!picture) throw new Error(`${paused.request.url} can't be shown in time`)
    await answers.take(() =>
      session.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: responseStatusCode,
        // It has been unpacked.
        responseHeaders: responseHeaders.filter(({ name }) => !/^content-(encoding|length)$/i.test(name)),
        body: picture.toString('base64'),
      }),
    )
  } catch (error) {
    if (error instanceof ConnectionEnded) return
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

/** Browsers go by its type alone, and by the last where there are several. */
const isDrawing = ({ responseHeaders }: PausedRequest) => /image\/svg/i.test(read('content-type', responseHeaders))

const lengthOf = (pieces: Buffer[]) => pieces.reduce((sum, { length }) => sum + length, 0)

/** All that the headers of a name say. */
const read = (header: string, headers: Protocol.Fetch.HeaderEntry[] = []) =>
  headers.flatMap(({ name, value }) => (name.toLowerCase() === header ? value : [])).join('')
