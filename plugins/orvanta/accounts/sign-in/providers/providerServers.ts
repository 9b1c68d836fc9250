import { showError } from '#foundation/notices/showNotice.ts'
import { explainRefusal } from '../../passwords/explainRefusal.ts'
import { SSO_ERROR_CODES } from '../SSO_ERROR_CODES.ts'
import { Server } from './Server.ts'

const { BAD_ACCRETION, PING_FAILED, USER_CANCELLED } = SSO_ERROR_CODES

/** In a redirect the page is gone before anything could follow. */
class LeavingServer extends Server {
  override vowSession(redirect = false): Promise<string> {
    const session = super.vowSession(redirect)
    if (!redirect) return session
    session.catch(() => undefined)
    return new Promise(() => {})
  }
}

/** Also for the app in the provider's drive. */
export class GoogleServer extends LeavingServer {
  override mapErrors = mapAnswer
}

export class Office365Server extends LeavingServer {
  override mapErrors = mapAnswer
}

export class FacebookServer extends Server {
  override mapErrors(failure: unknown): unknown {
    const isUnknownApplication = String((failure as { error_code?: unknown } | null)?.error_code) === '100'
    return isUnknownApplication ? BAD_ACCRETION : mapAnswer(failure)
  }
}

export class CleverServer extends LeavingServer {
  override mapErrors(failure: unknown): undefined {
    showError(explainRefusal(mapAnswer(failure)))
  }

  protected override buildAddress(state: string): string {
    const { cleverDistrictId } = this.accretion
    const district =
      cleverDistrictId && this.hasOwnAddress ? `&district_id=${encodeURIComponent(cleverDistrictId)}` : ''
    return super.buildAddress(state) + district
  }
}

/** The school's own directory, whose address stands in the tenant's record. */
export class AdfsServer extends Server {
  /** The school's server names what has failed. */
  override mapErrors(failure: unknown): unknown {
    return super.mapErrors((failure as { error?: unknown } | null)?.error ?? failure)
  }

  protected override get returnsState(): boolean {
    return true
  }

  protected override buildAddress(state: string): string {
    const address = super.buildAddress(state)
    return `${address}${address.includes('?') ? '&' : '?'}state=${state}`
  }
}

/** A record is what the provider brought back in place of a code. */
function mapAnswer(failure: unknown): unknown {
  return typeof failure === 'string' && failure !== PING_FAILED ? failure : USER_CANCELLED
}
