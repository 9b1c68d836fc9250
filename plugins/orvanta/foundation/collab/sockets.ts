import './globalName.ts'
import SockJS from 'sockjs-client'

interface Attempts {
  _connect(): void
  _transportTimeoutId?: ReturnType<typeof setTimeout>
}

/**
 * Where the network refuses sockets and holds streams back, the library comes to its third way. But it leaves the clock of
 * each way that has failed running, and so gives up the next one before that could be answered.
 */
const attempts = SockJS.prototype as unknown as Attempts
const { _connect: connect } = attempts
attempts._connect = function () {
  clearTimeout(this._transportTimeoutId)
  connect.call(this)
}

export { SockJS }
