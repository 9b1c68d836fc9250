import { Environment } from '#foundation/rest/Environment.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { FailedRequest } from '#foundation/rest/request.ts'

/** A browser has six lines to a server, and the page needs some for itself. */
const AT_ONCE = 3

interface Sending {
  /** Below the root of the REST calls. */
  path: string
  file: File
  fields: Record<string, string | undefined>
  signal: AbortSignal
  onProgress: (percent: number) => void
}

const running = new Set<Promise<unknown>>()
/** The files whose bytes are still to go, also those that wait for their turn. */
const unsent = new Set<Sending>()

const askBeforeLeaving = (event: Event) => event.preventDefault()

/** Sends a file in the form field "file". It fails with a `FailedRequest`, or with the signal's reason. */
export async function sendFile(sending: Sending): Promise<RestEnvelope> {
  unsent.add(sending)
  addEventListener('beforeunload', askBeforeLeaving)
  try {
    while (running.size >= AT_ONCE) await Promise.race(running)
    sending.signal.throwIfAborted()
    const answer = post(sending)
    const turn: Promise<unknown> = Promise.allSettled([answer]).then(() => running.delete(turn))
    running.add(turn)
    return await answer
  } finally {
    markSent(sending)
  }
}

function markSent(sending: Sending): void {
  unsent.delete(sending)
  if (unsent.size === 0) removeEventListener('beforeunload', askBeforeLeaving)
}

/** Only this older kind of request tells how much of it has been sent. */
function post(sending: Sending): Promise<RestEnvelope> {
  const { path, file, fields, signal, onProgress } = sending
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) if (value) form.append(name, value)
  form.append('file', file)
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('POST', `${Environment.url}/fundara${path}`)
    request.withCredentials = true
    request.responseType = 'json'
    request.upload.addEventListener('progress', ({ loaded, total }) => onProgress(Math.floor((100 * loaded) / total)))
    request.upload.addEventListener('load', () => markSent(sending))
    request.addEventListener('loadend', () => {
      const { status, response } = request
      if (status === 200 && response) resolve(response)
      else reject(signal.aborted ? signal.reason : new FailedRequest(status, JSON.stringify(response)))
    })
    signal.addEventListener('abort', () => request.abort())
    request.send(form)
  })
}
