import type { Protocol } from 'devtools-protocol'
import type { DevToolsSession } from '../browser/DevTools.ts'

/** Whether a page can draw an SVG picture in time. */
export type DrawingJudge = (drawing: Buffer) => Promise<boolean>

type PausedRequest = Protocol.Fetch.RequestPausedEvent

/** Bytes. Detailed maps have fewer. */
const LONGEST = 10_000_000

/** Whether an SVG picture has just come for a page. Browsers go by its type alone. */
export function isDrawing({ responseStatusCode, responseHeaders = [] }: PausedRequest): boolean {
  const read = (header: string) => responseHeaders.find(({ name }) => name.toLowerCase() === header)?.value
  const isElsewhere = /^3/.test(`${responseStatusCode}`) && read('location') !== undefined
  return !isElsewhere && /image\/svg/i.test(read('content-type') ?? '')
}

/** Gives it to its page, if that can draw it: a short one may ask for a hundred million circles. */
export async function passDrawing(session: DevToolsSession, paused: PausedRequest, judge: DrawingJudge): Promise<void> {
  const { requestId, responseStatusCode = 200, responseHeaders = [] } = paused
  try {
    const drawing = await readBody(session, requestId)
    if (!(await judge(drawing))) throw new Error(`${paused.request.url} can't be drawn in time`)
    session.tell('Fetch.fulfillRequest', {
      requestId,
      responseCode: responseStatusCode,
      // It has been unpacked.
      responseHeaders: responseHeaders.filter(({ name }) => !/^content-(encoding|length)$/i.test(name)),
      body: drawing.toString('base64'),
    })
  } catch (error) {
    console.warn('drawings -> passDrawing', error)
    session.tell('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' })
  }
}

async function readBody(session: DevToolsSession, requestId: string): Promise<Buffer> {
  const { stream: handle } = await session.send('Fetch.takeResponseBodyAsStream', { requestId })
  const pieces: Buffer[] = []
  try {
    for (let length = 0; length <= LONGEST; length += pieces.at(-1)!.length) {
      const { data, base64Encoded, eof } = await session.send('IO.read', { handle })
      pieces.push(Buffer.from(data, base64Encoded ? 'base64' : 'utf8'))
      if (eof) return Buffer.concat(pieces)
    }
  } finally {
    session.tell('IO.close', { handle })
  }
  throw new Error('It is too long')
}
