import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import type { Body, Participant } from './channels.ts'

/** What is passed on of somebody for whom a presenter speaks, such as the holder of a handset. */
const PUBLIC_FIELDS = ['id', 'userId', 'userName', 'displayName', 'firstName', 'middleName', 'lastName', 'fullName']

/** Only the school tells who comes and goes. */
const PRESENCE: unknown[] = ['register', 'unregister']

/** The id under which a message is sent; the empty text for a record that hides it. */
export function readSender(body: Body): string | undefined {
  const from = isPlainObject(body) ? body.from : undefined
  if (from === undefined || from === null || from === false) return undefined
  return String(isPlainObject(from) ? (from.id ?? '') : from)
}

/** A message as others get it: with the time, its sender as the school knows them, and without what only its sender may know. */
export function relayedBody(body: Body, { sessionId, names }: Participant, now: number): Body {
  if (!isPlainObject(body)) return wireBody(body)
  const { from, collaborationToken, client: _, ...rest } = body
  if (PRESENCE.includes(rest.action)) delete rest.action
  return {
    ...rest,
    ...(from === undefined
      ? {}
      : { from: isPlainObject(from) ? (names.get(String(from.id)) ?? pick(from, PUBLIC_FIELDS)) : from }),
    // Readers take everything before the last colon for the session's name.
    ...(collaborationToken && sessionId ? { collaborationToken: `${sessionId}:` } : {}),
    ts: now,
  }
}

/** Clients read a body that is a text as JSON, except this one. */
export function wireBody(body: Body): Body {
  return typeof body === 'string' && body !== 'rejected' ? JSON.stringify(body) : body
}

function pick(record: Record<string, unknown>, fields: readonly string[]): Record<string, unknown> {
  return Object.fromEntries(Object.entries(record).filter(([field]) => fields.includes(field)))
}
