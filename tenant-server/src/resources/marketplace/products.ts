import type { PagePlace } from '../../http/envelope.ts'
import type { Store } from '../../store/Store.ts'

/** What a search of the marketplace asks for; a missing or empty list doesn't narrow it. */
export interface ProductSearch {
  words: string
  objectTypes: readonly string[]
  priceTypes: readonly string[]
  publisherType?: string
  authorId?: string
  /** Of each list one id must belong to the product. */
  tags: readonly (readonly string[])[]
  lowestRating?: number
  featured: boolean
  /** Lists what this learning pack holds, in the place of the whole marketplace. */
  packId: string | null
}

export interface ProductRow {
  id: string
  object_id: string
  object_type: string
  name: string
  description: string
  author_id: string
  price_type: string
  amount: number
  currency: string
  cover_card: string | null
  thumbnail_id: string | null
  published_at: number
  average: number | null
  reviews: number
}

const PRODUCTS = `
  SELECT product.*, average, coalesce(reviews, 0) AS reviews
  FROM product LEFT JOIN (
    SELECT product_id, avg(rating) AS average, count(*) AS reviews FROM product_review GROUP BY product_id
  ) ON product_id = product.id`

/** One page of the products that a search finds, the newest first, and how many there are in all. */
export function findProducts(
  db: Store,
  search: ProductSearch,
  { pageNumber, pageSize }: PagePlace,
): { rows: ProductRow[]; total: number } {
  const conditions = ['pack_id IS ?']
  const values: (string | number | null)[] = [search.packId]
  const narrow = (condition: string, value: string | number) => {
    conditions.push(condition)
    values.push(value)
  }
  const words = toSearchText(search.words)
  if (words) narrow(`NOT EXISTS (${LIST} WHERE NOT instr(search_text, value))`, JSON.stringify(words.split(' ')))
  if (search.objectTypes.length) narrow(isAmong('object_type'), JSON.stringify(search.objectTypes))
  if (search.priceTypes.length) narrow(isAmong('price_type'), JSON.stringify(search.priceTypes))
  if (search.publisherType) narrow('publisher_type = ?', search.publisherType)
  if (search.authorId) narrow('author_id = ?', search.authorId)
  if (search.lowestRating !== undefined) narrow('average >= ?', search.lowestRating)
  if (search.featured) conditions.push('featured = 1')
  for (const ids of search.tags) {
    if (ids.length)
      narrow(`product.id IN (SELECT product_id FROM product_tag WHERE ${isAmong('tag_id')})`, JSON.stringify(ids))
  }
  const sql = `${PRODUCTS} WHERE ${conditions.join(' AND ')}`
  const counted = db.one<{ total: number }>(`SELECT count(*) AS total FROM (${sql})`, ...values)
  const rows = db.all<ProductRow>(
    `${sql} ORDER BY published_at DESC, name LIMIT ? OFFSET ?`,
    ...values,
    pageSize,
    pageNumber * pageSize,
  )
  return { rows, total: counted?.total ?? 0 }
}

export function findProduct(db: Store, column: 'id' | 'object_id', id: string): ProductRow | undefined {
  return db.one<ProductRow>(`${PRODUCTS} WHERE product.${column} = ?`, id)
}

export function findObjectTypes(db: Store): string[] {
  const rows = db.all<{ type: string }>('SELECT DISTINCT object_type AS type FROM product ORDER BY type')
  return rows.map(({ type }) => type)
}

/** Searches find "être" by "etre", and "Fractions" by "fraction". */
export function toSearchText(text: string): string {
  return text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()
}

/** A list is one parameter, so that long ones make no long statements. */
const LIST = 'SELECT value FROM json_each(?)'
const isAmong = (column: string) => `${column} IN (${LIST})`
