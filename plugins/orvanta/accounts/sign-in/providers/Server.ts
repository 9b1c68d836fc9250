import { askSignInQuestion } from '#foundation/hosts/signInQuestion.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Accretion } from '../Accretion.ts'
import type { UrlParts } from '../OAUTH_EXCHANGE_TABLE.ts'
import { SSO_ERROR_CODES } from '../SSO_ERROR_CODES.ts'
import { PopupLogin } from './PopupLogin.ts'
import { RedirectLogin } from './RedirectLogin.ts'

export type ServerClass = new (accretion: Accretion) => Server

/** One provider's side of a sign-in: the person goes there and comes back with a code. */
export class Server {
  readonly accretion: Accretion

  constructor(accretion: Accretion) {
    this.accretion = accretion
  }

  static buildUrl({ protocol = 'http', hostname = 'localhost', port, pathname = '', query }: UrlParts = {}): string {
    const place = port && port !== 80 ? `:${port}` : ''
    return `${protocol}://${hostname}${place}${pathname}${query ? `?${new URLSearchParams(query)}` : ''}`
  }

  /** Gives the provider's code. With `redirect` the whole page leaves for the provider instead, and the promise fails. */
  async vowSession(redirect = false): Promise<string> {
    const state = redirect && this.hasOwnAddress ? askSignInQuestion() : generateHouseId(false)
    const address = this.buildAddress(state)
    if (redirect) {
      new RedirectLogin().login(address)
      return Promise.reject()
    }
    const login = new PopupLogin().login(address, this.returnsState ? state : undefined)
    return login.catch((failure) => Promise.reject(this.mapErrors(failure)))
  }

  /** What to tell of a failure. */
  mapErrors(failure: unknown): unknown {
    if (failure === SSO_ERROR_CODES.PING_FAILED) return SSO_ERROR_CODES.USER_CANCELLED
    if (typeof failure === 'string' && Object.hasOwn(SSO_ERROR_CODES, failure)) return failure
    console.warn('Received unknown error:', failure, 'in Server.mapErrors(). Defaulting to generic error.')
    return SSO_ERROR_CODES.INTERNAL_ERROR
  }

  /** False for the school's own provider: its address stands in the tenant's record, and its code is never exchanged. */
  protected get hasOwnAddress(): boolean {
    return Boolean(this.accretion.runtimeConfig?.urlParts)
  }

  protected get returnsState(): boolean {
    return this.hasOwnAddress
  }

  protected buildAddress(state: string): string {
    const { runtimeConfig, providerURL = '' } = this.accretion
    const parts = runtimeConfig?.urlParts
    return parts ? Server.buildUrl({ ...parts, query: { ...parts.query, state } }) : providerURL
  }
}
