import { z } from 'zod'
import { COMPONENT_TYPES, SHARED_ROOT_ID, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { findAlphabet } from '#foundation/locale/alphabetKey.ts'
import { nameKey } from '#foundation/locale/nameKey.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { type Answer, page } from '../../http/envelope.ts'
import { line } from '../../http/fields.ts'
import { pageQuery } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { readerLanguage } from '../../store/readerLanguage.ts'
import { CoverRoom } from './core/CoverRoom.ts'
import { type Actor, COMMUNITY_ID, type Entry, isFolder, type Reader } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { listClosed, requireRight, rightsOf } from './core/rightsOf.ts'
import { rootOf } from './core/rootOf.ts'
import { selectEntries } from './core/rows.ts'
import { toWire } from './core/toWire.ts'
import { ancestorsOf, type Ways } from './core/tree.ts'
import { findPage } from './findPage.ts'
import { kinds } from './kinds.ts'
import { type Clause, listFilter, toClauses } from './listFilter.ts'

export const LIST_REQUEST = {
  ...pageQuery,
  sourceType: line.toLowerCase().default(SOURCE_TYPES.USER_DRIVE),
  categoryObjectId: z.string().max(2000).default(''),
  searchString: line.default(''),
  /** The words name a tag. */
  tagSearch: z.boolean().optional(),
  filter: listFilter.default({}),
  userRepoId: line.optional(),
  serverRepoId: line.optional(),
}

export type ListRequest = Read<typeof LIST_REQUEST>

/** Where a list looks. The listed entry is the table `real`; in an ordered list `member` is its link. */
interface Scope {
  where: Clause
  /** A pack, course or unit: it may hold links, and keeps its author's order. */
  isOrdered?: boolean
}

/** A page of a folder, or of what a search finds in a whole source. By name, folders come first. */
export async function listEntries(actor: Actor, asked: ListRequest): Promise<Answer> {
  const { where, isOrdered } = asked.filter.allDrive ? wholeSource(actor, asked) : oneFolder(actor, asked)
  const clauses = asked.tagSearch
    ? toClauses({ ...asked.filter, tags: asked.searchString.split(',') }, '')
    : toClauses(asked.filter, asked.searchString)
  const from = isOrdered
    ? 'drive_entry member JOIN drive_entry real ON real.id = coalesce(member.link_to, member.id)'
    : 'drive_entry real'
  const listed = isOrdered ? 'member' : 'real'
  const direction = asked.sortDirection || 'DESC'
  const byName = asked.sortField === 'name'
  const nearest = isOrdered || byName || asked.tagSearch ? undefined : byNearestName(asked.searchString)
  const order = isOrdered ? 'member.sort_seq' : `${byName ? nameOrder() : 'updated_at'} ${direction}`
  // Each group is read along an index by itself, so that no large folder is ever sorted as a whole.
  const groups: Clause[] =
    byName && !isOrdered
      ? [1, 0].map((is) => ['deleted = 0 AND is_folder = ?', is])
      : [[isOrdered ? 'member.deleted = 0' : 'deleted = 0']]

  const { ids, total } = await findPage(actor.db, {
    groups: groups.map((group) => {
      // The words first, as most entries don't have them.
      const all = [...clauses, where, group]
      return {
        selection: `FROM ${from} WHERE ${all.map(([sql]) => sql).join(' AND ')}`,
        values: all.flatMap(([, ...values]) => values),
      }
    }),
    id: `${listed}.id`,
    isSearch: asked.searchString !== '',
    order: nearest ? `${nearest[0]}, ${order}` : order,
    orderValues: nearest?.slice(1),
    pageNumber: asked.pageNumber,
    pageSize: asked.pageSize,
  })
  return page(toRows(actor, ids), asked, total)
}

/** Names that are or begin with the words come first, then those that have them: "Quiz 1" before "Quiz 19". */
function byNearestName(words: string): Clause | undefined {
  const key = nameKey(words).trim()
  if (!key) return undefined
  const sql = `CASE WHEN real.sort_name = ? THEN 0 WHEN real.sort_name GLOB ? THEN 1
    WHEN ' ' || real.sort_name GLOB ? THEN 2 ELSE 3 END`
  return [sql, key, `${key}*`, `* ${key}*`]
}

/** The index has names as English sorts them, which suits many languages. */
const nameOrder = () =>
  findAlphabet(readerLanguage.getStore()) ? "iif(in_time(), name_key(real.name), '')" : 'sort_name'

/** Entries are read in one go, and each folder above them once. */
export function toRows(reader: Reader, ids: readonly string[]) {
  const { db } = reader
  const entries = selectEntries(db, 'entry.id IN (SELECT value FROM json_each(?))', JSON.stringify(ids))
  const byId = new Map(entries.map((entry) => [entry.id, entry]))
  const ways: Ways = new Map()
  const covers = new CoverRoom()
  return ids.map((id) => {
    const entry = byId.get(id)!
    return toRow(reader, entry, { above: ancestorsOf(db, entry, ways), covers })
  })
}

/** All entries of one type in a whole source. */
export function listInSource(actor: Actor, sourceType: string, objectType: string): Entry[] {
  const [where, ...values] = wholeSource(actor, { sourceType }).where
  const sql = `SELECT id FROM drive_entry WHERE ${where} AND deleted = 0 AND object_type = ?`
  return actor.db.values<string>(sql, ...values, objectType).map((id) => findEntry(actor.db, id)!)
}

const PICTURES = COMPONENT_TYPES.IMAGE.split(',')

/** An entry as a list shows it. Rows of one answer share their `covers`. */
export function toRow(
  reader: Reader,
  entry: Entry,
  { above, covers = new CoverRoom() }: { above?: Entry[]; covers?: CoverRoom } = {},
) {
  const row = toWire(reader, entry, rightsOf(reader, entry), above)
  const shown = {
    notes: undefined,
    ...(isFolder(entry) && countChildren(reader, entry)),
    // Pages only ask whether there is one, and form the address themselves.
    thumbnailPath: PICTURES.includes(entry.objectType) || row.convertedPages ? 'thumbnail' : undefined,
    ...kinds()[entry.objectType]?.summarize?.(reader, entry, covers),
  }
  // Copying its many fields would cost as much as making them.
  return Object.assign(row, shown) as Omit<typeof row, 'notes'> & typeof shown
}

function countChildren(reader: Reader, folder: Entry) {
  const column = folder.place === 'user_community' ? 'shelf_id' : 'parent_id'
  const { items, folders } = reader.db.one<{ items: number; folders: number }>(
    `SELECT count(*) AS items, total(is_folder) AS folders FROM drive_entry WHERE ${column} = ? AND deleted = 0`,
    folder.id,
  )!
  return { itemCount: items - listClosed(reader, folder).length, hasChildren: folders > 0 }
}

const OWN_SHARED_FOLDERS = '(SELECT entry_id FROM drive_member WHERE account_id = ?)'

const WIDGETS: Scope = { where: ['id IN (SELECT entry_id FROM widget)'] }

function oneFolder(actor: Actor, { sourceType, categoryObjectId: id }: ListRequest): Scope {
  if (sourceType === SOURCE_TYPES.WIDGETS) return WIDGETS
  if (id === SHARED_ROOT_ID || (!id && sourceType === SOURCE_TYPES.MICRO_COMMUNITY)) {
    return { where: [`id IN ${OWN_SHARED_FOLDERS}`, actor.user.id] }
  }
  const top = sourceType === SOURCE_TYPES.USER_COMMUNITY ? COMMUNITY_ID : rootOf(actor)
  const folder = requireRight(actor, id || top, 'read')
  if (folder.place === 'user_community') return { where: ['shelf_id = ?', folder.id] }
  const isOrdered = !isFolder(folder)
  const listed = isOrdered ? 'member' : 'real'
  const closed = listClosed(actor, folder)
  const where = `${listed}.parent_id = ? AND ${listed}.id NOT IN (${closed.map(() => '?')})`
  return { where: [where, folder.linkTo ?? folder.id, ...closed], isOrdered }
}

function wholeSource(actor: Actor, { sourceType }: Pick<ListRequest, 'sourceType'>): Scope {
  if (sourceType === SOURCE_TYPES.WIDGETS) return WIDGETS
  if (sourceType === SOURCE_TYPES.MICRO_COMMUNITY) {
    return { where: [`root_id IN ${OWN_SHARED_FOLDERS} AND link_to IS NULL`, actor.user.id] }
  }
  if (sourceType !== SOURCE_TYPES.USER_COMMUNITY) {
    return { where: ['root_id = ? AND link_to IS NULL AND id <> root_id', rootOf(actor).id] }
  }
  if (actor.user.type !== 'STAFF') throw refusal(403, MESSAGE_KEYS.accessDenied)
  return {
    where: [
      // Nobody shares what somebody else has protected.
      `id IN (WITH RECURSIVE shared (id, sharer) AS (
         SELECT id, author_id FROM drive_entry WHERE shelf_id IS NOT NULL AND place IS NOT NULL
         UNION SELECT child.id, sharer FROM shared JOIN drive_entry child
           ON child.parent_id = shared.id AND child.link_to IS NULL AND NOT (protected AND author_id IS NOT sharer)
       ) SELECT id FROM shared)`,
    ],
  }
}
