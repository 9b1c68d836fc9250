import './globalName.ts'
import SockJS from 'sockjs-client'

/** What carries the messages. One that has no socket has a list of those that wait for the next request. */
interface Carrier {
  sendBuffer?: string[]
  sendSchedule(): void
}

interface Attempts {
  _connect(): void
  _transportTimeoutId?: ReturnType<typeof setTimeout>
  _transport?: Carrier | null
}

/** What one request carries. The school takes more, but not without a limit, and closes a connection that goes beyond. */
const MOST_IN_REQUEST = { characters: 250_000, messages: 500 }

/**
 * Where the network refuses sockets and holds streams back, the library comes to its third way. But it leaves the clock of
 * each way that has failed running, and so gives up the next one before that could be answered.
 */
const attempts = SockJS.prototype as unknown as Attempts
const { _connect: connect } = attempts
attempts._connect = function () {
  clearTimeout(this._transportTimeoutId)
  connect.call(this)
  if (this._transport?.sendBuffer) sendInParts(this._transport)
}

/** The library sends all that waits in one request, and after a long break that is more than the school takes. */
function sendInParts(carrier: Carrier): void {
  const { sendSchedule } = carrier
  carrier.sendSchedule = () => {
    const waiting = carrier.sendBuffer ?? []
    const later = waiting.splice(countFitting(waiting))
    sendSchedule.call(carrier)
    carrier.sendBuffer = later
  }
}

/** One message goes out however long it is. */
function countFitting(messages: readonly string[]): number {
  let characters = 0
  for (const [at, message] of messages.entries()) {
    characters += message.length
    if (at > 0 && (at === MOST_IN_REQUEST.messages || characters > MOST_IN_REQUEST.characters)) return at
  }
  return messages.length
}

export { SockJS }
