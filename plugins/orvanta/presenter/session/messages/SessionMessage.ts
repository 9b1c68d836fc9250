import type { CollabEnvelope } from '#foundation/collab/CollabEnvelope.ts'
import { CLASS_SESSION_CONSTANTS } from '../CLASS_SESSION_CONSTANTS.ts'

/** A message of a session's channels as a page gets it, its data unpacked. */
export interface SessionMessage extends CollabEnvelope {
  // biome-ignore lint/suspicious/noExplicitAny: the message's type tells what it carries
  data?: any
}

/** The user token of the learner whose coming or going a frame tells of. */
export function readPresenceToken({ action, client }: SessionMessage): string | undefined {
  return action && client?.type === CLASS_SESSION_CONSTANTS.CLIENT_TYPE.USER ? client.token : undefined
}
