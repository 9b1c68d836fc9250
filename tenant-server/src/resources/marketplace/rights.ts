import { previewLength } from '#marketplace/product/previewLength.ts'
import { MARKET_KEYS } from '../../../contract/marketplace.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import { findPages } from '../conversions/records.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import type { Grant } from '../drive/core/Rights.ts'
import type { StoredFile } from '../files/records.ts'
import { findPurchase } from './orders.ts'
import { findProduct, findProductOf, type Product } from './products.ts'
import { subscriptionOf } from './subscriptions.ts'

export interface ProductAccess {
  /** Sees its page, with the first cards, questions or pages. */
  look: boolean
  /** Sees all of it. */
  whole: boolean
  /** Adds it to their drive, and sees its answers and teacher notes. */
  take: boolean
}

/** The one rule of who gets how much of a product. */
export function accessTo(reader: Reader, product: Product): ProductAccess {
  const { db, user } = reader
  const isListed = product.status === 'LISTED'
  const isOwn = isAuthor(user, product)
  const isBought = !!user && findPurchase(db, user.id, product.id)?.status === 'PAID'
  const look = isListed || isOwn || isBought || !!user?.permissions.includes('TENANT_CONFIGURATION_ADMIN')
  const isOpen = product.priceType === 'FREE' || subscriptionOf(reader, product)?.status === 'ACTIVE'
  return {
    look,
    whole: look && (isOpen || isOwn || isBought),
    take: user?.type === 'STAFF' && (isOwn || isBought || (isListed && isOpen)),
  }
}

export const isAuthor = (user: User | null, product: Product): boolean => !!user && user.id === product.authorId

/** The product, if the caller may look at it. What doesn't exist is refused in the same words. */
export function requireProduct(reader: Reader, target: string | Product | undefined): Product {
  const product = typeof target === 'string' ? findProduct(reader.db, target) : target
  if (!product || !accessTo(reader, product).look) throw refusal(400, MARKET_KEYS.notFound)
  return product
}

/** A frozen copy names its product and bears the listing's protection, so whatever is copied from it does too. */
export const offeredAsProduct: Grant = (reader, entry) => {
  const product = entry.id === entry.rootId ? findProductOf(reader.db, entry) : undefined
  const access = product && accessTo(reader, product)
  return access?.whole && { copy: access.take, answers: access.take }
}

export function isPreviewFile(reader: Reader, fileId: string): boolean {
  return reader.db
    .values<string>('SELECT product_id FROM product_preview_file WHERE file_id = ?', fileId)
    .some((id) => accessTo(reader, findProduct(reader.db, id)!).look)
}

/** The pictures of a document's first pages show although the document itself doesn't. */
export function isPreviewPage(reader: Reader, file: StoredFile, pageNumber: number): boolean {
  const product = findProductOf(reader.db, findEntry(reader.db, file.id))
  if (!product || !accessTo(reader, product).look) return false
  return pageNumber >= 1 && pageNumber <= previewLength(findPages(reader.db, file)?.count ?? 0)
}
