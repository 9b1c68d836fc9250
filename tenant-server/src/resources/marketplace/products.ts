import type { PriceType } from '#marketplace/publishing/listingRules.ts'
import type { Store, Value } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'

export interface Product {
  id: string
  /** The frozen copy that is offered. */
  entryId: string
  /** The author's own entry. */
  sourceId: string | null
  authorId: string | null
  status: 'LISTED' | 'UNPUBLISHED' | 'REVOKED'
  objectType: string
  name: string
  priceType: PriceType
  cents: number
  comment: string
  publishedAt: number
  views: number
  downloads: number
  reviews: number
  average: number
}

export const PRODUCTS = `SELECT id, entry_id AS entryId, source_id AS sourceId, author_id AS authorId, status,
    object_type AS objectType, name, price_type AS priceType, cents, comment, published_at AS publishedAt, views,
    downloads, reviews, average
  FROM product`

/** It asks for no right. */
export function findProduct(db: Store, key: Value, column: 'id' | 'seq' | 'entry_id' | 'source_id' = 'id') {
  return db.one<Product>(`${PRODUCTS} WHERE ${column} = ?`, key)
}

/** The product whose frozen copy an entry is, or lies in. */
export function findProductOf(db: Store, entry: Entry | undefined): Product | undefined {
  return entry?.fromProduct && entry.place === null ? findProduct(db, entry.rootId, 'entry_id') : undefined
}

export const isForSale = (product?: Product): boolean => product?.status === 'LISTED' && product.priceType === 'PAID'

export const frozenEntryOf = (db: Store, product: Product): Entry => findEntry(db, product.entryId)!

export function countUse(db: Store, { id }: Product, counter: 'views' | 'downloads'): void {
  db.run(`UPDATE product SET ${counter} = ${counter} + 1 WHERE id = ?`, id)
}

const TWINS: Record<string, string> = { LEARNING_PACK: 'LEARNINGPACK', LEARNING_ACTIVITY: 'LEARNINGACTIVITY' }

/** The drive knows some types by two names, the storefront by one. */
export const toStoreType = (objectType: string): string => TWINS[objectType] ?? objectType
