import type { IncomingHttpHeaders } from 'node:http'
import type { Session } from '../auth/sessions.ts'
import type { User } from '../auth/users.ts'
import { findPlace, readDevice } from '../resources/sessions/devices.ts'
import type { Store } from '../store/Store.ts'

const MB = 1024 * 1024
/** Bytes of a body. Strangers have little to say; a row that takes whole lessons names its own limit. */
const LONGEST_BODY = { stranger: MB / 16, guest: 4 * MB, student: MB, staff: MB }

/** Who sends a request: somebody who is signed in, a guest in a class session, or a stranger. */
export class Sender {
  readonly kind: 'stranger' | 'guest' | 'student' | 'staff'
  /**
   * The same over all of a person's connections, those of the event bus too. A guest has the device's, under whatever name
   * the class knows them. Strangers without one can't be told apart.
   */
  readonly name: string | undefined
  readonly session: Session | undefined
  readonly user: User | undefined
  /** Of a guest: the class session in which they are, or were until now. */
  readonly classSession: string | undefined
  readonly db: Store
  /** When the request came in. */
  readonly now: number
  readonly headers: IncomingHttpHeaders

  constructor({ db, now, headers }: Pick<Sender, 'db' | 'now' | 'headers'>, session: Session | undefined) {
    this.db = db
    this.now = now
    this.headers = headers
    this.session = session
    this.user = session?.user
    this.name = this.user?.id ?? readDevice(headers)
    if (this.user) this.kind = this.user.type === 'STUDENT' ? 'student' : 'staff'
    else {
      this.classSession = findPlace(this)
      this.kind = this.classSession ? 'guest' : 'stranger'
    }
  }

  /** Who takes part in a class session sends drawings, signed in or not. */
  get longestBody(): number {
    return LONGEST_BODY[this.user && findPlace(this) ? 'guest' : this.kind]
  }
}
