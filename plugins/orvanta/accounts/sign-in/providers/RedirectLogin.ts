import { SSO_ERROR_CODES } from '../SSO_ERROR_CODES.ts'

export interface PollOptions {
  /** The window to watch. */
  ref?: Window | null
  /** What the address begins with once the provider has come back. */
  target: string
  /** The value that the provider was given to bring back; an answer with another one is no answer to our question. */
  state?: string
  /** Milliseconds between two looks. */
  delay?: number
  /** Milliseconds; 0 waits for ever. */
  timeout?: number
  /** Whether the window is still of use. */
  ping?: (window: Window) => boolean
}

/** The back-end's own start page of a sign-in lies on our origin too. */
const START_PAGE = 'saml/login/alias'

/** Sends the whole page to a provider, and reads what providers bring back. */
export class RedirectLogin {
  login(address: string): unknown {
    return location.replace(address)
  }

  /** The parameters of an address; none at all when it isn't written as one expects. */
  static parseCodes(address: unknown): Record<string, string> {
    const [, query, ...rest] = typeof address === 'string' ? address.split('?') : []
    if (query === undefined || rest.length) return {}
    const pairs = query.split('&').map((piece) => piece.split('='))
    if (pairs.some(([name]) => !name)) return {}
    try {
      return Object.fromEntries(pairs.map(([name, value = '']) => [name, decodeURIComponent(value)]))
    } catch {
      return {}
    }
  }

  /** Watches a window until the provider has brought a code back to our own origin, and closes it then. */
  static poll({ ref, target, state, delay = 600, timeout = 0, ping = () => true }: PollOptions): Promise<string> {
    if (!ref) return Promise.reject(SSO_ERROR_CODES.NO_BROKERAGE_WINDOW)
    return new Promise((resolve, reject) => {
      let waited = 0
      const stop = (settle: () => void) => {
        clearInterval(timer)
        settle()
      }
      const timer = setInterval(() => {
        waited += delay
        if (timeout && waited >= timeout) stop(() => reject(SSO_ERROR_CODES.POLL_TIMEOUT))
        else if (ref.closed || !isAlive(ref, ping)) stop(() => reject(SSO_ERROR_CODES.PING_FAILED))
        else {
          const address = readAddress(ref)
          if (!address.startsWith(target) || address.includes(START_PAGE)) return
          const codes = RedirectLogin.parseCodes(address.split('#', 1)[0])
          const isForeign = state !== undefined && codes.state !== state
          stop(() => {
            if (!codes.code) reject(codes)
            else if (isForeign) reject(SSO_ERROR_CODES.INTERNAL_ERROR)
            else resolve(codes.code)
          })
          ref.close()
        }
      }, delay)
    })
  }
}

function isAlive(window: Window, ping: (window: Window) => boolean): boolean {
  try {
    return ping(window)
  } catch {
    return false
  }
}

/** The pages of other origins keep their address to themselves. */
function readAddress(window: Window): string {
  try {
    return window.location.href
  } catch {
    return ''
  }
}
