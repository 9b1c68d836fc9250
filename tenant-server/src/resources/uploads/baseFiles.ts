/*
 * Stores files that belong to a base, a pair of type and id, instead of a folder, and serves them
 * again by base and file. Uploads and copies both end in addToBase, which checks the rule for the
 * type, claims the base for the user, counts its files, and only then stores the file and links
 * it. The callers pass the storing step as a function so that a refused request stores nothing.
 */
import { z } from 'zod'
import { downloadPath, thumbnailPath } from '#drive/services/fileAddresses.ts'
import { FEED_REFUSALS } from '../../../contract/feed.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { answer } from '../../http/envelope.ts'
import { id, line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { mayAttach } from '../feed/rights.ts'
import type { FileStore, ReceivedFile } from '../files/FileStore.ts'
import { requireFile } from '../files/files.ts'
import { copyFile, type StoredFile } from '../files/records.ts'
import { BASE_TYPES } from './baseTypes.ts'

/** What a file is uploaded for. */
type Base = Record<'type' | 'id', string>
type Upload = Actor & { files: FileStore; file: ReceivedFile; body: { baseId: string; baseType: string } }

const UPLOAD = {
  access: 'signed-in',
  // The server makes small pictures itself.
  upload: { unread: 'scaledImage' },
  body: { baseId: id, baseType: line },
  answer: (call: Upload) => {
    const { files, file, user, body } = call
    return addToBase(call, { type: body.baseType, id: body.baseId }, file, () => files.keep(file, { ownerId: user.id }))
  },
} as const

/** Files that lie in no folder but belong to something else, such as a post. */
export const baseFiles = resource({
  'POST /file': UPLOAD,
  'POST /activitystream/file/upload': UPLOAD,
  /** The `id` reads "NAME/BASE/FILE?imageScale=SIZE". */
  'GET /file': {
    access: 'signed-in',
    query: { id: z.string().max(1000) },
    answer: (call) => {
      // The pattern is tied to the end, so a name in front is passed over:
      // "pic/B1/F1?imageScale=small" gives base B1, file F1 and scale small.
      const [, baseId = '', fileId = '', scale] = /([^/]*)\/([^/?]*)(?:\?imageScale=(\w*))?$/.exec(call.query.id) ?? []
      // The file must be linked to the very base that the id names; knowing a file id alone isn't
      // enough.
      if (!call.db.one('SELECT 1 FROM base_file WHERE file_id = ? AND base_id = ?', fileId, baseId))
        throw refusal(403, MESSAGE_KEYS.accessDenied)
      return toWire(requireFile(call, fileId), scale === 'small')
    },
  },
  /** Attaches a file that the school has already. */
  'POST /activitystream/file/copy': {
    access: 'signed-in',
    query: { resourceId: id, baseId: id },
    answer: (call) => {
      const { db, user, newId, query } = call
      const entry = findEntry(db, query.resourceId)
      // The resource may be a drive entry or a bare file id. An entry needs the copy right and
      // leads to its file; otherwise the id is taken as that of the file itself.
      const file = requireFile(call, entry ? requireRight(call, entry, 'copy').objectId : query.resourceId)
      if (entry?.protected && !mayAttach(call, entry)) throw refusal(403, FEED_REFUSALS.notShareable)
      // Keeps the type of a base that the user has already begun. Without one, the base is treated
      // as a FILE_GROUP, and addToBase still refuses it if somebody else owns it.
      const own = db.one<Base>('SELECT type, id FROM file_base WHERE id = ? AND owner_id = ?', query.baseId, user.id)
      const copy = () => copyFile(db, file.id, { id: newId(), ownerId: user.id, createdAt: call.now })
      return addToBase(call, own ?? { type: 'FILE_GROUP', id: query.baseId }, file, copy)
    },
  },
})

function addToBase({ db, user }: Actor, base: Base, file: Pick<StoredFile, 'size' | 'type'>, store: () => StoredFile) {
  // A plain look-up of a name such as "constructor" would find an inherited member, so only own
  // keys count.
  const rule = Object.hasOwn(BASE_TYPES, base.type) ? BASE_TYPES[base.type] : undefined
  if (!rule) throw refusal(400, 'error.invalid.request').at('baseType')
  if (file.size > rule.limit) throw refusal(400, MESSAGE_KEYS.fileTooLarge).at('file')
  // Compared with false on purpose: a rule without types gives undefined and lets the file pass.
  if (rule.types?.test(file.type) === false) throw refusal(400, MESSAGE_KEYS.fileOfWrongType).at('file')
  return db.together(() => {
    // Whoever first uses a base becomes its owner. For a later user the insert is ignored, and the
    // query that follows finds no row of theirs.
    db.run('INSERT OR IGNORE INTO file_base (type, id, owner_id) VALUES (?, ?, ?)', base.type, base.id, user.id)
    const isOwn = db.one(
      'SELECT 1 FROM file_base WHERE type = ? AND id = ? AND owner_id = ?',
      base.type,
      base.id,
      user.id,
    )
    if (!isOwn || rule.mayUse?.(user, base.id) === false) throw refusal(403, MESSAGE_KEYS.accessDenied)
    const held = db.all('SELECT 1 FROM base_file WHERE base_type = ? AND base_id = ?', base.type, base.id)
    // Counted before the new file is added: with a limit of 1, the first file passes and a second
    // is refused.
    if (held.length >= rule.mostFiles) throw refusal(400, 'error.file.too.many').at('file')
    const stored = store()
    db.run('INSERT INTO base_file (file_id, base_type, base_id) VALUES (?, ?, ?)', stored.id, base.type, base.id)
    return toWire(stored)
  })
}

/** Pages read these beside the data. */
function toWire({ id, type }: StoredFile, isSmall = false) {
  // A small picture exists for images alone; other types get the download address even when a
  // small one is asked for.
  const record = { id, type, url: isSmall && type.startsWith('image/') ? thumbnailPath(id) : downloadPath(id) }
  return answer(record, record)
}
