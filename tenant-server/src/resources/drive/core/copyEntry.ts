import { SETUP_REFUSALS } from '../../../../contract/setup.ts'
import { spendOnWork } from '../../../http/DailyAllowance.ts'
import { refusal } from '../../../http/refusal.ts'
import { copyFile, findFile } from '../../files/records.ts'
import { kinds } from '../kinds.ts'
import { countContent } from './countContent.ts'
import { checkFits, checkProtected, type Destination, findParent, locate } from './destination.ts'
import { type Actor, type Entry, isContainer, liesNowhere } from './Entry.ts'
import { findEntry, realEntry } from './findEntry.ts'
import { insertLink } from './linkEntry.ts'
import { eachChild } from './listChildren.ts'
import { putInto } from './moveEntry.ts'
import { NO_RIGHTS, type Rights } from './Rights.ts'
import { listClosed, requireRight, rightsOf } from './rightsOf.ts'
import { insertEntry } from './rows.ts'
import { checkOutside, isBought } from './tree.ts'

export interface CopyOptions extends Destination {
  /** The copy's, in the place of a new one. */
  id?: string
  name?: string
  /** The members of a pack or unit are linked again, not copied. */
  shallow?: boolean
  /** The copy and all in it come from this product. */
  fromProduct?: string
  /** The copy and all in it are protected, whatever the original is. */
  protect?: boolean
  /** The server copies on its own account, as for a delivery or a purchase: no right to the original is asked. */
  trustedSource?: boolean
  /** What has been copied in the same go. */
  made?: Copies
  /** What is linked in there: whoever copies several entries in one go comes to it after the last. */
  links?: Links
}

/** By an original's `objectId` that of its copy, so that what is copied together stays together. */
export type Copies = Map<string, string>

/** The links of a copy, each still to be made. */
export type Links = Generator<undefined>[]

/** Copies an entry with all that it holds. The files' bytes are shared. */
export function copyEntry(actor: Actor, source: Entry, options: CopyOptions = {}): Entry {
  return actor.db.together(() => {
    const { original, rights, parent } = prepare(actor, source, options)
    const steps = copyInto(actor, original, parent, rights, options)
    for (;;) {
      const { done, value } = steps.next()
      if (done) return value
    }
  })
}

/**
 * The object that a copied lesson or assignment uses in place of `used`: a copy, too, which no later change of the
 * original reaches. It lies outside every tree until the same go comes to its place, if it does.
 */
export function copyUsed(actor: Actor, used: Entry, options: CopyOptions & { made: Copies }): string {
  return options.made.get(used.objectId) ?? copyEntry(actor, used, { ...options, trustedSource: true }).objectId
}

/** What a copy is made of, once it is known to be allowed. */
export function prepare(actor: Actor, source: Entry, options: CopyOptions) {
  const { db } = actor
  const original = realEntry(db, options.trustedSource ? source : requireRight(actor, source, 'copy'))
  const rights = options.trustedSource
    ? { ...NO_RIGHTS, read: true, copy: true, answers: true }
    : rightsOf(actor, original)
  const parent = findParent(actor, options)
  if (parent) checkOutside(db, parent, original)
  checkFits(db, parent, original)
  if (!options.trustedSource) checkProtected(db, parent, original)
  return { original, rights, parent }
}

/**
 * Copies one entry at each step, and what it holds after it. A link leads to the copy of what has been copied in the same
 * go, as the original does to the original; anything else that is linked is copied into its place.
 */
export function* copyInto(
  actor: Actor,
  original: Entry,
  parent: Entry | undefined,
  rights: Rights,
  options: CopyOptions,
): Generator<undefined, Entry> {
  const { db } = actor
  // By whatever way they copy: a few short requests could fill the school's disk.
  if (actor.user.type === 'STUDENT') spendOnWork(actor, countContent(db, [original.id]))
  const { id = actor.newId(), made = new Map<string, string>(), links = [] as Links } = options
  const kind = kinds()[original.objectType]
  const fromProduct = options.fromProduct ?? original.fromProduct
  const protect = original.protected || !!options.protect
  const { notes: _, ...withoutNotes } = original.properties
  const copy = insertEntry(db, {
    ...locate(actor, id, parent, options.outside),
    id,
    objectType: original.objectType === 'MICRO_COMMUNITY' ? 'CATEGORY' : original.objectType,
    objectId: original.objectId === original.id ? id : actor.newId(),
    name: options.name ?? original.name,
    properties: rights.answers ? original.properties : withoutNotes,
    hasAssessment: original.hasAssessment,
    authorId: protect || isBought(db, original) ? original.authorId : actor.user.id,
    protected: protect,
    fromProduct,
    createdAt: actor.now,
  })
  db.run(
    'INSERT INTO drive_file (entry_id, file_id, is_cover) SELECT ?, file_id, is_cover FROM drive_file WHERE entry_id = ?',
    id,
    original.id,
  )
  if (!kind && findFile(db, original.objectId)) {
    copyFile(db, original.objectId, { id: copy.objectId, ownerId: null })
    db.run(
      'UPDATE drive_file SET file_id = ? WHERE entry_id = ? AND file_id = ? AND is_cover = 0',
      copy.objectId,
      id,
      original.objectId,
    )
  }
  made.set(original.objectId, copy.objectId)
  yield* kind?.copy(actor, original, copy, rights, made) ?? []
  yield
  const { trustedSource } = options
  const closed = trustedSource ? [] : listClosed(actor, original)
  const terms = { fromProduct: options.fromProduct, trustedSource, protect, made, links }
  function* copyMember(member: Entry): Generator<undefined> {
    const source = realEntry(db, member)
    // A pack keeps what it links until it goes itself.
    if (source.deleted && member.linkTo) throw refusal(403, SETUP_REFUSALS.gone)
    const known = findEntry(db, made.get(source.objectId) ?? '')
    let own: Entry
    if (known && liesNowhere(known)) own = putInto(actor, known, copy)
    else if (known && member.linkTo) own = insertLink(actor, known, copy)
    else own = yield* copyInto(actor, source, copy, rights, terms)
    db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', member.sortSeq, own.id)
  }
  for (const child of eachChild(db, original)) {
    if (closed.includes(child.id)) continue
    if (options.shallow) insertLink(actor, realEntry(db, child), copy)
    else if (child.linkTo) links.push(copyMember(child))
    else yield* copyMember(child)
  }
  // Whoever copies a folder that is about to go would take a part of it for the whole.
  if (isContainer(original) && !original.deleted && !findEntry(db, original.id)) throw refusal(403, SETUP_REFUSALS.gone)
  if (!options.links) yield* makeLinks(links)
  return findEntry(db, id)!
}

/** Copying what is linked may bring further links. */
export function* makeLinks(links: Links): Generator<undefined> {
  for (const link of links) {
    yield* link
    yield
  }
}
