/*
 * Opens entries to the community, to members of shared folders and to people reached by mail, and
 * records likes and featured marks. The routes get their entry through requireRight before they
 * write, and batches run inside one `db.together`, so one refused entry stops the whole request.
 * Protecting, changing members and ending a mail's share can take access away, so these call
 * closeLost after their writes. The conditions for sharing stand in the two helpers at the end,
 * one of which the mail route uses too.
 */
import { z } from 'zod'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { id, line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { joinChoices } from '../saves/joinChanges.ts'
import { addFolder, addSharedFolder } from './addFolder.ts'
import { changeMembers } from './changeMembers.ts'
import { closeLost } from './closeLost.ts'
import { type Actor, COMMUNITY_ID, type Entry } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { listMembers } from './core/members.ts'
import { readersOf } from './core/readersOf.ts'
import { requireRight } from './core/rightsOf.ts'
import { holdsBought } from './core/tree.ts'
import { updateEntry } from './core/updateEntry.ts'
import { pageDetailsOf } from './describeItem.ts'
import { entryName, idList, several } from './fields.ts'
import { uninvite } from './invitations.ts'
import { toRow } from './listEntries.ts'
import { SHARE_FIELDS, shareByMail } from './shareByMail.ts'

/**
 * May be empty, unlike a list made with `several`, so a request can name no members at all.
 */
const users = z.array(z.object({ id })).max(1000)

/** Who else gets at an item: the school's community, shared folders, mail. And what they think of it. */
export const driveSharing = resource({
  'POST /drive/share': {
    access: 'staff',
    body: { idList, sharing: z.enum(['PRIVATE', 'EVERYONE']), categoryId: id.default(COMMUNITY_ID) },
    answer: (call) => {
      const { idList, sharing, categoryId } = call.body
      const shelf = requireRight(call, categoryId, 'read')
      // The target must lie in the community. Reading it is enough, since filing an item there
      // does not edit the folder.
      if (shelf.place !== 'user_community') throw refusal(400, 'error.drive.folder.invalid').at('categoryId')
      return call.db.together(() =>
        idList.map((id) => {
          // Reading is only the first step. checkMayShare asks for more, depending on the user and
          // on how the entry is shared now.
          const entry = requireRight(call, id, 'read')
          checkMayShare(call, entry, sharing)
          const { sharing: sharedStatus, featured } = updateEntry(call, entry, { sharing, shelfId: shelf.id })
          // Found again because the readers have to follow from the entry as it is after the
          // update.
          return { id, sharedStatus, featured, readers: readersOf(call.db, findEntry(call.db, entry.id)!) }
        }),
      )
    },
  },
  'POST /drive/feature': {
    access: 'COMMUNITY_ADMIN',
    body: several(z.object({ categoryObjectId: id, featured: z.boolean() })),
    answer: (call) =>
      call.db.together(() => {
        for (const { categoryObjectId, featured } of call.body) {
          const entry = requireRight(call, categoryObjectId, 'read')
          // The mark can be set or cleared only while the entry is shared with everyone.
          if (entry.sharing !== 'EVERYONE') throw refusal(403, MESSAGE_KEYS.accessDenied)
          updateEntry(call, entry, { featured })
        }
      }),
  },
  'POST /drive/protect': {
    access: 'staff',
    body: { idList, protectedState: z.boolean() },
    answer: (call) => {
      call.db.together(() => {
        for (const id of call.body.idList) {
          updateEntry(call, requireRight(call, id, 'share'), { protected: call.body.protectedState })
        }
      })
      // Stands outside the block above, so it runs once for the whole batch and not at all if an
      // entry was refused.
      closeLost(call)
    },
  },
  'POST /drive/pageDetails': {
    access: 'signed-in',
    body: { id },
    answer: (call) => pageDetailsOf(call, requireRight(call, call.body.id, 'read')),
  },
  'POST /drive/like': {
    access: 'signed-in',
    body: { id, liked: z.boolean() },
    answer: (call) => {
      const entry = requireRight(call, call.body.id, 'read')
      // Both statements take the same two values in the same order. Repeating either changes
      // nothing, provided the table keeps each pair of entry and account unique.
      const sql = call.body.liked
        ? 'INSERT OR IGNORE INTO drive_like (entry_id, account_id) VALUES (?, ?)'
        : 'DELETE FROM drive_like WHERE entry_id = ? AND account_id = ?'
      // A like for a link is stored with its original, so links to one item share their likes.
      call.db.run(sql, entry.linkTo ?? entry.id, call.user.id)
      return pageDetailsOf(call, entry)
    },
  },
  /** Without a parent a new shared folder, else a folder inside one. */
  'POST /sharedcategory/create': {
    access: 'staff',
    body: { name: entryName, parentCategoryObjectId: line.optional() },
    answer: (call) => {
      const { name, parentCategoryObjectId: folderId } = call.body
      // Returns here, so the permission below is asked only for a new shared folder.
      if (folderId) return toRow(call, addFolder(call, name, folderId))
      if (!call.user.permissions.includes('MICRO_COMMUNITY_MANAGE')) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return toRow(call, addSharedFolder(call, name))
    },
  },
  'POST /drive/saveMembers': {
    access: 'staff',
    body: { id, users, loaded: users.optional() },
    answer: async (call) => {
      const folder = requireRight(call, call.body.id, 'share')
      if (folder.objectType !== 'MICRO_COMMUNITY') throw refusal(400, 'error.drive.folder.invalid')
      // `users` is required and `loaded` is not: the first result is always a list, the second may
      // stay undefined.
      const [sent, loaded] = [call.body.users, call.body.loaded].map((list) => list?.map(({ id }) => id))
      const stored = listMembers(call.db, folder).map(({ userId }) => userId)
      // Gets the members as the page loaded them, as it sent them and as they are stored now.
      const ids = joinChoices({ loaded, sent: sent!, stored })
      // Awaited so that closeLost and the list in the answer see the new members.
      await changeMembers(call, folder, ids)
      // Who was taken out leaves the lessons that they have open.
      closeLost(call)
      return listMembers(call.db, folder)
    },
  },
  /** Takes back what a mail has opened. */
  'POST /drive/item/share/end': {
    access: 'staff',
    body: { categoryObjectId: id, userId: id },
    answer: (call) => {
      const entry = requireRight(call, call.body.categoryObjectId, 'share')
      uninvite(call.db, entry, call.body.userId)
      closeLost(call)
    },
  },
  'POST /drive/item/share/email': {
    access: 'staff',
    body: { categoryObjectId: id, ...SHARE_FIELDS },
    answer: (call) => {
      const entry = requireRight(call, call.body.categoryObjectId, 'share')
      // Checked before anything is sent.
      checkNothingBought(call, entry)
      return shareByMail(call, entry, call.body)
    },
  },
})

/** Its author shares it and takes it back; whoever keeps the community also takes it out, or files it elsewhere. */
function checkMayShare(actor: Actor, entry: Entry, sharing: Entry['sharing']): void {
  const { permissions } = actor.user
  // Applies to community admins too, so it stands before their exception.
  if (!entry.place || entry.place === 'user_community') throw refusal(403, MESSAGE_KEYS.accessDenied)
  // An admin needs no right of their own to an entry that is already shared, whether to take it
  // out or to file it elsewhere. For a private one they go through the checks below like others.
  if (entry.sharing === 'EVERYONE' && permissions.includes('COMMUNITY_ADMIN')) return
  requireRight(actor, entry, 'share')
  // Taking back needs only the right to share. An author without COMMUNITY_SHARE can therefore set
  // PRIVATE but is refused EVERYONE.
  if (sharing === 'PRIVATE') return
  if (!permissions.includes('COMMUNITY_SHARE')) throw refusal(403, MESSAGE_KEYS.accessDenied)
  checkNothingBought(actor, entry)
}

function checkNothingBought({ db }: Actor, entry: Entry): void {
  if (holdsBought(db, entry)) throw refusal(400, 'error.drive.item.bought.shared')
}
