import { AsyncLocalStorage } from 'node:async_hooks'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'
import { PASSWORD } from '../support/startServer.ts'

const current = new AsyncLocalStorage<Device>()
const send = globalThis.fetch
/** What a browser says when it gets no answer. */
const NO_ANSWER = () => new TypeError('Failed to fetch')

/** One of a user's devices, with a sign-in, a storage and a network of its own. */
export class Device {
  isOnline = true
  /** Requests get through, and their answers are lost. */
  isDeaf = false
  /** Asked when this device would undo what the other has saved: whether it is to. */
  askToReplace: () => boolean = () => true
  private readonly url: string
  private readonly stored = new Map<string, string>()
  private cookie = ''

  constructor(url: string) {
    this.url = url
  }

  async signIn(userId: string): Promise<this> {
    await this.post('login/submit', { userId, password: PASSWORD })
    return this
  }

  /** Has the work, and all that follows from it later, use this device's storage. */
  run<Result>(work: () => Result): Result {
    return current.run(this, work)
  }

  /** Fails with the refusal's keys, or as a request does that gets no answer. */
  async post<Data>(path: string, body: object, key = generateHouseId()): Promise<Data> {
    const headers = { 'Content-Type': 'application/json', [REQUEST_HEADERS.key]: key }
    const request = { method: 'POST', headers, body: JSON.stringify(body) }
    const response = await this.fetch(`/fundara/${path}`, request)
    const answer = (await response.json()) as { data: Data; errorMsgKeys?: string[] }
    if (!response.ok) throw answer
    return answer.data
  }

  async fetch(path: string, request: RequestInit = {}): Promise<Response> {
    if (!this.isOnline) throw NO_ANSWER()
    const headers = new Headers(request.headers)
    headers.set('Cookie', this.cookie)
    const response = await send(this.url + path, { ...request, headers }).catch(() => Promise.reject(NO_ANSWER()))
    const text = await response.text()
    if (this.isDeaf || !this.isOnline) throw NO_ANSWER()
    for (const cookie of response.headers.getSetCookie()) this.cookie = `${cookie.split(';')[0]}; ${this.cookie}`
    return new Response(text, { status: response.status })
  }

  get storage() {
    const { stored } = this
    return {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => void stored.set(key, value),
      removeItem: (key: string) => void stored.delete(key),
    }
  }
}

/** The device whose page is at work. */
export const currentDevice = () => current.getStore()

Object.defineProperty(globalThis, 'localStorage', { get: () => current.getStore()?.storage, configurable: true })
