import { fold } from '#foundation/locale/fold.ts'
import { nameKey } from '#foundation/locale/nameKey.ts'
import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'
import { tagMark } from './tagMark.ts'

const FLAGS = ['hasAssessment', 'openCollaboration', 'protected', 'featured', 'revoked', 'deleted'] as const
type Row = Omit<Entry, (typeof FLAGS)[number] | 'properties'> &
  Record<(typeof FLAGS)[number], number> & { properties: string }

const SELECT = `SELECT entry.id, entry.parent_id AS parentId, entry.root_id AS rootId, entry.place,
    entry.owner_id AS ownerId, entry.sort_seq AS sortSeq, entry.link_to AS linkTo, entry.deleted,
    entry.sharing, entry.shelf_id AS shelfId, entry.open_collaboration AS openCollaboration,
    real.object_type AS objectType, real.object_id AS objectId, real.author_id AS authorId, real.name, real.properties,
    real.has_assessment AS hasAssessment, real.protected, real.featured, real.from_product AS fromProduct,
    real.product_id AS productId, real.price, real.revoked, real.created_at AS createdAt, real.updated_at AS updatedAt
  FROM drive_entry entry JOIN drive_entry real ON real.id = coalesce(entry.link_to, entry.id)`

/** The entries for which a fixed clause on the table `entry` holds. */
export function selectEntries(db: Store, clause: string, ...values: (string | number)[]): Entry[] {
  return db.all<Row>(`${SELECT} WHERE ${clause}`, ...values).map((row) => ({
    ...row,
    properties: JSON.parse(row.properties),
    hasAssessment: row.hasAssessment === 1,
    openCollaboration: row.openCollaboration === 1,
    protected: row.protected === 1,
    featured: row.featured === 1,
    revoked: row.revoked === 1,
    deleted: row.deleted === 1,
  }))
}

export type EntryStart = Pick<Entry, 'id' | 'objectType' | 'objectId' | 'name' | 'authorId' | 'createdAt'> &
  Whereabouts &
  Partial<Entry>

/** What an entry takes over from the one that it lies in. */
export type Whereabouts = Pick<Entry, 'parentId' | 'rootId' | 'place' | 'ownerId'>

export function inside(parent: Entry): Whereabouts {
  return { parentId: parent.id, rootId: parent.rootId, place: parent.place, ownerId: parent.ownerId }
}

export function insertEntry(db: Store, start: EntryStart): Entry {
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
  db.run(
    `INSERT INTO drive_entry (id, parent_id, root_id, place, object_type, object_id, owner_id, author_id, name,
       from_product, sort_seq, link_to, created_at, updated_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, '', ?, ?, ?, ?, 0)`,
    entry.id,
    entry.parentId,
    entry.rootId,
    entry.place,
    entry.objectType,
    entry.objectId,
    entry.ownerId,
    entry.authorId,
    entry.fromProduct,
    entry.sortSeq,
    entry.linkTo,
    entry.createdAt,
  )
  writeEntry(db, entry)
  return entry
}

/** Stores all that describes an entry; where it lies is `moveEntry`'s. */
export function writeEntry(db: Store, entry: Entry): void {
  const { description = '', tags = '' } = entry.properties
  db.run(
    `UPDATE drive_entry SET name = ?, properties = ?, sort_name = ?, search_text = ?, has_assessment = ?, sharing = ?,
       shelf_id = ?, open_collaboration = ?, protected = ?, featured = ?, product_id = ?, price = ?, revoked = ?,
       updated_at = ?
     WHERE id = ?`,
    entry.name,
    JSON.stringify(entry.properties),
    nameKey(entry.name),
    fold([entry.name, description.replace(/<[^<>]*>/g, ' '), ...tags.split(',').map(tagMark)].join('\n')),
    Number(entry.hasAssessment),
    entry.sharing,
    entry.shelfId,
    Number(entry.openCollaboration),
    Number(entry.protected),
    Number(entry.featured),
    entry.productId,
    entry.price,
    Number(entry.revoked),
    entry.updatedAt,
    entry.id,
  )
}

/** The position after the last member of a pack, unit or assignment. Folders keep no order. */
export function nextPosition(db: Store, container: Entry): number {
  return db.value<number>(
    'SELECT coalesce(max(sort_seq) + 1, 0) FROM drive_entry WHERE parent_id = ? AND deleted = 0',
    container.id,
  )!
}
