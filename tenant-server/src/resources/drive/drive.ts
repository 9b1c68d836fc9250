/*
 * Declares the drive's routes for listing, creating, renaming, moving, copying, deleting and
 * restoring entries. Where a request may name an outside source, findOutsideSource is asked first,
 * and the user's own drive answers when it finds none. The batch routes for moving and deleting
 * work alike: inside one `db.together` they drop what is already deleted, check the right to each
 * entry, reduce the entries to their topmost ones and change those. Only after that block does
 * closeLost run, so that it sees the finished state. The helpers at the end keep repeated rows and
 * unsuitable target folders out of these steps.
 */
import { z } from 'zod'
import { answer } from '../../http/envelope.ts'
import { id, line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { inTurn } from '../../work/inTurn.ts'
import { findOwnClasses } from '../classes/records.ts'
import { listClassesShowing } from '../feed/listClassesShowing.ts'
import { findAudiences } from '../sessions/deletedLessons.ts'
import { findLastTaught } from '../sessions/records.ts'
import { widgetProviders } from '../widgets/records.ts'
import { addFolder, checkNewName } from './addFolder.ts'
import { closeLost } from './closeLost.ts'
import { copyEntries } from './copyEntries.ts'
import { addEntry } from './core/addEntry.ts'
import { CoverRoom } from './core/CoverRoom.ts'
import { type Actor, type Entry, isFolder } from './core/Entry.ts'
import { listKeepers } from './core/leaveToLinks.ts'
import { moveEntry } from './core/moveEntry.ts'
import { PROPERTY_FIELDS, readProperties } from './core/properties.ts'
import { removeEntry } from './core/removeEntry.ts'
import { restoreEntry } from './core/restoreEntry.ts'
import { requireRight } from './core/rightsOf.ts'
import { rootOf } from './core/rootOf.ts'
import { checkDeletion } from './core/studentRoom.ts'
import { topsOf } from './core/tree.ts'
import { updateEntry } from './core/updateEntry.ts'
import { describeItem, describeWithReaders } from './describeItem.ts'
import { entryName, idList, readTokenMark, several, webAddress } from './fields.ts'
import { LIST_REQUEST, listEntries, toRow, toRows } from './listEntries.ts'
import { copyFromOutside } from './outside/copyFromOutside.ts'
import { findOutsideSource, outsideProviders } from './outside/sources.ts'
import { schoolProviders } from './providers.ts'
import { toArrival } from './toArrival.ts'
import { wasDeleted } from './wasDeleted.ts'

const flag = z.boolean().optional()
/** The ids of outside sources are long. */
const anyId = z.string().min(1).max(2000)
/**
 * Spread into the bodies for details and copying, which pass both fields to findOutsideSource.
 * Listing has its own request shape, where the second one is called `serverRepoId`.
 */
const SOURCE = { sourceType: line.optional(), repoId: line.optional() }

/**
 * The first part ends with a space because the joined text is split at spaces. Without it NOTEBOOK
 * and IMAGE would come out as one type.
 */
const RESOURCE_TYPES =
  'LESSON ASSESSMENT LEARNING_ACTIVITY ASSIGNMENT ACTIVITYBANK LEARNING_PACK COURSE RUBRIC BEHAVIORAL_BADGE NOTEBOOK ' +
  'IMAGE AUDIO VIDEO DOCUMENT EXCEL FLIPCHART WEBPAGE CATEGORY'

/** More than the questions and sections that one page can have open. */
const MOST_PARTS = 20_000

/** Keeping and finding things: the sources, their lists, folders and links. */
export const drive = resource({
  /** The roots of the trees, in one group. */
  'POST /drive/menu': {
    access: 'signed-in',
    answer: (call) => {
      const { orvantaDrives, teacherSpaces } = schoolProviders(call)
      const { communities, cloudDrives, repositories } = outsideProviders(call)
      // One object inside an array, not a flat list as `/drive/providers` gives.
      return [
        {
          orvantaDrives: [...orvantaDrives, ...communities],
          teacherSpaces,
          connectedAccounts: [...cloudDrives, ...repositories],
        },
      ]
    },
  },
  /** The same as one list, for the menus of sources. */
  'POST /drive/providers': {
    access: 'signed-in',
    body: { includeSharedCategories: flag, includeExternalDrives: flag, includeWebResources: flag },
    answer: (call) => {
      // The default matters for the spread below: spreading undefined into an array throws. The
      // menu above passes the value on as it is and needs none.
      const { orvantaDrives, teacherSpaces = [] } = schoolProviders(call)
      const { communities, cloudDrives, repositories, web } = outsideProviders(call)
      const { includeSharedCategories, includeExternalDrives, includeWebResources } = call.body
      // The order here is the order of the answer. A flag that is not sent counts as false, so its
      // group is left out.
      return [
        ...orvantaDrives,
        ...(includeSharedCategories ? teacherSpaces : []),
        ...widgetProviders(call.db),
        ...communities,
        ...repositories,
        ...(includeExternalDrives ? cloudDrives : []),
        ...(includeWebResources ? web : []),
      ]
    },
  },
  'POST /drive/resourceTypes': { access: 'signed-in', answer: () => RESOURCE_TYPES.split(' ') },
  'POST /drive/myClasses': {
    access: 'signed-in',
    answer: ({ db, user }) => {
      // Looked up once, before the loop over the classes. If it matches none of them, each class
      // gets `isLastTaught: false`.
      const lastTaught = findLastTaught(db, user.id)
      return findOwnClasses(db, user).map(({ id, title, displayName, rosterType }) => {
        return { id, title, displayName, rosterType: { id: rosterType.id }, isLastTaught: id === lastTaught }
      })
    },
  },
  'POST /drive/list': {
    access: 'signed-in',
    body: LIST_REQUEST,
    // The drive is read only if the left side is null or undefined, as when there is no outside
    // source. An empty list is neither, so an outside source with nothing in it does not fall
    // through to the drive.
    answer: (call) =>
      findOutsideSource(call, call.body.sourceType, call.body.serverRepoId)?.list(call.body) ??
      listEntries(call, call.body),
  },
  'POST /drive/item/details': {
    access: 'signed-in',
    body: { ...SOURCE, categoryObjectId: anyId },
    answer: async (call) => {
      const { categoryObjectId: id, sourceType, repoId } = call.body
      const source = findOutsideSource(call, sourceType, repoId)
      if (!source) return describeItem(call, requireRight(call, id, 'read'))
      // The preview is preferred, and `details` stands in where a source has none. The chosen
      // function is called without its object, so neither may rely on `this`.
      return { id, driveEntry: await (source.preview ?? source.details)(id) }
    },
  },
  'POST /drive/createFolder': {
    access: 'signed-in',
    body: { name: entryName, parentId: line.optional() },
    answer: (call) => {
      const { name, parentId } = call.body
      // plainFolder runs before addFolder, as its argument, so a refused parent leaves no folder
      // behind. Without a parent, undefined is passed on.
      return toRow(call, addFolder(call, name, plainFolder(call, parentId)))
    },
  },
  'POST /drive/renameFolder': {
    access: 'signed-in',
    body: { id, name: entryName },
    answer: (call) => {
      // Who may not move a folder, such as the root, may not rename it either.
      const folder = requireRight(call, requireRight(call, call.body.id, 'move'), 'edit')
      // Must come before the update, so that a refused name changes nothing.
      checkNewName(call, folder, call.body.name)
      return toRow(call, updateEntry(call, folder, { name: call.body.name }))
    },
  },
  'POST /drive/addLink': {
    access: 'signed-in',
    body: {
      ...PROPERTY_FIELDS,
      name: entryName,
      url: webAddress,
      hasAuthenticatedContent: flag,
      parentId: line.optional(),
    },
    answer: (call) => {
      const { name, url, parentId } = call.body
      // For anybody but a publisher this is undefined: the mark is dropped, and the link is still
      // saved.
      const hasAuthenticatedContent = readTokenMark(call.user, call.body.hasAuthenticatedContent)
      // `url` and the mark come after the spread, so they win over properties of the same name.
      const properties = { ...readProperties(call.body), url, hasAuthenticatedContent }
      return describeItem(
        call,
        addEntry(call, { objectType: 'URL', name, properties, folderId: plainFolder(call, parentId) }),
      )
    },
  },
  /** Warns with "exist" when the user's drive holds one of these names. Each is the `filename` of an address. */
  'POST /drive/nameExists': {
    access: 'signed-in',
    body: several(z.string().max(8000)),
    answer: (call) => {
      // An address ending in `&filename=a%20b.pdf` is cut down to that last parameter and decoded
      // to "a b.pdf". Without such a parameter the result is null, which matches no name in the
      // query.
      const names = call.body.map((address) =>
        new URLSearchParams(address.slice(address.lastIndexOf('&filename='))).get('filename'),
      )
      // All names travel as one JSON value, so the statement stays the same for one name or a
      // thousand. It looks through the whole tree under the user's root, not through one folder,
      // and passes over deleted entries.
      const exists = call.db.one(
        'SELECT 1 FROM drive_entry WHERE root_id = ? AND deleted = 0 AND name IN (SELECT value FROM json_each(?))',
        rootOf(call).id,
        JSON.stringify(names),
      )
      return answer(null, { warnMsgs: exists ? ['exist'] : [] })
    },
  },
  'POST /drive/move': {
    access: 'signed-in',
    body: several(z.object({ id, categoryId: id })),
    answer: (call) => {
      const { db } = call
      const moved = db.together(() => {
        // Maps each entry to its target folder. The key is the entry object itself, so the lookups
        // below rely on topsOf handing back these same objects.
        const goals = new Map(
          withoutDeleted(call, call.body).map(({ id, categoryId }) => [requireRight(call, id, 'move'), categoryId]),
        )
        const entries = [...goals.keys()]
        // What lies in a folder goes with it, and stays there.
        const tops = topsOf(db, entries)
        // Each distinct target is checked once, before the first entry moves. Only the targets of
        // topmost entries count: if folder A goes to X and a file inside A to Y, just A moves, and
        // Y is neither checked nor used.
        for (const folderId of new Set(tops.map((entry) => goals.get(entry)))) plainFolder(call, folderId)
        for (const entry of tops) moveEntry(call, entry, goals.get(entry))
        // Answers with a row for each entry that was asked for, also for those that went along
        // inside a folder.
        return toRows(
          call,
          entries.map(({ id }) => id),
        )
      })
      // Colleagues who had one of them open may have lost it.
      closeLost(call)
      return moved
    },
  },
  'POST /drive/copy': {
    access: 'signed-in',
    body: { ...SOURCE, idList: several(anyId), categoryId: line.optional() },
    answer: async (call) => {
      const { idList, categoryId: folderId, sourceType, repoId } = call.body
      const source = findOutsideSource(call, sourceType, repoId)
      // Not awaited yet; the `await` below takes a promise or a plain value from either branch.
      const copying = source ? copyFromOutside(call, source, idList, folderId) : copyEntries(call, idList, folderId)
      // One for the whole answer, shared by the calls of toArrival for all copies.
      const covers = new CoverRoom()
      const describe = (copy: Entry) => {
        // Nobody opens the copy by this answer, and the cards of a long lesson would keep others waiting. The row has the
        // cover.
        const driveEntry = { ...describeWithReaders(call, copy), coverCard: undefined, cards: undefined }
        // `driveEntry` comes last so that it replaces a field of that name from toArrival.
        return { ...toArrival(call, copy, covers), driveEntry }
      }
      // There may be a thousand.
      return inTurn(await copying, describe)
    },
  },
  /** What a question about deleting has to name. */
  'POST /drive/findUses': {
    access: 'signed-in',
    body: { idList },
    answer: (call) => {
      // Asks for the same right and reduces to the same topmost entries as deleting does, so the
      // answer is about what a deletion would remove directly.
      const tops = topsOf(
        call.db,
        call.body.idList.map((id) => requireRight(call, id, 'move')),
      )
      return {
        audiences: findAudiences(call, tops),
        readers: listClassesShowing(call, tops),
        keepers: listKeepers(call, tops),
      }
    },
  },
  'POST /drive/delete': {
    access: 'signed-in',
    body: several(z.object({ id })),
    answer: (call) => {
      const { db } = call
      db.together(() => {
        // An entry that is already deleted is skipped before its right is checked, so a request
        // sent twice does not fail on it.
        const entries = withoutDeleted(call, call.body).map(({ id }) => requireRight(call, id, 'move'))
        // What lies in a folder goes, or stays with others, by the folder alone.
        const tops = topsOf(db, entries)
        // Looks at the whole batch before the first removal.
        checkDeletion(call, tops)
        for (const entry of tops) removeEntry(call, entry)
      })
      // Colleagues who had one of them open may have lost it.
      closeLost(call)
    },
  },
  'POST /drive/restore': {
    access: 'signed-in',
    body: { id, parts: z.array(id).max(MOST_PARTS).optional() },
    answer: (call) => restoreEntry(call, call.body.id, call.body.parts),
  },
})

/**
 * Generic so that the rows keep their other fields, such as the `categoryId` that moving needs.
 */
function withoutDeleted<Row extends { id: string }>(actor: Actor, rows: readonly Row[]): Row[] {
  // Each once, as in an `idList`.
  const latest = new Map(rows.map((row) => [row.id, row]))
  // Of rows with the same id the last one counts, at the place of the first: a to X, b to Y, a to
  // Z becomes a to Z, b to Y.
  return [...latest.values()].filter(({ id }) => !wasDeleted(actor, id))
}

/** Packs, units and assignments take their members by their own routes, which know what fits. */
function plainFolder(actor: Actor, folderId?: string): string | undefined {
  // The right to edit is checked first, so a user without it gets that refusal and not the one
  // about the kind of folder. No id means no check, and the caller gets undefined back.
  if (folderId && !isFolder(requireRight(actor, folderId, 'edit'))) throw refusal(400, 'error.drive.folder.invalid')
  return folderId
}
