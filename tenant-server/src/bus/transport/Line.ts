import type { IncomingMessage } from 'node:http'
import { DEEPEST_JSON, nestsDeeperThan } from '#foundation/records/nestsDeeperThan.ts'
import type { HeldMemory } from '../../http/HeldMemory.ts'
import type { Sender } from '../../http/Sender.ts'

const MB = 1024 * 1024

/** A connection that goes beyond one of these is closed; its page comes back with a new one. */
export const LIMITS = {
  /** The bytes that it may send in all before it has logged in, and the milliseconds that it has for that. */
  beforeLogin: 64 * 1024,
  loginTime: 20_000,
  /** The milliseconds that one which listens by requests may stay without an open one. */
  pollPause: 5000,
  frame: 4 * MB,
  /** The pieces in which one may come, each of which takes memory of its own. Browsers send the longest in some forty. */
  fragments: 1000,
  messagesInFrame: 1000,
  /** Those that may wait for their turn: more than a page's own fit into one packet, after which it has to wait. */
  texts: 1000,
  textsBeforeLogin: 300,
  /** The bytes that may wait for it to read them. */
  waiting: 16 * MB,
}

/** One page's connection, as the bus sees it. */
export interface Line {
  write: (message: Outgoing) => void
  close: () => void
}

/** What the bus gives for each new line. */
export interface Listener {
  take: (text: string) => void
  /** Does what a page has asked for by sending. Gives the end of the wait, if it has to wait. */
  inTurn: (work: () => void) => Promise<void> | undefined
  end: () => void
  /** A stranger until the login. */
  kindOf: () => Sender['kind']
}

export interface Exchange {
  welcome: (line: Line) => Listener
  isAllowed: (request: IncomingMessage) => boolean
  /** Tells the operator why a connection was closed. */
  complain: (reason: string) => void
  memory: HeldMemory
}

/** A message for many pages, which is put into its frame only once. */
export class Outgoing {
  readonly text: string
  /** The sockets that haven't taken all of it yet. */
  readers = 0
  private framed: Buffer | undefined

  constructor(text: string) {
    this.text = text
  }

  get frame(): Buffer {
    this.framed ??= Buffer.from(`a${JSON.stringify([this.text])}`)
    return this.framed
  }
}

/** The messages in what a page has sent: one text or a list of them, as JSON. Nothing when it is anything else. */
export function readMessages(frame: string): string[] | undefined {
  if (nestsDeeperThan(1, frame)) return undefined
  let messages: unknown[]
  try {
    messages = frame === '' ? [] : [JSON.parse(frame)].flat()
  } catch {
    return undefined
  }
  const isSound = (message: unknown) => typeof message === 'string' && !nestsDeeperThan(DEEPEST_JSON, message)
  return messages.length <= LIMITS.messagesInFrame && messages.every(isSound) ? (messages as string[]) : undefined
}
