import type { User } from '../auth/users.ts'
import type { Store } from '../store/Store.ts'
import type { Bus } from './Bus.ts'

/** Whom a connection has proved to speak for. */
export interface Participant {
  user?: User
  /** The public name of the user's session among people who work together. */
  sessionId?: string
  /** What stands for the browser in which the user has signed in. */
  browser?: string | null
  /** Its tokens in class sessions. */
  userTokens: Set<string>
  /** The hash by which the school knows the learner's device. */
  device?: string
  /** The ids under which it may send, each with what the school knows of that sender and others may. */
  names: Map<string, Record<string, string>>
}

/** What a channel's row gets when a connection wants something of it. */
export interface BusCall<Param extends string = string> {
  db: Store
  now: number
  /** Milliseconds without a request after which a sign-in has ended. */
  sessionIdle: number
  bus: Bus
  who: Participant
  /** The addresses at which the connection listens, the latest last. */
  heard: readonly string[]
  params: Record<Param, string>
  /** Tells this connection alone something, as if at that address. */
  answer: (address: string, body: Body) => void
  /** Whether its sender has been signed out since. What is still to be done for it then isn't done. */
  isCut: () => boolean
}

// biome-ignore lint/suspicious/noExplicitAny: features agree on the bodies among themselves
export type Body = any

/** Who may do what at an address. What a row leaves out, nobody may. */
export interface ChannelRow<Param extends string = string> {
  hear?: (call: BusCall<Param>) => boolean
  send?: (call: BusCall<Param>, body: Body) => boolean
  /** Lets a connection pass on what others have said. */
  speakForOthers?: (call: BusCall<Param>) => boolean
  /** The server itself takes what is sent here. Nobody waits for a promise of it. */
  receive?: (call: BusCall<Param>, body: Body) => unknown
  /** What the server does beside passing a publication on. Nobody waits for a promise of it either. */
  overhear?: (call: BusCall<Param>, body: Body) => unknown
  /** A connection has begun to listen. */
  arrive?: (call: BusCall<Param>) => void
  /** A connection listens no more: it has ended, given the address up or lost the right to it. */
  depart?: (call: BusCall<Param>) => void
  /** The first listener has come. */
  come?: (call: BusCall<Param>) => void
  /** The last listener has gone and stayed away for a while. */
  go?: (call: BusCall<Param>) => void
}

type ParamNames<Address> = Address extends `${infer First}.${infer Rest}`
  ? ParamNames<First> | ParamNames<Rest>
  : Address extends `${string}:${infer Name}`
    ? Name
    : never

export type Channels = readonly { address: string; parts: readonly string[]; row: ChannelRow }[]

/** A table of addresses with dots or slashes between their parts; a part that begins with a colon stands for any text. */
export function channels<Address extends string>(
  rows: {
    [Each in Address]: ChannelRow<ParamNames<Each>>
  },
): Channels {
  // A row gets exactly the parameters that its own address names.
  return Object.entries(rows).map(([address, row]) => ({ address, parts: partsOf(address), row: row as ChannelRow }))
}

/** The separators count as parts, so that no address has a second spelling. */
const partsOf = (address: string) => address.split(/([./])/)

/** The first row for an address. */
export function findChannel(table: Channels, address: string) {
  const given = partsOf(address)
  for (const { address: name, parts, row } of table) {
    if (parts.length !== given.length) continue
    const fits = parts.every((part, index) => (part.startsWith(':') ? given[index] !== '' : part === given[index]))
    if (!fits) continue
    const params = Object.fromEntries(parts.map((part, index) => [part.slice(1), given[index] ?? '']))
    return { name, row, params }
  }
  return undefined
}
