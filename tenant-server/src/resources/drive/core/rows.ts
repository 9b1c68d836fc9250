/*
 * Turns rows of `drive_entry` into entries and back. Reads go through one SELECT that joins each
 * row to the row holding its content, so a link comes out with its own place and sharing but its
 * target's name, properties and dates. A new entry is inserted bare and then filled in by the same
 * UPDATE that stores later changes. That UPDATE also derives the sort name and the search text, so
 * both follow each save.
 */
import { fold } from '#foundation/locale/fold.ts'
import { nameKey } from '#foundation/locale/nameKey.ts'
import type { Store } from '../../../store/Store.ts'
import { withFlags } from '../../../store/withFlags.ts'
import type { Entry } from './Entry.ts'
import { tagMark } from './tagMark.ts'

/**
 * These match the aliases in SELECT: a new yes-or-no column has to be added in both places to come
 * out as a flag.
 */
const FLAGS = ['hasAssessment', 'openCollaboration', 'protected', 'featured', 'revoked', 'deleted'] as const

/**
 * The `coalesce` goes one step from a link to its target; an ordinary entry is joined to itself.
 */
const SELECT = `SELECT entry.id, entry.parent_id AS parentId, entry.root_id AS rootId, entry.place,
    entry.owner_id AS ownerId, entry.sort_seq AS sortSeq, entry.link_to AS linkTo, entry.deleted,
    entry.sharing, entry.shelf_id AS shelfId, entry.open_collaboration AS openCollaboration,
    real.object_type AS objectType, real.object_id AS objectId, real.author_id AS authorId, real.name, real.properties,
    real.has_assessment AS hasAssessment, real.protected, real.featured, real.from_product AS fromProduct,
    real.product_id AS productId, real.price, real.revoked, real.created_at AS createdAt, real.updated_at AS updatedAt
  FROM drive_entry entry JOIN drive_entry real ON real.id = coalesce(entry.link_to, entry.id)`

/** The entries for which a fixed clause on the table `entry` holds. */
export function selectEntries(db: Store, clause: string, ...values: (string | number)[]): Entry[] {
  // Nothing here leaves out deleted rows, so they come back too unless the caller's clause
  // excludes them.
  return db.all<{ properties: string }>(`${SELECT} WHERE ${clause}`, ...values).map((row) => ({
    ...withFlags<Entry>(row, ...FLAGS),
    properties: JSON.parse(row.properties),
  }))
}

export type EntryStart = Pick<Entry, 'id' | 'objectType' | 'objectId' | 'name' | 'authorId' | 'createdAt'> &
  Whereabouts &
  Partial<Entry>

/** What an entry takes over from the one that it lies in. */
export type Whereabouts = Pick<Entry, 'parentId' | 'rootId' | 'place' | 'ownerId'>

/**
 * The author isn't among these: an entry in a shared folder takes over the folder's owner, but its
 * author is given separately.
 */
export function inside(parent: Entry): Whereabouts {
  return { parentId: parent.id, rootId: parent.rootId, place: parent.place, ownerId: parent.ownerId }
}

export function insertEntry(db: Store, start: EntryStart): Entry {
  // `start` is spread last and so wins over the defaults, even where it holds an explicit
  // undefined.
  const entry: Entry = {
    properties: {},
    hasAssessment: false,
    sharing: 'PRIVATE',
    shelfId: null,
    openCollaboration: false,
    protected: false,
    featured: false,
    fromProduct: null,
    productId: null,
    price: null,
    revoked: false,
    sortSeq: 0,
    linkTo: null,
    updatedAt: start.createdAt,
    deleted: false,
    ...start,
  }
  // The empty name and the date 0 stand only until `writeEntry` below. Place, author, link and
  // position must be right here, because that UPDATE doesn't touch them.
  db.save(
    `INSERT INTO drive_entry (id, parent_id, root_id, place, object_type, object_id, owner_id, author_id, name,
       from_product, sort_seq, link_to, created_at, updated_at)
     VALUES (@id, @parentId, @rootId, @place, @objectType, @objectId, @ownerId, @authorId, '',
       @fromProduct, @sortSeq, @linkTo, @createdAt, 0)`,
    entry,
  )
  writeEntry(db, entry)
  return entry
}

/** Stores all that describes an entry; where it lies is `moveEntry`'s. */
export function writeEntry(db: Store, entry: Entry): void {
  const { description = '', tags = '' } = entry.properties
  // Notes stay out of the search text. Markup gives way to a space, so that the words on both
  // sides of a tag don't run together.
  const words = [entry.name, description.replace(/<[^<>]*>/g, ' '), ...tags.split(',').map(tagMark)]
  const texts = {
    described: JSON.stringify(entry.properties),
    sortName: nameKey(entry.name),
    words: fold(words.join('\n')),
  }
  db.save(
    `UPDATE drive_entry SET name = @name, properties = @described, sort_name = @sortName, search_text = @words,
       has_assessment = @hasAssessment, sharing = @sharing, shelf_id = @shelfId, open_collaboration = @openCollaboration,
       protected = @protected, featured = @featured, product_id = @productId, price = @price, revoked = @revoked,
       updated_at = @updatedAt
     WHERE id = @id`,
    { ...entry, ...texts },
  )
}

/** The position after the last member of a pack, unit or assignment. Folders keep no order. */
export function nextPosition(db: Store, container: Entry): number {
  // Members at 0, 1 and 4 give 5. An empty container gives 0, since the maximum of no rows is
  // null.
  return db.value<number>(
    'SELECT coalesce(max(sort_seq) + 1, 0) FROM drive_entry WHERE parent_id = ? AND deleted = 0',
    container.id,
  )!
}
