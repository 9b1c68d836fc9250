import { FailedRequest } from '#foundation/rest/request.ts'
import type { SchoolRequests } from '#main-process/services/schoolRequests.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { host } from '../host.ts'

const { request, picture } = host.service<SchoolRequests>('school-requests')

interface AjaxRequest {
  /** The whole address. */
  url: string
  /** Sent as JSON. */
  data?: object
  timeoutMs?: number
}

/** Asks a back-end and gives the data of its answer; a refusal rejects with what it said. */
export const ajax = {
  get: <Data = unknown>({ url }: Pick<AjaxRequest, 'url'>) => send<Data>('GET', url),
  post: <Data = unknown>({ url, data, timeoutMs }: AjaxRequest) => send<Data>('POST', url, data, timeoutMs),
}

/** For what somebody waits who needs no answer. */
export const SHORT_PATIENCE = 5000

/** Whether anything answers at the address; rejects when nothing does before the patience of somebody who waits ends. */
export async function reach(url: string): Promise<void> {
  await request({ method: 'GET', url, timeoutMs: SHORT_PATIENCE })
}

/** A picture of the school's as a data address, for pages from files, which can't load it themselves. */
export const readPicture = (url: string): Promise<string> => picture(url)

async function send<Data>(method: 'GET' | 'POST', url: string, json?: object, timeoutMs?: number): Promise<Data> {
  return readAnswer(await request({ method, url, json, timeoutMs }))
}

/** The data of a school's answer; a refusal is thrown. */
export function readAnswer<Data>({ status, body }: { status: number; body: unknown }): Data {
  const isEnvelope = typeof body === 'object' && body !== null
  if (status < 200 || status > 299 || !isEnvelope) {
    const refusal = new FailedRequest(status, isEnvelope ? JSON.stringify(body) : String(body ?? ''))
    const key = refusal.responseJSON?.errorMsgKeys?.[0]
    if (isEndOfSignIn(refusal) && host.windows.shared.get('user')) host.send('login-expired', key)
    throw refusal
  }
  return (body as { data: Data }).data
}

/** Whether the school refuses somebody whom it has let in before. */
export function isEndOfSignIn(error: unknown): boolean {
  const key = error instanceof FailedRequest && error.responseJSON?.errorMsgKeys?.[0]
  return key === MESSAGE_KEYS.notLoggedIn || key === MESSAGE_KEYS.sessionInvalid
}
