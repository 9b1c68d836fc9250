import type { Call } from '../http/resource.ts'
import { findBrowser, findOwner, nameBrowser } from './browsers.ts'
import { foldLogin } from './foldLogin.ts'
import { hashSecret, newSecret } from './secrets.ts'
import { WINDOW } from './Tries.ts'

/** Failures within some minutes. A whole school may have one address, so its limit is only for machines that guess. */
const FAILURES = { own: 20, perAddress: 1000 }

interface Strangers {
  name: string
  /** So many failures are free. */
  free: number
}

/**
 * The failures of a caller at one kind of guessable thing, such as class codes. Whoever can be told from others is
 * stopped by their own. Strangers can't, so theirs only make them pass one by one, no faster than the limit allows.
 */
export class Guesses {
  private readonly call: Call
  private readonly own: string | undefined
  private readonly strangers: Strangers[]
  private readonly newBrowser: string | undefined

  private constructor(call: Call, { own, strangers }: { own?: string; strangers: Strangers[] }, newBrowser?: string) {
    this.call = call
    this.own = own
    this.strangers = strangers
    this.newBrowser = newBrowser
  }

  /** They count for who is signed in, else for the browser. */
  static at(call: Call, what: string): Guesses {
    const { user, address } = call
    const newBrowser = user || findBrowser(call) ? undefined : newSecret()
    const own = `${what} by ${hashSecret(user?.id ?? findBrowser(call) ?? newBrowser ?? '')}`
    const strangers = user ? [] : [{ name: `${what} from ${address}`, free: FAILURES.perAddress }]
    return new Guesses(call, { own, strangers }, newBrowser)
  }

  /**
   * At a password they count for the browser only if this account has been signed in there before. They are forgiven
   * with a new one, as `stored` is another then.
   */
  static atPassword(call: Call, login: string, stored: string | null, knownBrowser: string | undefined): Guesses {
    const meant = hashSecret(`${foldLogin(login)} ${stored}`)
    if (knownBrowser) return new Guesses(call, { own: `sign-in of ${meant} in ${knownBrowser}`, strangers: [] })
    const address = `sign-in from ${call.address}`
    const strangers = [
      { name: `${address} of ${meant}`, free: FAILURES.own },
      { name: address, free: FAILURES.perAddress },
    ]
    return new Guesses(call, { strangers })
  }

  /** Of the caller, or of the strangers who mean the same. */
  get failures(): number {
    return this.countOf(this.own ?? this.strangers[0]!.name)
  }

  get areUsedUp(): boolean {
    return this.own !== undefined && this.countOf(this.own) >= FAILURES.own
  }

  /** Strangers have failed so often that each has to wait for its turn. */
  get areCrowded(): boolean {
    return this.crowded.length > 0
  }

  async waitForTurn(): Promise<void> {
    const person = findOwner(this.call)
    for (const { name, free } of this.crowded) await this.call.tries.lanes.pass(name, WINDOW / free, person)
  }

  /**
   * The same guess again is none, also by others at the address: while a school waits for its lessons to begin, all its
   * phones enter their classes' codes over and over.
   */
  countFailure(guess?: string): void {
    const { tries, now } = this.call
    if (guess !== undefined && !tries.begin(`${this.names.at(-1)}: ${guess}`, 1, now)) return
    for (const name of this.names) tries.add(name, now)
    if (this.newBrowser) nameBrowser(this.call, this.newBrowser)
  }

  /**
   * Only for a success that proves the guesser's right to what was guessed, as a password does. These failures were slips,
   * of which a whole school makes many when it gets its first passwords.
   */
  forgive(): void {
    const { failures } = this
    for (const name of this.names) this.call.tries.takeBack(name, failures)
  }

  /** Under which failures count, the narrowest first. */
  private get names(): string[] {
    return [this.own, ...this.strangers.map(({ name }) => name)].filter((name) => name !== undefined)
  }

  private get crowded(): Strangers[] {
    return this.strangers.filter(({ name, free }) => this.countOf(name) >= free)
  }

  private countOf(name: string): number {
    return this.call.tries.countOf(name, this.call.now)
  }
}
