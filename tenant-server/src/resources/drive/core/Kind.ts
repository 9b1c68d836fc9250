import type { FIRST_TITLES } from '../../lessons/firstTitles.ts'
import type { CoverRoom } from './CoverRoom.ts'
import type { Copies } from './copyEntry.ts'
import type { Actor, Entry, Reader } from './Entry.ts'
import type { Rights } from './Rights.ts'

/** What a type of object tells the drive. The core has checked the rights, and holds the transaction. */
export interface Kind {
  /**
   * The object's own fields, which go on top of `toWire` into the `driveEntry` of its details.
   * Answers and teacher notes only with `rights.answers`.
   */
  describe(reader: Reader, entry: Entry, rights: Rights): object
  /** The few fields that a list's row shows beside those of the entry, such as a cover card. Never content. */
  summarize?(reader: Reader, entry: Entry, covers?: CoverRoom): object
  /**
   * Stores a copy of the object, with all that it holds, under `copy.objectId`. The new entry and its files stand
   * already. Without `rights.answers` the copy gets no answers and no teacher notes. What it uses without holding it
   * comes by `copyUsed`. A long copy may be made in steps, between which others have their turn.
   */
  copy(actor: Actor, original: Entry, copy: Entry, rights: Rights, made: Copies): undefined | Generator<undefined>
  /** Its entry has been stored with another name, other properties or a new date. */
  didChange?(reader: Reader, entry: Entry): void
  /** Its entry is about to be deleted: what it takes out of the tree now stays. */
  willRemove?(actor: Actor, entry: Entry): void
  /** It is certain by now that its entry goes, whose files are still known. */
  isGoing?(actor: Actor, entry: Entry): void
  /**
   * What `remove` deletes, in the order in which it can be stored again: a table, a clause, and the id for that. Whoever
   * has deleted such an entry can have it back for a day.
   */
  rows?(entry: Entry): [table: string, clause: string, id: string][]
  /** The id of what it uses without holding it. If both were deleted at once, that comes back with it. */
  uses?(reader: Reader, entry: Entry): string | null | undefined
  /** Its entry has been deleted. */
  remove(actor: Actor, entry: Entry): void
  /** Stores an empty object for an entry that was just added to a pack or unit. */
  createEmpty?(actor: Actor, entry: Entry, titles: typeof FIRST_TITLES): void
}
