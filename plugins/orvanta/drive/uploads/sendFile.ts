import { askSchool } from '#foundation/rest/askSchool.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { hasItsFiles, type Reply } from '#foundation/rest/repeatRequest.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { keepSignedIn } from '#foundation/users/keepSignedIn.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'

/** A browser has six lines to a server, and the page needs some for itself. */
const AT_ONCE = 3

export interface Sending {
  /** Below the root of the REST calls. */
  path: string
  file: File
  fields: Record<string, string | undefined>
  /** Nothing else is sent beside it. */
  isAlone?: boolean
  signal: AbortSignal
  onProgress: (percent: number) => void
}

const running = new Set<Promise<unknown>>()
/** The files whose bytes are still to go, also those that wait for their turn. */
const unsent = new Set<Sending>()
let letSignInEnd: (() => void) | undefined

const askBeforeLeaving = (event: Event) => event.preventDefault()

/** Sends a file in the form field "file". It fails with a `FailedRequest`, or with the signal's reason. */
export async function sendFile(sending: Sending): Promise<RestEnvelope> {
  markUnsent(sending)
  try {
    while (running.size >= (sending.isAlone ? 1 : AT_ONCE)) await Promise.race(running)
    sending.signal.throwIfAborted()
    const answer = post(sending)
    const turn: Promise<unknown> = Promise.allSettled([answer]).then(() => running.delete(turn))
    running.add(turn)
    return await answer
  } finally {
    markSent(sending)
  }
}

function markUnsent(sending: Sending): void {
  unsent.add(sending)
  // The school takes a file only of who is still signed in when it has arrived, and a film may need longer than that lasts.
  letSignInEnd ??= keepSignedIn()
  addEventListener('beforeunload', askBeforeLeaving)
}

function markSent(sending: Sending): void {
  unsent.delete(sending)
  if (unsent.size > 0) return
  removeEventListener('beforeunload', askBeforeLeaving)
  letSignInEnd?.()
  letSignInEnd = undefined
}

async function post(sending: Sending): Promise<RestEnvelope> {
  const { path, file, fields, signal } = sending
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) if (value) form.append(name, value)
  form.append('file', file)
  const url = `${Environment.url}/fundara${path}`
  const answer = askSchool({ method: 'POST', url, body: form }, (headers) => sendOnce({ sending, url, form, headers }))
  const { status, text } = await Promise.race([answer, untilAborted(signal)])
  if (status === 200 && text) return JSON.parse(text)
  const key = await reasonFor(status, form)
  throw new FailedRequest(status, key ? JSON.stringify({ errorMsgKeys: [key] }) : text)
}

/** Why a file hasn't come through, where the school itself can't tell. */
async function reasonFor(status: number, form: FormData): Promise<string | undefined> {
  // A proxy before the school takes less than the school itself.
  if (status === 413) return MESSAGE_KEYS.fileTooLarge
  return status === 0 && !(await hasItsFiles(form)) ? 'error.resource.not.found' : undefined
}

interface Form {
  sending: Sending
  url: string
  form: FormData
  headers: Record<string, string>
}

/** Only this older kind of request tells how much of it has been sent. */
function sendOnce({ sending, url, form, headers }: Form): Promise<Reply> {
  const { signal, onProgress } = sending
  signal.throwIfAborted()
  markUnsent(sending)
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('POST', url)
    request.withCredentials = true
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.addEventListener('progress', ({ loaded, total }) => onProgress(Math.floor((100 * loaded) / total)))
    request.upload.addEventListener('load', () => markSent(sending))
    request.addEventListener('loadend', () => {
      if (signal.aborted) reject(signal.reason)
      else resolve({ status: request.status, text: request.responseText })
    })
    signal.addEventListener('abort', () => request.abort())
    request.send(form)
  })
}

function untilAborted(signal: AbortSignal): Promise<never> {
  return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
}
