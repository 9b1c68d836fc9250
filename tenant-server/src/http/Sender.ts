import type { IncomingHttpHeaders } from 'node:http'
import type { Session } from '../auth/sessions.ts'
import { findDeviceMembers, readDevice } from '../resources/sessions/devices.ts'
import type { Store } from '../store/Store.ts'

const MB = 1024 * 1024
/** Bytes of a body. Strangers have little to say; a row that takes whole lessons names its own limit. */
const LONGEST_BODY = { stranger: MB / 16, guest: 4 * MB, student: MB, staff: MB }

interface Asking {
  db: Store
  now: number
  headers: IncomingHttpHeaders
}

/** Who sends a request: somebody who is signed in, a guest in a class session, or a stranger. */
export class Sender {
  readonly kind: 'stranger' | 'guest' | 'student' | 'staff'
  /** The same over all of a person's connections, those of the event bus too. Nobody can tell strangers apart. */
  readonly name: string | undefined
  readonly session: Session | undefined
  private readonly asking: Asking

  constructor(asking: Asking, session: Session | undefined) {
    const [place] = session ? [] : findDeviceMembers(asking)
    if (session) this.kind = session.user.type === 'STUDENT' ? 'student' : 'staff'
    else this.kind = place ? 'guest' : 'stranger'
    this.name = session?.user.id ?? place?.userToken
    this.session = session
    this.asking = asking
  }

  /** A class waits for its teacher, so no teacher waits for what they have sent themselves. */
  get takesTurns(): boolean {
    return this.kind === 'student' || this.kind === 'guest'
  }

  /** Who takes part in a class session sends drawings, signed in or not. */
  get longestBody(): number {
    const isInClass = this.session && findDeviceMembers(this.asking).length > 0
    return LONGEST_BODY[isInClass ? 'guest' : this.kind]
  }

  /** What tells a request that comes again from another's. A guest joins by one that came before there was a name. */
  get proof(): string | undefined {
    return this.session?.user.id ?? readDevice(this.asking.headers)
  }
}
