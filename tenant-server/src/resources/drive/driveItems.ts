import { z } from 'zod'
import { id, line } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { firstTitles } from '../lessons/firstTitles.ts'
import { joinProperties } from '../lessons/properties.ts'
import { checkMemberType } from '../packs/members.ts'
import { checkNewName } from './addFolder.ts'
import { addEntry } from './core/addEntry.ts'
import { type Actor, type Entry, isContainer, isFolder, type Reader } from './core/Entry.ts'
import { findEntry, realEntry } from './core/findEntry.ts'
import { listChildren } from './core/listChildren.ts'
import { PROPERTY_FIELDS, readProperties } from './core/properties.ts'
import { removeEntry } from './core/removeEntry.ts'
import { listClosed, requireRight } from './core/rightsOf.ts'
import { checkDeletion } from './core/studentRoom.ts'
import { toWire } from './core/toWire.ts'
import { orderEntries, updateEntry } from './core/updateEntry.ts'
import { describeItem } from './describeItem.ts'
import { entryName, idList, readTokenMark, several, webAddress } from './fields.ts'
import { kinds } from './kinds.ts'
import { toRows } from './listEntries.ts'
import { wasDeleted } from './wasDeleted.ts'

/** Joining a longer one would keep others waiting, so it counts as not sent. */
const seen = z.string().max(100_000).optional().catch(undefined)

const CHANGES = {
  ...PROPERTY_FIELDS,
  name: entryName.optional(),
  url: webAddress.optional(),
  hasAuthenticatedContent: z.boolean().optional(),
  /** The texts of one item as the page has loaded them. What has come to them since is joined with its own. */
  old: z.object({ description: seen, notes: seen }).optional(),
}

/** The properties of items, and the members of packs, courses and units. */
export const driveItems = resource({
  'POST /drive/updateMetaData': {
    access: 'signed-in',
    body: { ...CHANGES, idList },
    answer: (call) => {
      const { idList, old, ...changes } = call.body
      // One alone is brought back by its page.
      const ids = idList.length === 1 ? idList : idList.filter((id) => !wasDeleted(call, id))
      return call.db.together(() => {
        const entries = ids.map((id) => change(call, id, { ...changes, old }))
        const rows = toRows(
          call,
          entries.map(({ id }) => id),
        )
        const notesOf = ({ properties }: Entry) => (changes.notes === undefined ? undefined : properties.notes)
        return rows.map((row, index) => Object.assign(row, { notes: notesOf(entries[index]!) }))
      })
    },
  },
  /** Takes a picture for `thumbnailResource`. It goes after a week unless an item is saved with it. */
  'POST /drive/uploadCover': {
    access: 'signed-in',
    upload: { types: /^image\// },
    answer: ({ files, file, user }) => ({ id: files.keep(file, { ownerId: user.id }).id }),
  },
  'POST /drive/getItemDetail': {
    access: 'signed-in',
    body: { id },
    answer: (call) => withDetails(call, requireRight(call, call.body.id, 'read')),
  },
  'POST /drive/updateItemDetail': {
    access: 'signed-in',
    body: { ...CHANGES, id },
    answer: (call) => withDetails(call, change(call, call.body.id, call.body)),
  },
  'POST /drive/createEmptyItem': {
    access: 'staff',
    body: { ...PROPERTY_FIELDS, name: entryName, objectType: line, parentId: id },
    answer: async (call) => {
      const { name, objectType, parentId } = call.body
      const kind = kinds()[objectType]
      if (!kind?.createEmpty) throw refusal(400, 'error.invalid.request').at('objectType')
      checkMemberType(requireRight(call, parentId, 'edit'), objectType)
      const titles = await firstTitles(languageOf(call.headers))
      return call.db.together(() => {
        const properties = readProperties(call.body)
        // Packs, courses and units go by their entry's id.
        const objectId = isContainer({ objectType }) && objectType !== 'ASSIGNMENT' ? undefined : call.newId()
        const entry = addEntry(call, { objectType, objectId, name, properties, folderId: parentId })
        kind.createEmpty?.(call, entry, titles)
        return withDetails(call, findEntry(call.db, entry.id)!)
      })
    },
  },
  /** The listed members change places among themselves, so that others stay where another window has moved them. */
  'POST /drive/updateItemsOrder': {
    access: 'signed-in',
    body: several(z.object({ categoryObjectId: id, sortSeq: z.number().int().min(0) })),
    answer: (call) => {
      const container = containerOf(call, call.body[0]!.categoryObjectId)
      const members = listChildren(call.db, container)
      const places = new Map(call.body.map(({ categoryObjectId, sortSeq }) => [categoryObjectId, sortSeq]))
      const listed = members.filter(({ id }) => places.has(id)).sort((a, b) => places.get(a.id)! - places.get(b.id)!)
      if (listed.length < call.body.length) throw refusal(400, 'error.invalid.request').at('categoryObjectId')
      orderEntries(
        call,
        members.map((member) => (places.has(member.id) ? listed.shift()! : member)),
      )
    },
  },
  /** A linked member leaves its original in the drive. */
  'POST /drive/removeItem': {
    access: 'signed-in',
    body: { id },
    answer: (call) =>
      call.db.together(() => {
        const container = containerOf(call, call.body.id)
        const member = requireRight(call, call.body.id, 'move')
        checkDeletion(call, [member])
        removeEntry(call, member)
        orderEntries(call, listChildren(call.db, container))
      }),
  },
})

function change(actor: Actor, id: string, sent: Read<typeof CHANGES>): Entry {
  const entry = requireRight(actor, id, 'edit')
  // The top of a drive or of the community has a fixed name and no properties.
  if (entry.id === entry.rootId && entry.objectType === 'CATEGORY') requireRight(actor, entry, 'move')
  if (sent.name && isFolder(entry)) checkNewName(actor, entry, sent.name)
  const link = { url: sent.url, hasAuthenticatedContent: readTokenMark(actor.user, sent.hasAuthenticatedContent) }
  const joined = joinProperties(realEntry(actor.db, entry).properties, { properties: sent, old: sent.old })
  const properties = { ...readProperties(joined), ...(entry.objectType === 'URL' && link) }
  updateEntry(actor, entry, { name: sent.name, properties })
  return findEntry(actor.db, entry.id)!
}

/** The pack, course or unit that holds a member, if the user may edit it. */
function containerOf(actor: Actor, memberId: string): Entry {
  const container = requireRight(actor, requireRight(actor, memberId, 'read').parentId ?? '', 'edit')
  if (isFolder(container)) throw refusal(400, 'error.drive.folder.invalid')
  return container
}

/** An item as the builders' trees and their detail panel read it: a pack with its `resources`, a course with `units`. */
function withDetails(reader: Reader, entry: Entry) {
  return { ...withContents(reader, entry), ...describeItem(reader, entry) }
}

export function withContents(reader: Reader, entry: Entry): object {
  const own = toWire(reader, entry)
  if (isFolder(entry) || !isContainer(entry)) return own
  const closed = listClosed(reader, entry)
  const open = listChildren(reader.db, entry).filter(({ id }) => !closed.includes(id))
  const members = open.map((member) => withContents(reader, member))
  return { ...own, [entry.objectType === 'COURSE' ? 'units' : 'resources']: members }
}
