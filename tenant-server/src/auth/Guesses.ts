import { readCookies } from '../http/cookies.ts'
import type { Call } from '../http/resource.ts'
import { hashSecret, newSecret } from './secrets.ts'

/** Failures within some minutes. A whole school may have one address, so its limit stops only a machine that guesses. */
const FAILURES = { own: 20, perAddress: 1000 }

const DEVICE_COOKIE = 'orvanta-device'

/**
 * The failures of a caller at one kind of guessable thing, such as class codes. They count against the guesser first:
 * the account that is meant, else the one that is signed in, else the device. An address never stops who is signed in.
 */
export class Guesses {
  private readonly call: Call
  private readonly own: string
  private readonly shared: string
  private readonly newDevice: string | undefined

  constructor(call: Call, what: string, meantAccount?: string) {
    this.call = call
    this.shared = `${what} from ${call.address}`
    // With its address, so that nobody can lock a user out from elsewhere.
    const meant = meantAccount === undefined ? undefined : `${call.address} ${meantAccount.toLowerCase()}`
    const known = meant ?? call.user?.id ?? readCookies(call.headers.cookie).get(DEVICE_COOKIE)
    this.newDevice = known === undefined ? newSecret() : undefined
    this.own = `${what} by ${hashSecret(known ?? this.newDevice ?? '')}`
  }

  get ownFailures(): number {
    return this.call.tries.countOf(this.own, this.call.now)
  }

  get areUsedUp(): boolean {
    const { tries, user, now } = this.call
    return this.ownFailures >= FAILURES.own || (!user && tries.countOf(this.shared, now) >= FAILURES.perAddress)
  }

  countFailure(): void {
    const { tries, now, setCookie } = this.call
    tries.add(this.own, now)
    tries.add(this.shared, now)
    if (this.newDevice) setCookie(DEVICE_COOKIE, this.newDevice)
  }

  /** Only for a success that proves the guesser's right to what was guessed, as a password does. */
  forgive(): void {
    this.call.tries.forget(this.own)
  }
}
