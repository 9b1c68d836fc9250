// Kept for its names: nothing in the product uses this file.

import { createPlatformQuery, type HostHandler, notFound } from './platformQuery.ts'

/**
 * Serves for single questions and for listeners alike; persistent tells them apart.
 */
interface HostRequest {
  /** A listener, which is answered with each event. */
  persistent: boolean
  /**
   * JSON text: {"method":…,"json":…} for a question, {"listen":…} for a listener.
   */
  request: string
  onSuccess(answer: string): void
  onFailure(code: number, error: string): void
}

/** What native hosts put on the page's window. */
interface HostWindow {
  /**
   * The number returned is the id that appQueryCancel takes.
   */
  appQuery?(request: HostRequest): number
  appQueryCancel?(requestId: number): void
  androidAppQuery?: { TriggerEvent(event: string, json: string): void }
  iosAppQuery?: { triggerMethodWithJSON(method: string, json: string): void }
  webkit?: { messageHandlers?: { iosAppQuery?: { postMessage(message: object): void } } }
}

/** A handler carries the id of each event that it listens to. */
type Listener = HostHandler & Record<`rid-${string}`, number | undefined>

/**
 * Its members are read at each use, so a host that is put on the window after this module has
 * loaded is still found.
 */
const host = globalThis as HostWindow

/**
 * The function given here returns undefined while the host is absent. TriggerEvent is called on
 * its object, so it keeps its receiver.
 */
export const androidAppQuery = createPlatformQuery('androidAppQuery', () => {
  const android = host.androidAppQuery
  return android && ((event, json) => android.TriggerEvent(event, JSON.stringify(json)))
})

export const iosAppQuery = createPlatformQuery('iosAppQuery', () => {
  const ios = host.iosAppQuery
  // The older interface wins where both exist. It takes the record as JSON text, the message
  // handler below takes the record itself.
  if (ios) return (method, json) => ios.triggerMethodWithJSON(method, JSON.stringify(json))
  const messages = host.webkit?.messageHandlers?.iosAppQuery
  return messages && ((method, json) => messages.postMessage({ method, json }))
})

/** Asks the native host that shows the page, whichever it is. */
export const AppQuery = Object.assign(query, {
  exists: hasGenericHost,
  enabled: hasGenericHost,

  // Without any host this does nothing. For a generic host the request's id is kept on the handler
  // function itself, so unbind needs the very same function, not an equal one.
  bind(event: string, handler: HostHandler): void {
    const platform = findPlatform()
    if (platform) platform.bind(event, handler)
    else if (host.appQuery) {
      ;(handler as Listener)[`rid-${event}`] = host.appQuery({
        persistent: true,
        request: JSON.stringify({ listen: event }),
        // Runs once for each event, since the request is persistent.
        onSuccess: (answer) => handler(readAnswer(answer) as never),
        onFailure: () => {},
      })
    }
  },

  unbind(event: string, handler: HostHandler): void {
    const platform = findPlatform()
    const requestId = (handler as Listener)[`rid-${event}`]
    // A platform forgets the event whichever handler is given; a generic host cancels just the
    // request whose id this handler carries.
    if (platform) platform.unbind(event)
    else if (requestId !== undefined) host.appQueryCancel?.(requestId)
  },
})

function query(method: string, json: object = {}): Promise<object> {
  const platform = findPlatform()
  if (platform) return platform(method, json)
  return new Promise((resolve, reject) => {
    // Thrown inside the executor, this becomes a rejection, so callers have one way of failure to
    // handle.
    if (!host.appQuery) throw notFound('appQuery')
    host.appQuery({
      persistent: false,
      request: JSON.stringify({ method, json }),
      onSuccess: (answer) => resolve(readAnswer(answer)),
      onFailure: (code, error) => reject({ code, error }),
    })
  })
}

/**
 * Android is asked before iOS, and the generic function serves when neither is there.
 */
function findPlatform() {
  return [androidAppQuery, iosAppQuery].find(({ exists }) => exists())
}

function hasGenericHost(): boolean {
  return host.appQuery !== undefined
}

function readAnswer(answer: string): object {
  try {
    return JSON.parse(answer)
  } catch {
    // A host may confirm with a text that isn't JSON, and the request should still resolve.
    return {}
  }
}
