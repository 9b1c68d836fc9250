/** A hosted page asks for an operation of the native services. */
export interface HostRequest {
  ID: number
  type: string
  call: string
  args: unknown[]
}

/** What the operation with this number has given. */
export interface HostReply {
  ID: number
  result: unknown
}

/** An event of the hosting page's document. */
export interface HostEvent {
  event: string
}

/** Both pages come from the device itself. */
export const LOCAL_ORIGIN = 'http://localhost'

/** The store apps' runtime shows hosted pages in views of its own, which take no window messages. */
export const isStoreApp = (page: object) => 'Windows' in page

/** The record in a message; nothing when other scripts of the page have sent it. */
export function readMessage<Message>(text: unknown): Message | undefined {
  if (typeof text !== 'string') return undefined
  try {
    const message: unknown = JSON.parse(text)
    return typeof message === 'object' && message ? (message as Message) : undefined
  } catch {
    return undefined
  }
}
