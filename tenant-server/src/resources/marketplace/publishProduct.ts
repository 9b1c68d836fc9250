import { isPublishableType } from '#drive/services/componentTypes.ts'
import { isProtectableType, type PriceType } from '#marketplace/publishing/listingRules.ts'
import { MARKET_KEYS } from '../../../contract/marketplace.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { propertiesToWire } from '../drive/core/properties.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { withMembers } from '../drive/core/tree.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { describePublishing } from './describePublishing.ts'
import { findProduct, frozenEntryOf, type Product, toStoreType } from './products.ts'
import { toSearchText } from './searchProducts.ts'
import { previewOf } from './showContent.ts'

/** The terms on which an entry is offered. */
export interface Terms {
  priceType: PriceType
  cents: number
  /** For a free product; what is sold is always protected. */
  protect?: boolean
  comment?: string
}

/** The caller's own entry, if it may go into the marketplace, which reaches more people than the school. */
export function requirePublishable(actor: Actor, id: string): Entry {
  if (!actor.user.permissions.includes('COMMUNITY_SHARE')) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const entry = requireRight(actor, id, 'share')
  if (!entry.place || !isPublishableType(entry.objectType)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  if (withMembers(actor.db, entry).some(({ revoked }) => revoked)) throw refusal(403, MARKET_KEYS.revoked)
  if (describePublishing(actor.db, entry).hasNonPublishableContent) throw refusal(400, MARKET_KEYS.notOwnWork)
  return entry
}

/** Offers an entry as it is now. One that has been published before stays the same product. */
export function publishProduct(actor: Actor, source: Entry, terms: Terms): Product {
  return actor.db.together(() => {
    const copy = copyEntry(actor, source, freezing(actor, source, terms))
    const previewFiles = withMembers(actor.db, copy).flatMap((member) => previewFilesOf(actor, member))
    return offerCopy(actor, source, copy, terms, previewFiles)
  })
}

/** How the copy is made that is offered. */
export function freezing(actor: Actor, source: Entry, terms: Terms) {
  const fromProduct = findProduct(actor.db, source.id, 'source_id')?.id ?? actor.newId()
  const protect = isProtected(source, terms)
  return { outside: 'unowned', trustedSource: true, fromProduct, protect } as const
}

const isProtected = ({ objectType }: Entry, { priceType, protect }: Terms): boolean =>
  isProtectableType(objectType) && (priceType === 'FREE' ? !!protect : priceType === 'PAID')

/** Puts an entry's frozen copy into the marketplace, in the place of an earlier one. */
export function offerCopy(
  actor: Actor,
  source: Entry,
  copy: Entry,
  terms: Terms,
  previewFiles: readonly string[],
): Product {
  const { db } = actor
  const { priceType, cents, comment = '' } = terms
  return db.together(() => {
    const earlier = findProduct(db, source.id, 'source_id')
    const id = earlier?.id ?? copy.fromProduct!
    // Another window has published it while this copy was made.
    if (id !== copy.fromProduct)
      db.run('UPDATE drive_entry SET from_product = ? WHERE from_product = ?', id, copy.fromProduct)
    // The listing decides, not the author's own entry.
    db.run('UPDATE drive_entry SET protected = ? WHERE root_id = ?', Number(isProtected(source, terms)), copy.id)
    const seq = db.value<number>(
      `INSERT INTO product (id, entry_id, source_id, author_id, status, object_type, name, search_text, publisher_type,
         price_type, cents, comment, published_at)
       VALUES (?, ?, ?, ?, 'LISTED', ?, ?, ?, ?, ?, ?, ?, ?)
       ON CONFLICT (id) DO UPDATE SET
         (entry_id, status, name, search_text, publisher_type, price_type, cents, comment, published_at) =
         (excluded.entry_id, 'LISTED', excluded.name, excluded.search_text, excluded.publisher_type, excluded.price_type,
          excluded.cents, excluded.comment, excluded.published_at)
       RETURNING seq`,
      ...[id, copy.id, source.id, actor.user.id, toStoreType(copy.objectType), copy.name, wordsOf(db, copy)],
      ...[actor.user.userIsPublisher ? 'PUBLISHERS' : 'TEACHERS', priceType, cents, comment, actor.now],
    )!
    saveTags(db, seq, copy)
    db.run('DELETE FROM product_preview_file WHERE product_id = ?', id)
    const sql = 'INSERT OR IGNORE INTO product_preview_file (file_id, product_id) SELECT value, ? FROM json_each(?)'
    db.run(sql, id, JSON.stringify(previewFiles))
    if (earlier) removeEntry(actor, frozenEntryOf(db, earlier), { trusted: true })
    updateEntry(actor, source, { productId: id, price: cents / 100 })
    return findProduct(db, id)!
  })
}

/** Takes a product off the lists. Its frozen copy stays for those who have bought it. */
export function withdrawProduct(actor: Actor, product: Product, status: 'UNPUBLISHED' | 'REVOKED'): void {
  const { db } = actor
  const source = product.sourceId ? findEntry(db, product.sourceId) : undefined
  const marks = status === 'REVOKED' ? { productId: product.id, revoked: true } : { productId: null, price: null }
  db.together(() => {
    db.run('UPDATE product SET status = ? WHERE id = ?', status, product.id)
    if (source) updateEntry(actor, source, marks)
  })
}

function wordsOf(db: Store, { name, properties }: Entry): string {
  const { description, tags, subject } = propertiesToWire(db, properties)
  const words = toSearchText([name, description.replace(/<[^<>]*>/g, ' '), tags, subject?.name].join(' '))
  return [...new Set(words.split(' '))].join(' ')
}

function saveTags(db: Store, seq: number, { properties }: Entry): void {
  const { subject, language, gradeLevels = [], learningStandardItems = [] } = properties
  const ids = [subject, language, ...gradeLevels, ...learningStandardItems].filter(Boolean)
  db.run('DELETE FROM product_tag WHERE product_seq = ?', seq)
  db.run(
    'INSERT OR IGNORE INTO product_tag (tag_id, product_seq) SELECT value, ? FROM json_each(?)',
    seq,
    JSON.stringify(ids),
  )
}

/** What its preview shows. Only files that the entry really uses: a card can name any id. */
export function previewFilesOf(actor: Actor, entry: Entry): string[] {
  const preview = previewOf(actor, entry)
  const named = findFileIds(JSON.stringify(preview))
  if ('backgroundResourceId' in preview && preview.backgroundResourceId) named.push(preview.backgroundResourceId)
  const sql = `SELECT file_id FROM drive_file
    WHERE entry_id = ? AND (is_cover OR file_id IN (SELECT value FROM json_each(?)))`
  return actor.db.values<string>(sql, entry.id, JSON.stringify(named))
}
