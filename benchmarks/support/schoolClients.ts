import { EventBus } from '#foundation/collab/EventBus.ts'
import { COLLABORATION_ROOT, EVENT_BUS } from '#tenant-server/contract/paths.ts'
import { cookiesOf } from './cookiesOf.ts'

/** Somebody who sends requests to a school, with the cookie of the first answer that had one. */
export function caller(url: string) {
  let cookie = ''
  return async <Data = Record<string, string>>(path: string, body: object = {}): Promise<Data> => {
    const headers = { 'Content-Type': 'application/json', Cookie: cookie }
    const response = await fetch(`${url}/fundara/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
    if (!response.ok) throw new Error(`${path}: ${await response.text()}`)
    cookie ||= cookiesOf(response)
    return ((await response.json()) as { data: Data }).data
  }
}

/** A connection to a school's event bus, which has shown these proofs of who it is. */
export async function connect(url: string, ...proofs: object[]): Promise<EventBus> {
  const bus = new EventBus(`${url}${COLLABORATION_ROOT}${EVENT_BUS.path}`, { transports: ['websocket'] })
  await new Promise<unknown>((resolve, reject) => {
    bus.onopen = resolve
    bus.onclose = ({ reason }) => reject(new Error(`No connection to the event bus: ${reason}`))
  })
  for (const proof of proofs) bus.send(EVENT_BUS.login, proof)
  return bus
}
