import type { Actor } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { holds } from './core/rightsOf.ts'

/** What a colleague or another tab has deleted meanwhile doesn't keep the rest of a selection from its way. */
export function wasDeleted(actor: Actor, id: string): boolean {
  const entry = findEntry(actor.db, id, { evenDeleted: true })
  return !!entry?.deleted && holds(actor, entry)
}
