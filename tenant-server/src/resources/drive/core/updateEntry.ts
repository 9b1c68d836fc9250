import { hasMarkup } from '#foundation/richText/keepSigns.ts'
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import { cleanRichText } from '../../../richText/cleanRichText.ts'
import { picturesThroughSchool } from '../../../richText/outsideMedia.ts'
import { attendsClass, teachesClass } from '../../classes/rights.ts'
import { findFileIds } from '../../files/findFileIds.ts'
import { addWebPicture } from '../../files/webPictures.ts'
import { noteSave } from '../../saves/lastSaves.ts'
import { kinds } from '../kinds.ts'
import { COMMUNITY_ID, type Entry, type Reader } from './Entry.ts'
import { mayUseFile, nameFiles } from './files.ts'
import { findEntry } from './findEntry.ts'
import type { Properties } from './properties.ts'
import { writeEntry } from './rows.ts'
import { checkRoomForDescription } from './studentRoom.ts'

type Content = 'name' | 'properties' | 'hasAssessment'
type Flag = 'sharing' | 'shelfId' | 'openCollaboration' | 'protected' | 'featured' | 'productId' | 'price' | 'revoked'

/** What isn't named stays as it is, among the properties too. */
export interface EntryChanges extends Partial<Pick<Entry, Content | Flag>> {
  /** The date of the entry that the sender has changed. A later save isn't undone. */
  lastUpdatedOn?: number
}

/**
 * Changes an entry, or what a link points at. The caller has asked for the right: `edit` for name and properties,
 * `share` for the flags. The date moves unless only flags change, so a kind whose content was saved passes `{}`.
 */
export function updateEntry(reader: Reader, target: Entry, { lastUpdatedOn, ...changes }: EntryChanges = {}): Entry {
  const { db, now } = reader
  // Read afresh: the caller's record may be older than another change in the same request.
  const before = findEntry(db, target.linkTo ?? target.id)
  if (!before) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const given = withoutUndefined(changes)
  const keys = Object.keys(given)
  const onlyFlags = keys.length > 0 && !keys.some((key) => ['name', 'properties', 'hasAssessment'].includes(key))
  const sent = withoutUndefined(given.properties ?? {})
  const entry: Entry = {
    ...before,
    ...given,
    properties: {
      ...before.properties,
      ...(reader.user?.type === 'STUDENT' ? withSchoolPictures(reader, sent) : sent),
    },
    updatedAt: onlyFlags ? before.updatedAt : now,
  }
  checkClasses(reader, entry, before)
  if (reader.user?.type === 'STUDENT') checkRoomForDescription(db, entry, before)
  entry.shelfId = entry.sharing === 'EVERYONE' ? (entry.shelfId ?? COMMUNITY_ID) : null
  entry.featured &&= entry.sharing === 'EVERYONE'
  if (entry.id === COMMUNITY_ID) entry.shelfId = null
  return db.together(() => {
    if (keys.length > 0 && !onlyFlags) noteSave(reader, entry.id, lastUpdatedOn, before.updatedAt)
    if (entry.properties.thumbnailResource !== before.properties.thumbnailResource) setCover(reader, entry)
    const { notes } = entry.properties
    // Only now: whoever writes them must have the right to their pictures.
    if (notes && notes !== before.properties.notes) nameFiles(reader, entry, findFileIds(notes), { keep: true })
    writeEntry(db, entry)
    if (!onlyFlags) kinds()[entry.objectType]?.didChange?.(reader, entry)
    return entry
  })
}

/** Gives the members of a pack, unit or assignment the positions 0, 1, 2 in the order of the list. */
export function orderEntries({ db }: Reader, members: readonly Entry[]): void {
  db.together(() => {
    for (const [index, { id }] of members.entries())
      db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', index, id)
  })
}

/** A notebook is filed under its owner's classes. One that they have left meanwhile may stay. */
function checkClasses({ db, user }: Reader, entry: Entry, before: Entry): void {
  const added = entry.properties.sections?.filter((id) => !before.properties.sections?.includes(id)) ?? []
  const isOwn = (classId: string) =>
    !!user && (teachesClass(db, user.id, classId) || attendsClass(db, user.id, classId))
  if (!added.every(isOwn)) throw refusal(403, MESSAGE_KEYS.accessDenied).at('sections')
}

/** Whoever looks at an entry of a learner loads the pictures in its texts. */
function withSchoolPictures(reader: Reader, properties: Properties): Properties {
  const mend = (text: string) =>
    /<img\b/i.test(text) && hasMarkup(text)
      ? picturesThroughSchool(cleanRichText(text), (url) => addWebPicture(reader, url))
      : text
  const { notes, description } = properties
  return { ...properties, ...(notes && { notes: mend(notes) }), ...(description && { description: mend(description) }) }
}

function setCover(reader: Reader, { id, properties: { thumbnailResource: fileId } }: Entry): void {
  if (fileId && !mayUseFile(reader, fileId)) throw refusal(403, MESSAGE_KEYS.accessDenied).at('thumbnailResource')
  reader.db.run('DELETE FROM drive_file WHERE entry_id = ? AND is_cover = 1', id)
  if (fileId) reader.db.run('INSERT INTO drive_file (entry_id, file_id, is_cover) VALUES (?, ?, 1)', id, fileId)
}

function withoutUndefined<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields
}
